// `npm run then-and-now -- [COMMIT]`: what do people read differently since a commit? Without one: since
// `main`, and on main itself by what is not committed yet.
//
// Explains, formats, converts and writes as code some 500 patterns in every flavour, and slips such as
// `(?:+49|0)`, with the code of that commit and with the files as they are now. Each difference is printed
// once. A mend changes what it means to change: whatever else stands in the list is a new fault.
import { execFileSync, fork } from "node:child_process";
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { REGEX_FLAVORS, type RegexFlavor } from "@sievelab/regex-parser";
import { root } from "../../scripts/run-step.mjs";
import { bundleStatements } from "./bundle-statements.ts";
import { checkOut } from "./check-out.ts";
import type { FlavorDifferences } from "./compare-flavor.ts";

/** How much of the list is printed, in characters. */
const SHOWN = 12_000;

const name = process.argv[2] ?? "main";
const commit = execFileSync("git", ["rev-parse", "--short", name], { encoding: "utf8" }).trim();
const folder = join(root, ".cache/then-and-now");
const formerProject = join(folder, "project");
checkOut(commit, formerProject);
const [former, present] = [join(folder, "former.mjs"), join(folder, "present.mjs")];
await Promise.all([bundleStatements(formerProject, former), bundleStatements(root, present)]);

function compareFlavor(flavor: RegexFlavor): Promise<FlavorDifferences> {
  const comparison = fork(new URL("compare-flavor.ts", import.meta.url), [flavor, former, present]);
  return new Promise((resolve, reject) => {
    comparison.on("message", resolve).on("exit", () => reject(new Error(`${flavor} failed`)));
  });
}

let statements = 0;
/** The patterns that show each difference. */
const patterns = new Map<string, string[]>();
for (const found of await Promise.all(REGEX_FLAVORS.map(compareFlavor))) {
  statements += found.statements;
  for (const { difference, pattern } of found.differences) {
    patterns.set(difference, [...(patterns.get(difference) ?? []), pattern]);
  }
}

const report = [...patterns]
  .sort(([, some], [, others]) => others.length - some.length)
  .map(([difference, [first, ...more]]) => {
    return `${first}${more.length > 0 ? ` and ${more.length} more` : ""}: ${difference}\n\n`;
  })
  .join("");
const file = join(folder, "differences.txt");
writeFileSync(file, report);
process.stdout.write(report.slice(0, SHOWN));
if (report.length > SHOWN) console.log(`\n… all in ${file}\n`);
console.log(`${statements} statements, ${patterns.size} differences since ${commit}`);
