/*
 * Turns the matches of one run into a verdict: an error or null, and for text criteria that fail,
 * the expected and the actual text. The two criteria about the whole regex are settled by the
 * number of matches. The others look at the target group in the first match, where `IS_NULL` asks
 * about participation and the rest go through a table of text checks.
 */
import type { GroupTable } from "@sievelab/regex-parser";
import type { UnitTest } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import type { MatchGroup } from "../../engines/index.ts";
import type { UnitTestResult } from "../../store/unit-tests/index.ts";
import { getGroupName } from "../assertions.ts";

/** What a test says about the matches that it was given. */
type UnitTestVerdict = Pick<UnitTestResult, "error" | "comparison">;

type TextCriteria = Exclude<UnitTest["criteria"], "DOES_MATCH" | "DOES_NOT_MATCH" | "IS_NULL">;

interface TextCheck {
  holds: (content: string, expected: string) => boolean;
  /**
   * Kept as a key and translated when a check fails, with the label of the group put in for {1}.
   */
  failure: TextKey;
}

const textChecks: Record<TextCriteria, TextCheck> = {
  CONTAINS: {
    holds: (content, expected) => content.includes(expected),
    failure: "Group {1} did not contain the expected value.",
  },
  EQUALS: {
    holds: (content, expected) => content === expected,
    failure: "Group {1} did not equal the expected value.",
  },
  STARTS_WITH: {
    holds: (content, expected) => content.startsWith(expected),
    failure: "Group {1} did not start with the expected value.",
  },
  ENDS_WITH: {
    holds: (content, expected) => content.endsWith(expected),
    failure: "Group {1} did not end with the expected value.",
  },
};

/**
 * One object shared by all passes, so it must not be changed; `runUnitTest` spreads it into a new
 * one.
 */
const passed: UnitTestVerdict = { error: null, comparison: null };

function fail(error: string): UnitTestVerdict {
  return { error, comparison: null };
}

/**
 * Judges what a pattern found in the text of a test, of which only the first match counts. Some engines
 * do not name their groups; `groupNames` does it for them.
 */
export function evaluateUnitTest(
  test: Pick<UnitTest, "target" | "criteria" | "compareString">,
  matches: readonly (readonly MatchGroup[])[],
  groupNames: GroupTable = {},
): UnitTestVerdict {
  const { target, criteria, compareString: expected } = test;
  if (criteria === "DOES_MATCH") {
    return matches.length > 0 ? passed : fail(t("Expected regex to match, but did not."));
  }
  if (criteria === "DOES_NOT_MATCH") {
    return matches.length > 0 ? fail(t("Expected regex to not match, but did.")) : passed;
  }

  // Without a match this is empty, which the checks below take as the sign that nothing matched.
  const groups = matches[0] ?? [];
  const noMatch = t("The regex did not match the subject string.");
  const groupNumber = target === "full-match" ? 0 : target;
  // Several where an engine reports every capture of a group: all of them must pass.
  const candidates = groups.filter(({ groupNum }) => groupNum === groupNumber);

  if (criteria === "IS_NULL") {
    // Must come before the look at the candidates: without a match there are none, and the test
    // would pass.
    if (groups.length === 0) return fail(noMatch);
    // A group that the match does not list at all passes too, as group 3 does in a match that has
    // just group 0.
    return candidates.some(({ isParticipating }) => isParticipating)
      ? fail(t("Group {1} was not expected to participate in the match but did anyway", target))
      : passed;
  }

  const { holds, failure } = textChecks[criteria];
  const differ = (error: string, actual: string | null) => ({
    error,
    comparison: { expected, actual },
  });
  if (groups.length === 0) return differ(noMatch, null);
  // Participation is asked first, since a group that took no part may have the content "", which
  // would pass `ENDS_WITH` with an empty compare string.
  const failed = candidates.find(
    ({ isParticipating, content }) => !isParticipating || !holds(content, expected),
  );
  // A group that took part has a wrong text, which is shown as the actual one. For captures "1",
  // "a", "2" that must equal "1", that is "a".
  if (failed?.isParticipating) {
    return differ(t(failure, getGroupLabel(failed, groupNames)), failed.content);
  }
  // `find` gives undefined both when all candidates pass and when there are none, so the empty
  // list needs its own test.
  if (failed || candidates.length === 0) {
    const missing: TextKey =
      "Group {1} no longer exists in the pattern or did not participate in the match";
    return differ(t(missing, target), null);
  }
  return passed;
}

function getGroupLabel({ groupNum, groupName }: MatchGroup, groupNames: GroupTable): string {
  // The engine's own name goes first, then the table. Group 2 with the name "year" becomes "2
  // (year)", and group 0 without a name "0 (full match)".
  const name = groupName ?? getGroupName(groupNames, groupNum);
  if (name !== null) return `${groupNum} (${name})`;
  return groupNum === 0 ? `0 (${t("full match")})` : String(groupNum);
}
