// `npm run compare -w @sievelab/regex-converter [exact] [FILE ...]`: converts every test pattern, or those of other lists, between all
// flavours, runs both engines, and prints which share of the patterns has an exact and an approximate conversion, by source
// (rows) and target (columns).
import { REGEX_FLAVORS } from "@sievelab/regex-parser";
import { compareConversions } from "./src/engine-comparison/compare-conversions.ts";
import { loadEngines } from "./src/engine-comparison/engine-runs.ts";
import { readTestPatterns } from "./src/engine-comparison/test-patterns.ts";

const isExact = process.argv[2] === "exact";
const files = process.argv.slice(isExact ? 3 : 2);
const patterns = readTestPatterns(files.length > 0 ? files : undefined);
const { counts, differences, knownDifferences } = compareConversions(
  patterns,
  await loadEngines(),
  isExact ? "exact" : "loose",
);

console.log(`${patterns.length} patterns; exact + approximate conversions in percent`);
console.log(["".padEnd(10), ...REGEX_FLAVORS.map((flavor) => flavor.padStart(10))].join(" "));
for (const source of REGEX_FLAVORS) {
  const shares = REGEX_FLAVORS.map((target) => {
    const row = counts.get(`${source} ${target}`);
    if (!row) return "-";
    const exact = row.compatible + row.converted;
    const all = exact + row["best-effort"] + row.incompatible;
    const toPercent = (part: number) => Math.round((100 * part) / all);
    return `${toPercent(exact)}+${toPercent(row["best-effort"])}`;
  });
  console.log([source.padEnd(10), ...shares.map((share) => share.padStart(10))].join(" "));
}
console.log(`${knownDifferences.length} known differences, ${differences.length} others`);
console.log(differences.join("\n"));
process.exit(differences.length > 0 ? 1 : 0);
