// Run for each flavour, with the files of the former and of the present statements.
import { REGEX_FLAVORS, type RegexFlavor } from "@sievelab/regex-parser";
import { listPatterns } from "./patterns.ts";

export interface FlavorDifferences {
  /** How many were compared. */
  statements: number;
  differences: { difference: string; pattern: string }[];
}

/**
 * Both paths name bundles of `statements.ts`; `former` has to come first, as the order decides
 * which side is marked "-" and which "+".
 */
const [flavor, former, present] = process.argv.slice(2) as [RegexFlavor, string, string];

// What the pages' modules expect of a browser while they load.
const nothing = () => null;
const element = () => ({ dataset: {}, style: {}, setAttribute: nothing, append: nothing });
// This has to happen before the two bundles are loaded, which is why they are imported dynamically
// below: a static import would run first.
Object.assign(globalThis, {
  window: globalThis,
  addEventListener: nothing,
  location: new URL("http://localhost/"),
  localStorage: { getItem: nothing, setItem: nothing, removeItem: nothing },
  matchMedia: () => ({ matches: false, addEventListener: nothing }),
  document: {
    ...{ documentElement: element(), body: element(), head: element(), cookie: "" },
    ...{ addEventListener: nothing, querySelector: nothing, createElement: element },
  },
});

type Statements = typeof import("./statements.ts");
const modules: Statements[] = [await import(former), await import(present)];

const found: FlavorDifferences = { statements: 0, differences: [] };
for (const pattern of listPatterns(flavor)) {
  const [then, now] = modules.map(({ listStatements }) =>
    listStatements(pattern, flavor, REGEX_FLAVORS),
  );
  // Names from both sides count, so a statement that only one side makes is still compared,
  // against "(nothing)".
  for (const name of new Set([...then!.keys(), ...now!.keys()])) {
    found.statements++;
    const [was, is] = [then!.get(name) ?? "(nothing)", now!.get(name) ?? "(nothing)"];
    if (was === is) continue;
    // The cut at the comma drops the mode, so equal changes in "loose" and "exact" give the same
    // text, which the parent groups under one entry.
    const lines = [
      name.split(",")[0],
      ...listOwnLines("-", was, is),
      ...listOwnLines("+", is, was),
    ];
    found.differences.push({
      difference: lines.join("\n    "),
      pattern: `${flavor} /${pattern.regex}/${pattern.flags}`,
    });
  }
}
// The parent settles on the first message, so everything goes out in one, after the last pattern.
process.send!(found);

/** The lines that the other text lacks, each once. */
function listOwnLines(mark: string, text: string, other: string): string[] {
  // Lines are compared as sets: "a\nb" against "b\nc" leaves "- a" and "+ c", while order and
  // repeats do not show.
  const others = new Set(other.split("\n"));
  return [...new Set(text.split("\n"))]
    .filter((line) => !others.has(line))
    .map((line) => `${mark} ${line}`);
}
