/**
 * Compares the engine with the real Java over freshly generated patterns:
 * `npx tsx engines/java/recorder/compare.ts [count] [seed]`.
 */
import { answerOf } from "./answer.ts";
import { generateCases } from "./generate-cases.ts";
import { isSameAnswer, knownDifferences } from "./known-differences.ts";
import { runJava } from "./run-java.ts";

const SHOWN = 20;

const count = Number(process.argv[2] ?? 100_000);
/**
 * Without a seed the clock gives one below a million; the summary prints it, so that a run can be
 * repeated.
 */
const seed = Number(process.argv[3] ?? Date.now() % 1_000_000);
const cases = generateCases(seed, count);
const answers = runJava(cases);

const known = new Map<string, number>();
let unexplained = 0;
cases.forEach((one, index) => {
  // Answers belong to cases by index alone, so `runJava` has to keep their order.
  const java = answers[index]!;
  const ours = answerOf(one);
  if (isSameAnswer(java, ours)) return;
  // The first known difference that applies gets the count, so the order of the list matters.
  const difference = knownDifferences.find(({ applies }) => applies(one, java, ours));
  if (difference) {
    // The count goes on past the limit; only the first 20 cases are printed.
    known.set(difference.reason, (known.get(difference.reason) ?? 0) + 1);
  } else if (unexplained++ < SHOWN) {
    console.log(JSON.stringify({ ...one, java, ours }));
  }
});

/**
 * An empty list of offsets counts as finding nothing.
 */
const found = answers.filter((answer) => answer.offsets?.length).length;
const rejected = answers.filter((answer) => answer.error).length;
console.log(`${count} cases with seed ${seed}: ${found} find something, ${rejected} are errors`);
for (const [reason, times] of known) console.log(`${times} differ: ${reason}`);
console.log(`${unexplained} differ without a known reason`);
process.exitCode = unexplained > 0 ? 1 : 0;
