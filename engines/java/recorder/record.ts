/**
 * Writes what the real Java does into `fixtures/recorded.json`, which the tests compare the engine with:
 * `npx tsx engines/java/recorder/record.ts`, then format the file.
 */
import { writeFileSync } from "node:fs";
import { answerOf } from "./answer.ts";
import { chosenCases } from "./chosen-cases.ts";
import { type Case, generateCases } from "./generate-cases.ts";
import { knownDifferences } from "./known-differences.ts";
import { type Answer, runJava } from "./run-java.ts";

const SEED = 17;
const GENERATED = 4000;
const LONGEST_PATTERN = 30;

/** Short patterns that find something or, more rarely, are errors; none on which the engine knowingly differs. */
function generatedCases(): Case[] {
  const cases = generateCases(SEED, GENERATED).filter(
    (one) => one.pattern.length <= LONGEST_PATTERN,
  );
  return runJava(cases).flatMap((java, index) => {
    const one = cases[index]!;
    const ours = answerOf(one);
    const isKnown = knownDifferences.some(({ applies }) => applies(one, java, ours));
    const isWanted = java.offsets?.length || (java.error && index % 10 === 0);
    return isWanted && !isKnown ? [one] : [];
  });
}

function record(cases: readonly Case[]): (Case & Answer)[] {
  return runJava(cases).map((answer, index) => ({ ...cases[index]!, ...answer }));
}

const recorded = Object.fromEntries([
  ...chosenCases.map(([construct, cases]) => [construct, record(cases)]),
  ["generated patterns", record(generatedCases())],
]);
writeFileSync(new URL("../fixtures/recorded.json", import.meta.url), JSON.stringify(recorded));
