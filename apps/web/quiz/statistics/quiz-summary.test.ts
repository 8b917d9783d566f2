/*
 * Pins down the ranking, the median, the rank texts and the smoothed curve. The helper summarize
 * builds entries from pairs of length and solver count and runs them through
 * summarizeQuizStatistics, so the describing and smoothing functions are tested on real summaries.
 */
import { expect, test } from "vitest";
import { describeQuizRank } from "./describe-quiz-rank.ts";
import { smoothQuizDistribution, summarizeQuizStatistics } from "./quiz-summary.ts";

/** Summarizes lengths with the number of their solvers. */
function summarize(scores: [score: number, totalUsers: number][], best = 0) {
  // Without any solvers this is 0, and the && below then yields a share of 0 where the division
  // would give NaN.
  const all = scores.reduce((sum, [, users]) => sum + users, 0);
  const entries = scores.map(([score, totalUsers]) => ({
    score,
    totalUsers,
    totalUsersPercent: all && (totalUsers / all) * 100,
  }));
  return summarizeQuizStatistics(entries, best);
}

test("finds the user, the middle and the most common length", () => {
  const summary = summarize(
    [
      [10, 1],
      [12, 2],
      [15, 1],
    ],
    12,
  );
  // Of 4 solvers the middle places are 2 and 3. Both fall on length 12, whose 2 solvers start at
  // rank 2.
  expect(summary).toMatchObject({
    totalUsers: 4,
    userEntry: { rank: 2 },
    median: { score: 12, position: 1 },
    mostCommonEntry: { score: 12 },
  });
  // Where two lengths share the middle, it lies between them.
  const { median } = summarize([
    [8, 1],
    [9, 1],
    [11, 1],
    [20, 1],
  ]);
  // Places 2 and 3 fall on lengths 9 and 11 at positions 1 and 2, so score and position are both
  // averaged.
  expect(median).toEqual({ score: 10, position: 1.5 });
  // Entries exist here but have no solvers. The upper middle place is then 1, which no entry
  // reaches, so there is no median.
  expect(
    summarize([
      [8, 0],
      [9, 0],
    ]).median,
  ).toBeNull();
});

test.for<[scores: [number, number][], best: number, sentence: string | null]>([
  [
    [
      [10, 1],
      [12, 2],
      [15, 1],
    ],
    12,
    "Joint 2nd with 1 other solver. Ahead of 1; behind 1.",
  ],
  [[[4, 1]], 4, "You are the first solver."],
  [[[4, 3]], 4, "Joint 1st with 2 other solvers."],
  [
    [
      [4, 1],
      [5, 1],
    ],
    4,
    "1st overall. Ahead of 1 solver.",
  ],
  [
    [
      [4, 1],
      [5, 1],
    ],
    5,
    "Last overall. Behind 1 solver.",
  ],
  [
    [
      [4, 2],
      [5, 3],
    ],
    5,
    "Joint last with 2 other solvers. Behind 2 solvers.",
  ],
  [[[4, 2]], 6, null],
])("%j with %i: %s", ([scores, best, sentence]) => {
  // String stands in as a plain number format, which keeps the expected texts free of locale
  // rules.
  expect(describeQuizRank(summarize(scores, best), String)).toBe(sentence);
});

test("smooths the distribution without changing its scale", () => {
  expect(smoothQuizDistribution(summarize([[4, 1]]))).toEqual([
    { position: 0, totalUsersPercent: 100 },
  ]);
  // With 100 equal lengths each share is 1 percent, and a weighted mean of equal values must
  // return that value. The curve is capped at 40 points but still has to end at the last position,
  // 99.
  const many = Array.from({ length: 100 }, (_, index): [number, number] => [index, 3]);
  const curve = smoothQuizDistribution(summarize(many));
  expect(curve).toHaveLength(40);
  expect(curve.at(-1)?.position).toBe(99);
  for (const { totalUsersPercent } of curve) expect(totalUsersPercent).toBeCloseTo(1);
  expect(smoothQuizDistribution(summarize([[4, 0]]))).toEqual([]);
});
