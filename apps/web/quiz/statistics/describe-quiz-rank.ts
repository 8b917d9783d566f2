/*
 * Turns the user's entry in a summary into a short text. describePlace words the place itself, and
 * describeQuizRank appends how many solvers have longer answers (ahead of) and shorter ones
 * (behind).
 */
import { formatOrdinal, t } from "@sievelab/translations";
import type { QuizSummary } from "./quiz-summary.ts";

/** Says where the user stands among all solvers; null when the user is not among them. */
export function describeQuizRank(
  { totalUsers, userEntry }: QuizSummary,
  formatCount: (count: number) => string,
): string | null {
  if (!userEntry) return null;
  if (totalUsers === 1) return t("You are the first solver.");
  const { rank } = userEntry;
  // Equal lengths share a rank that starts after all shorter answers, so rank - 1 counts those.
  // For lengths 10, 12 and 15 with 1, 2 and 1 solvers and a best of 12, rank is 2, shorter 1, same
  // 1 and longer 4 - 1 - 2 = 1.
  const shorter = rank - 1;
  const same = userEntry.totalUsers - 1;
  const longer = totalUsers - shorter - userEntry.totalUsers;
  // When all solvers share one length, longer and shorter are both 0. Asking for shorter > 0 as
  // well makes that "Joint 1st" and not "Joint last".
  const place = describePlace({ rank, same, isLast: longer === 0 && shorter > 0, formatCount });
  if (longer > 0 && shorter > 0) {
    return t("{1} Ahead of {2}; behind {3}.", place, formatCount(longer), formatCount(shorter));
  }
  if (longer > 0) {
    return longer === 1
      ? t("{1} Ahead of 1 solver.", place)
      : t("{1} Ahead of {2} solvers.", place, formatCount(longer));
  }
  if (shorter > 0) {
    return shorter === 1
      ? t("{1} Behind 1 solver.", place)
      : t("{1} Behind {2} solvers.", place, formatCount(shorter));
  }
  return place;
}

interface Place {
  rank: number;
  /** How many others have answers of the same length. */
  same: number;
  isLast: boolean;
  formatCount: (count: number) => string;
}

function describePlace({ rank, same, isLast, formatCount }: Place): string {
  const ordinal = formatOrdinal(rank);
  if (same === 0) return isLast ? t("Last overall.") : t("{1} overall.", ordinal);
  if (isLast) {
    return same === 1
      ? t("Joint last with 1 other solver.")
      : t("Joint last with {1} other solvers.", formatCount(same));
  }
  return same === 1
    ? t("Joint {1} with 1 other solver.", ordinal)
    : t("Joint {1} with {2} other solvers.", ordinal, formatCount(same));
}
