/*
 * Words how often something is repeated, how the engine goes about it, and what is odd about the
 * quantifier. The range wording is the base: `describeQuantifier` attaches behavior and warnings
 * to it as details, and the exported explain functions put the result into a sentence.
 * `describeQuantifiedContent` instead joins the repetition to the description of the repeated
 * token. The code assumes that the minimum doesn't exceed the maximum, and that an open end is
 * given as `Number.POSITIVE_INFINITY`.
 */
import type { TokenOf } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  detailContent,
  type ExplanationContent,
  linesContent,
  messageContent as message,
} from "../content/explanation-content.ts";
import { describeClassSource, hasStrings } from "./character-class.ts";

type QuantifierToken = TokenOf<"quantifier">;

/** What is counted. */
type RepetitionUnit = "repetitions" | "characters" | "items";

/** The wording of every range. */
const rangeTexts: Record<
  RepetitionUnit,
  Record<"any" | "atLeastOne" | "atMostOne" | "atLeast" | "between", TextKey>
> = {
  repetitions: {
    any: "any number of times",
    atLeastOne: "at least once",
    atMostOne: "at most once",
    atLeast: "at least {1} times",
    between: "between {1} and {2} times",
  },
  characters: {
    any: "any number of characters",
    atLeastOne: "at least one character",
    atMostOne: "at most one character",
    atLeast: "at least {1} characters",
    between: "between {1} and {2} characters",
  },
  items: {
    any: "any number of items",
    atLeastOne: "at least one item",
    atMostOne: "at most one item",
    atLeast: "at least {1} items",
    between: "between {1} and {2} items",
  },
};

/** How often something is repeated; an infinite maximum has no end. */
export function describeRepetitionRange(
  minimum: number,
  maximum: number,
  unit: RepetitionUnit = "repetitions",
): ExplanationContent {
  // Equal bounds are settled first, so below this line the minimum is smaller than the maximum.
  if (minimum === maximum) return describeExactCount(minimum, unit);
  const texts = rangeTexts[unit];
  if (maximum === Number.POSITIVE_INFINITY) {
    // `{3,}` reads "at least 3 times". Minimums of 1 and 0 have wordings without a number, for `+`
    // and `*`.
    if (minimum > 1) return message(texts.atLeast, minimum);
    return message(minimum === 1 ? texts.atLeastOne : texts.any);
  }
  // Only `?` and `{0,1}` get this; `{0,5}` falls through to "between 0 and 5 times".
  if (minimum === 0 && maximum === 1) return message(texts.atMostOne);
  return message(texts.between, minimum, maximum);
}

/**
 * Zero is a valid count: it gives "exactly 0 times", "no characters" or "no items", depending on
 * the unit.
 */
function describeExactCount(count: number, unit: RepetitionUnit): ExplanationContent {
  switch (unit) {
    case "repetitions":
      // The noun is a message of its own so that 1 gives "exactly 1 time", while 0 and 2 take the
      // plural.
      return message("exactly {1} {2}", count, message(count === 1 ? "time" : "times"));
    case "characters":
      if (count > 1) return message("exactly {1} characters", count);
      return message(count === 1 ? "one character" : "no characters");
    case "items":
      if (count > 1) return message("exactly {1} items", count);
      return message(count === 1 ? "one item" : "no items");
  }
}

const describeTimes = (count: number) =>
  count === 1 ? message("once") : message("{1} times", count);

/**
 * The part after `//` belongs to the text key, so it can't be changed here without changing the
 * key in the translations.
 */
const describeMatchCount = (count: number) =>
  count === 1 ? message("one match") : message("{1} matches // in a sentence", count);

/** How often a quantifier repeats; of a class, how many characters that makes. */
function describeCount({ from, to, quantifiedToken: target }: QuantifierToken): ExplanationContent {
  // A missing target also lands here and is counted in repetitions.
  if (target?.type !== "char-class") return describeRepetitionRange(from, to);
  // A class that has strings can match more than one character at a time, so its repetitions can't
  // be counted as characters.
  return describeRepetitionRange(from, to, hasStrings(target) ? "items" : "characters");
}

/** Says how often a quantifier repeats; the details tell how it goes about it, and what is odd. */
export function describeQuantifier(
  quantifier: QuantifierToken,
  count = describeCount(quantifier),
): ExplanationContent {
  // Warnings are listed apart from the behavior because their presence also sets the last argument
  // of `detailContent`.
  const warnings = listWarnings(quantifier).map((warning) => message("Warning: {1}", warning));
  const details = [...describeBehavior(quantifier), ...warnings];
  // A plain `a{3}` has neither behavior nor warnings, so the bare count is returned without
  // details.
  if (details.length === 0) return count;
  return detailContent(count, linesContent(...details), warnings.length > 0);
}

