import type { QuizScoreEntry } from "@sievelab/schemas";

/** All solvers whose best answer has one length. */
interface ChartEntry extends QuizScoreEntry {
  /** The place in the list, from 0. */
  position: number;
  /** 1 + the number of solvers with shorter answers. */
  rank: number;
  isBestSolution: boolean;
}

export interface QuizSummary {
  totalUsers: number;
  entries: ChartEntry[];
  userEntry: ChartEntry | null;
  /** Between two positions where two lengths share the middle. */
  median: { score: number; position: number } | null;
  mostCommonEntry: ChartEntry | null;
}

/** Ranks the lengths of all answers, the shortest first, and finds that of the user among them. */
export function summarizeQuizStatistics(
  scores: readonly QuizScoreEntry[],
  best: number,
): QuizSummary {
  let totalUsers = 0;
  const entries = scores.map((entry, position): ChartEntry => {
    const rank = totalUsers + 1;
    totalUsers += entry.totalUsers;
    return { ...entry, position, rank, isBestSolution: entry.score === best };
  });
  const findSolver = (place: number) =>
    entries.find(({ rank, totalUsers: count }) => rank + count > place);
  const lower = findSolver(Math.floor((totalUsers + 1) / 2));
  const upper = findSolver(Math.floor(totalUsers / 2) + 1);
  const most = Math.max(...entries.map((entry) => entry.totalUsers));
  return {
    totalUsers,
    entries,
    userEntry: entries.findLast(({ isBestSolution }) => isBestSolution) ?? null,
    median:
      lower && upper
        ? {
            score: (lower.score + upper.score) / 2,
            position: (lower.position + upper.position) / 2,
          }
        : null,
    mostCommonEntry: entries.find((entry) => entry.totalUsers === most) ?? null,
  };
}

/** A place on the curve through the distribution. */
interface SmoothedPoint {
  /** Between the positions of the entries. */
  position: number;
  /** 0 to 100. */
  totalUsersPercent: number;
}

const MAX_POINTS = 40;

/** Smooths the shares of all lengths: each point is the mean of its neighbours, the near ones first. */
export function smoothQuizDistribution({ entries, totalUsers }: QuizSummary): SmoothedPoint[] {
  if (totalUsers === 0) return [];
  const count = Math.min(entries.length, MAX_POINTS);
  const spread = Math.max(1, entries.length / 16);
  return Array.from({ length: count }, (_, index) => {
    const position = count === 1 ? 0 : (index * (entries.length - 1)) / (count - 1);
    let weights = 0;
    let weightedUsers = 0;
    for (const entry of entries) {
      const weight = Math.exp(-0.5 * ((entry.position - position) / spread) ** 2);
      weights += weight;
      weightedUsers += weight * entry.totalUsers;
    }
    return { position, totalUsersPercent: (weightedUsers / weights / totalUsers) * 100 };
  });
}
