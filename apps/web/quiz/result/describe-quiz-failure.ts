/*
 * Turns a judged failure into one translated sentence, chosen by its kind and by how the result
 * differs from the one wanted. The main function settles the simple kinds itself and passes the
 * others to a helper each. The helpers test what was expected first, then what came, so the order
 * of their conditions decides the sentence.
 */
import type { QuizFailure } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { formatMatchCount, formatMatchCountInSentence } from "./match-count.ts";

/** A failure with a result that can be compared with the one wanted. */
export type JudgedFailure = Exclude<QuizFailure, { kind: "restriction" }>;

/**
 * Picks the member of the union with this kind, so each helper sees its own types of expected and
 * actual.
 */
type FailureOf<Kind extends JudgedFailure["kind"]> = Extract<JudgedFailure, { kind: Kind }>;

function describeValidation({ expected, actual, truncated }: FailureOf<"validation">): string {
  if (!expected) return t("We’re looking for no matches here, but your regex found a match.");
  // Comes before the checks of length, since a shortened list can't tell how many matches there
  // were.
  if (truncated) {
    return t("We’re looking for a match of the whole input, but your result differs.");
  }
  if (actual.length === 0) {
    return t("We’re looking for a match of the whole input, but your regex didn’t find one.");
  }
  // A single match that still failed is described as partial; two or more are described as extra
  // matches.
  return actual.length === 1
    ? t("We’re looking for a match of the whole input, but yours matched only part of it.")
    : t("We’re looking for one match of the whole input, but yours returned extra matches.");
}

function describeMatches({ expected, actual, truncated }: FailureOf<"matches">): string {
  if (expected.length === 0) {
    return t("We’re looking for no matches here, but your regex found a match.");
  }
  // An empty list means that nothing was found only if it wasn't shortened: with truncated set,
  // the sentence speaks of different matches.
  return actual.length > 0 || truncated
    ? t("We’re looking for the matches below, but your regex returned different matches.")
    : t("We’re looking for the matches below, but your regex didn’t find any.");
}

function describeCaptures({ expected, actual, truncated }: FailureOf<"captures">): string {
  if (expected.length === 0) {
    return t("We’re looking for no captured text here, but your capture results differ.");
  }
  // The same holds for captures: an empty but shortened list isn't reported as nothing captured.
  return actual.length > 0 || truncated
    ? t("We’re looking for the captured text below, but your capture results differ.")
    : t("We’re looking for the captured text below, but your regex didn’t capture it.");
}

function describeReplacement({ expected, actual, truncated }: FailureOf<"replacement">): string {
  // With "" wanted and "abc" returned, text was left behind. If the result was shortened, the
  // general sentence at the end is used.
  if (expected === "" && !truncated) {
    return t("We’re looking for an empty result, but your replacement left some text behind.");
  }
  return actual === "" && !truncated
    ? t("We’re looking for the text below after replacement, but yours removed everything.")
    : t("We’re looking for the text below after replacement, but yours produced different text.");
}

/** Says in one sentence what was wanted and what came instead. */
export function describeQuizFailure(failure: JudgedFailure): string {
  // Each kind returns from its own case and there is no default, so under strict checks a new kind
  // without a case is a type error.
  switch (failure.kind) {
    case "presence":
      return failure.expected
        ? t("We’re looking for a match in this input, but your regex didn’t find one.")
        : t(
            "We’re looking for no matches here, but your regex found {1}.",
            formatMatchCount(failure.actual),
          );
    // Zero can stand on either side, so both use the form for within a sentence: 2 wanted and 0
    // found gives "2 matches" and "no matches".
    case "count":
      return t(
        "We’re looking for {1} here, but your regex found {2}.",
        formatMatchCountInSentence(failure.expected),
        formatMatchCountInSentence(failure.actual),
      );
    case "validation":
      return describeValidation(failure);
    case "matches":
      return describeMatches(failure);
    case "captures":
      return describeCaptures(failure);
    case "replacement":
      return describeReplacement(failure);
    case "replacement-options":
      return t(
        "We’re looking for one of the results below after replacement, but yours produced different text.",
      );
  }
}