/** One sentence, or none where there is nothing to choose. */
function describeBehavior({ from, to, behavior }: QuantifierToken): ExplanationContent[] {
  const isUnbounded = to === Number.POSITIVE_INFINITY;
  if (from === to) {
    // With a fixed count, greedy and lazy come to the same thing. Possessive still matters,
    // because it forbids backtracking into the repetitions, as in `(?:a|ab){2}+`; with zero
    // repetitions there is nothing to give back.
    if (behavior !== "possessive" || to === 0) return [];
    const text: TextKey = "Possessive behavior. Matches {1} and never gives matches back.";
    return [message(text, describeTimes(to))];
  }
  // The bounds differ here, so a maximum of 1 implies a minimum of 0.
  if (to === 1) return [message(optionalTexts[behavior])];
  if (behavior === "lazy") {
    // The opening is a message nested in the sentence: `{2,5}?` gives "Lazy behavior. Starts by
    // matching 2 times, then adds matches as needed, up to 5 times."
    const start =
      from === 0
        ? message("Starts without matching")
        : message("Starts by matching {1}", describeTimes(from));
    return [
      isUnbounded
        ? message("Lazy behavior. {1}, then adds matches as needed.", start)
        : message(
            "Lazy behavior. {1}, then adds matches as needed, up to {2}.",
            start,
            describeTimes(to),
          ),
    ];
  }
  const upTo = isUnbounded ? message("as many times as possible") : describeTimes(to);
  // The minimum is mentioned only if it isn't 0: `{2,}+` ends with "while still requiring at least
  // 2 matches", `*+` doesn't.
  if (behavior === "possessive") {
    return [
      from === 0
        ? message("Possessive behavior. Tries to match {1} and never gives matches back.", upTo)
        : message(
            "Possessive behavior. Tries to match {1} and never gives matches back, while still requiring at least {2}.",
            upTo,
            describeMatchCount(from),
          ),
    ];
  }
  // "First" is added only to a number: `{2,5}` tries to match "5 times first", whereas `*` tries
  // "as many times as possible".
  const first = isUnbounded ? upTo : message("{1} first", upTo);
  return [
    from === 0
      ? message("Greedy behavior. Tries to match {1}, then gives matches back as needed.", first)
      : message(
          "Greedy behavior. Tries to match {1}, then gives matches back as needed, while still requiring at least {2}.",
          first,
          describeMatchCount(from),
        ),
  ];
}

/** Of what is there once or not at all. */
const optionalTexts: Record<QuantifierToken["behavior"], TextKey> = {
  normal: "Greedy behavior. Tries to match once first, then gives it back if needed.",
  lazy: "Lazy behavior. Starts without matching, then tries once if needed.",
  possessive: "Possessive behavior. Tries to match once and never gives it back.",
};

/**
 * The conditions need a maximum of 0, of 1 and above 1 respectively, so a quantifier gets at most
 * one warning.
 */
function listWarnings({
  from,
  to,
  behavior,
  quantifiedToken: target,
  stateData,
}: QuantifierToken): ExplanationContent[] {
  const warnings: ExplanationContent[] = [];
  if (to === 0) warnings.push(message("This quantifier prevents the token from matching"));
  // A possessive `{1}+` is exempt, since it does have an effect: it keeps the engine from
  // backtracking into the token.
  if (from === 1 && to === 1 && behavior !== "possessive") {
    warnings.push(message("This quantifier repeats exactly once and has no effect"));
  }
  const isCapture = target?.kind === "capturing" || target?.kind === "named-capturing";
  // .NET keeps every capture of a group.
  if (isCapture && to > 1 && stateData.env.flavor !== "dotnet") {
    warnings.push(
      message(
        "A repeated capturing group retains only its final capture. Wrap the entire repetition in another capturing group to capture the complete repeated span, or use a non-capturing group if you don't need the captured text",
      ),
    );
  }
  return warnings;
}

/** Explains a quantifier by itself, as a sentence about what it repeats. */
export function explainQuantifier(quantifier: QuantifierToken, full: boolean): ExplanationContent {
  const { quantifiedToken: target } = quantifier;
  // Only the full form carries behavior and warnings; the short form is the bare count.
  const count = full ? describeQuantifier(quantifier) : describeCount(quantifier);
  switch (target?.type) {
    case "group":
      return full
        ? message("repeats the group contents below {1}:", count)
        : message("repeats the group contents {1}", count);
    case "char-class":
      // The count is already in characters or items here, so `[^a-z]{2}` reads "matches exactly 2
      // characters outside" followed by the source of the class.
      return message(
        target.negated ? "matches {1} outside {2}" : "matches {1} from {2}",
        count,
        describeClassSource(target, full),
      );
    case "js-char-class-quote":
      return message("matches one of its strings {1}", count);
    default:
      return message("repeats the previous token {1}", count);
  }
}

/** Explains one of the quantifiers that repeat what the quantifiers before them repeat. */
export function explainMultiplier(
  { from, to }: TokenOf<"quantifier-multiplier">,
  full: boolean,
): ExplanationContent {
  // Behavior and warnings are left out here; the range is always worded in repetitions.
  const range = describeRepetitionRange(from, to);
  if (!full) return message("repeats the enclosed tokens on the left {1}", range);
  return from === to
    ? message("repeats the previous block of tokens {1}", range)
    : message("then repeats the previous block of tokens {1}", range);
}

/** Tells what a token is together with how often it is repeated. */
export function describeQuantifiedContent(
  content: ExplanationContent,
  quantifier: QuantifierToken,
): ExplanationContent {
  const { from, to, quantifiedToken: target } = quantifier;
  if (from !== 0 || to !== 1) {
    // The range is passed in explicitly to override the default count. Otherwise `[a-z]{2,3}`
    // would be "repeated between 2 and 3 characters" instead of "times".
    const count = describeQuantifier(quantifier, describeRepetitionRange(from, to));
    return message("{1}, repeated {2}", content, count);
  }
  // Only a range of 0 to 1 gets here. "Optionally" takes the place of the count, but the behavior
  // and any warning are still attached to it.
  const optionally = describeQuantifier(quantifier, message("optionally"));
  // These are told by what they do.
  const isAction = target?.type === "subroutine" || target?.type === "verb";
  // The text of a subroutine or verb already begins with what it does, so "optionally" is simply
  // put in front; the others need "matches" in between.
  return isAction ? [optionally, " ", content] : message("{1} matches {2}", optionally, content);
}
