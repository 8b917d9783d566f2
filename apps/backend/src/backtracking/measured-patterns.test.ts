import { readFileSync } from "node:fs";
import { parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { findBacktracking } from "./find-backtracking.ts";

/**
 * Patterns with what the worst text that was found for each did to JavaScript's own engine: its time grew faster than
 * the text even from one start ("hangs"), only because the search begins anew at each place ("search"), or not at all.
 */
const measured = readFileSync(new URL("./measured-patterns.txt", import.meta.url), "utf8");

/** Its counted repetition makes it slow up to 256 characters, and no slower behind them. */
const slowForAWhile = "{1,256}\\.[a-zA-Z0-9()]{1,6}\\b";

const severities: Record<string, string[]> = {
  hangs: ["medium", "high"],
  search: ["none", "low"],
  linear: ["none"],
};

test("the verdict on each pattern fits what its engine did", () => {
  const wrong = [...measured.matchAll(/^(\w+) +\/(.*)\/(\w*)$/gm)].filter(
    ([, outcome = "", pattern = "", flags = ""]) => {
      const parsed = parseRegex(pattern, { flavor: "javascript", flags });
      const found = findBacktracking(parsed).findings.map(({ severity }) => severity);
      const worst = ["high", "medium", "low"].find((each) => found.some((one) => one === each));
      return !severities[outcome]?.includes(worst ?? "none");
    },
  );
  expect(wrong).toEqual([expect.arrayContaining([expect.stringContaining(slowForAWhile)])]);
});
