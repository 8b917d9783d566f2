/*
 * Words the tokens that stand for a position or for a kind of character: anchors, word boundaries,
 * shorthand classes and the legacy word boundaries in bracket form. explainMeta picks a helper by
 * kind, and the helpers look at the flavor, the Unicode mode and similar fields, because the same
 * syntax can mean different things. In full mode some texts also carry a note, such as the line
 * terminators or an equivalent pattern. Missing values that a helper needs are passed to
 * unexpectedExplanationValue.
 */
import type { TokenOf } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  type ExplanationContent,
  messageContent as message,
} from "../content/explanation-content.ts";
import { unexpectedExplanationValue } from "../content/unexpected-value.ts";
import { sample, withEquivalent, withLineTerminators } from "./details.ts";
import { ignoresCase, withFoldedCase } from "./letter-case.ts";

type MetaToken = TokenOf<"meta">;

/** Explains what matches at a place, or any character of a kind. */
export function explainMeta(token: MetaToken, full: boolean): ExplanationContent {
  switch (token.kind) {
    case "anchor":
      return explainAnchor(token, full);
    case "word-boundary":
      return explainWordBoundary(token);
    case "short-hand":
      return explainShorthand(token, full);
    case "grapheme":
      return message(
        token.graphemeMode === "base-with-combining-marks"
          ? "a non-combining character followed by zero or more combining characters"
          : "one Unicode extended grapheme cluster",
      );
    case "match-reset":
      return message(
        "resets the starting point of the reported match. Any previously consumed characters are no longer included in the final match",
      );
  }
}

function explainAnchor(
  { anchorKind, lineTerminators, stateData }: MetaToken,
  full: boolean,
): ExplanationContent {
  // Built ahead of the switch for the two line anchors; the string anchors and the search start
  // leave it unused.
  const line = withLineTerminators(message("line"), lineTerminators, full);
  switch (anchorKind) {
    case "absolute-start":
      return message("start of string");
    case "absolute-end":
      return message("end of string");
    case "final-line-end": {
      // The words for POSIX ERE speak of several closing terminators, those for other flavors of
      // one.
      const isPlural = stateData.env.flavor === "posix_ere";
      const ending = message(isPlural ? "line terminators" : "line terminator");
      return message(
        "end of string, or before its final {1}",
        withLineTerminators(ending, lineTerminators, full),
      );
    }
    case "search-start":
      return message("start of current search");
    case "line-start":
      return message("start of {1}", line);
    case "line-end":
      return message("end of {1}", line);
    default:
      return unexpectedExplanationValue(anchorKind);
  }
}

/** What a word is where the boundary stands, and what its boundary is called. */
const wordTexts: Record<
  NonNullable<MetaToken["wordCharacterMode"]>,
  { word: TextKey; boundary: TextKey }
> = {
  unicode: { word: "a Unicode word", boundary: "a Unicode word boundary" },
  ascii: { word: "an ASCII word", boundary: "an ASCII word boundary" },
  "unicode-case-folded-ascii": { word: "a word", boundary: "a word boundary" },
};

function explainWordBoundary({
  wordCharacterMode,
  matches,
  negated,
}: MetaToken): ExplanationContent {
  // Both table lookups below need a mode, so a missing one is reported before them.
  if (!wordCharacterMode) return unexpectedExplanationValue(wordCharacterMode);
  const word = message(wordTexts[wordCharacterMode].word);
  const boundary = message(wordTexts[wordCharacterMode].boundary);
  // Settled before matches is read, so a negated boundary needs no matches value.
  if (negated) return message("not {1}", boundary);
  switch (matches) {
    case "both":
      return boundary;
    case "start":
      return message("start of {1}", word);
    case "end":
      return message("end of {1}", word);
    // The halves are worded as a side of the boundary, the full forms by the word itself: "start
    // side of a word boundary" against "start of a word".
    case "start-half":
      return message("start side of {1}", boundary);
    case "end-half":
      return message("end side of {1}", boundary);
    default:
      return unexpectedExplanationValue(matches);
  }
}

// In some flavours "\v" in a class is more than the vertical tab.
const ASCII_SPACE = "\\r\\n\\t\\f\\x0B ";
const UNICODE_SPACE =
  "\\r\\n\\t\\f\\v \\u00a0\\u1680\\u2000-\\u200a\\u2028\\u2029\\u202f\\u205f\\u3000\\ufeff";

/** What a class matches, for some with another way to write it. */
type ShorthandText = readonly [text: TextKey, equivalent?: string];

/** By what the class means where it stands: the class and, behind its name, its opposite. */
const shorthandTexts = {
  word: [
    ["any word character", "[a-zA-Z0-9_]"],
    ["any non-word character", "[^a-zA-Z0-9_]"],
  ],
  "unicode word": [
    ["a Unicode word character"],
    ["any character that is not a Unicode word character"],
  ],
  "folded word": [
    [
      "an ASCII word character or a Unicode character treated as one during case-insensitive matching",
    ],
    [
      "any character that is not an ASCII word character and is not treated as one during case-insensitive matching",
    ],
  ],
  digit: [
    ["a digit", "[0-9]"],
    ["any character that's not a digit", "[^0-9]"],
  ],
  "unicode digit": [
    ["a Unicode decimal digit", "\\p{Nd}"],
    ["any character that is not a Unicode decimal digit", "\\P{Nd}"],
  ],
  // Python has no properties.
  "python digit": [
    ["a Unicode decimal digit"],
    ["any character that is not a Unicode decimal digit"],
  ],
  space: [
    ["any whitespace character", `[${ASCII_SPACE}]`],
    ["any non-whitespace character", `[^${ASCII_SPACE}]`],
  ],
  "unicode space": [
    ["a Unicode whitespace character"],
    ["any character that is not Unicode whitespace"],
  ],
  // Go leaves out the vertical tab.
  "golang space": [
    ["any whitespace character", "[\\r\\n\\t\\f ]"],
    ["any non-whitespace character", "[^\\r\\n\\t\\f ]"],
  ],
  "javascript space": [
    ["any whitespace character", `[${UNICODE_SPACE}]`],
    ["any non-whitespace character", `[^${UNICODE_SPACE}]`],
  ],
  lowercase: [
    ["a Unicode lowercase letter"],
    ["any character that is not a Unicode lowercase letter"],
  ],
  uppercase: [
    ["a Unicode uppercase letter"],
    ["any character that is not a Unicode uppercase letter"],
  ],
  "horizontal-space": [
    ["any horizontal whitespace character"],
    ["any character that's not a horizontal whitespace character"],
  ],
  "vertical-space": [
    ["any vertical whitespace character"],
    ["any character that's not a vertical whitespace character"],
  ],
} as const satisfies Record<string, readonly [positive: ShorthandText, negated: ShorthandText]>;

/**
 * Answers the classes without an opposite directly, and finds the words for the others in
 * shorthandTexts by their meaning and negation. In full mode those words may come with an
 * equivalent.
 */
function explainShorthand(token: MetaToken, full: boolean): ExplanationContent {
  const { shorthandClass, matchesUnicode, negated, stateData } = token;
  switch (shorthandClass) {
    case "any":
      return message(matchesUnicode ? "any Unicode character" : "any character");
    case "dot":
      return message(
        matchesUnicode
          ? "any Unicode character (except for {1})"
          : "any character (except for {1})",
        withLineTerminators(message("line terminators"), stateData.tables.lineTerminators, full),
      );
    case "line-break":
      return message("a newline sequence");
    case "code-unit":
      return message("one code unit, even in UTF mode (best avoided)");
    case "non-newline":
      return message("any non-newline character");
    // Has a case of its own so that in the default branch the type is narrowed to the classes that
    // getShorthandMeaning accepts.
    case undefined:
      return unexpectedExplanationValue(shorthandClass);
    default: {
      // Index 0 is the class and 1 its opposite. A negated digit without Unicode matching gives
      // "any character that's not a digit" with the equivalent "[^0-9]".
      const [text, equivalent] =
        shorthandTexts[getShorthandMeaning(token, shorthandClass)][negated ? 1 : 0];
      // The entries for lowercase and uppercase have no equivalent, so they get past this line to
      // the handling of case below.
      if (equivalent) return withEquivalent(message(text), equivalent, full);
      if (shorthandClass !== "lowercase" && shorthandClass !== "uppercase") return message(text);
      // When case is ignored, the opposite is worded through its positive form, which lowercasing
      // the token's own string yields: "\L" becomes "any character not matched by \l".
      return negated && ignoresCase(token)
        ? message("any character not matched by {1}", sample(token.string.toLowerCase()))
        : withFoldedCase(token, message(text));
    }
  }
}

/**
 * The classes that have a pair of texts in shorthandTexts. The excluded ones are worded without a
 * look at negated.
 */
type NegatableClass = Exclude<
  NonNullable<MetaToken["shorthandClass"]>,
  "any" | "dot" | "line-break" | "code-unit" | "non-newline"
>;

/**
 * Finds the key in shorthandTexts. The class name alone is not enough, since flavor and Unicode
 * matching change what "\d", "\s" and "\w" take in.
 */
function getShorthandMeaning(
  { wordCharacterMode, matchesUnicode, stateData }: MetaToken,
  shorthandClass: NegatableClass,
): keyof typeof shorthandTexts {
  const { flavor } = stateData.env;
  switch (shorthandClass) {
    case "word":
      // Checked before matchesUnicode, which could only choose between "unicode word" and "word"
      // and would lose the characters that count through case folding.
      if (wordCharacterMode === "unicode-case-folded-ascii") return "folded word";
      return matchesUnicode ? "unicode word" : "word";
    case "digit":
      if (!matchesUnicode) return "digit";
      // Both entries use the same words, but the Python one offers no equivalent.
      return flavor === "python" ? "python digit" : "unicode digit";
    case "space":
      // For these two flavors matchesUnicode is not consulted, as each has one fixed set. The
      // built name must stay equal to a key of the table, such as "golang space".
      if (flavor === "javascript" || flavor === "golang") return `${flavor} space`;
      return matchesUnicode ? "unicode space" : "space";
    // The classes left here, such as lowercase and vertical-space, have their own names as keys.
    default:
      return shorthandClass;
  }
}

/** Explains the word boundaries that look like a character class. */
export function explainPosixWordBoundary(
  { matches, stateData }: TokenOf<"posix-word-boundary">,
  full: boolean,
): ExplanationContent {
  // Anything other than "end" is worded as the start of a word.
  const isEnd = matches === "end";
  const text = message(isEnd ? "end of word" : "start of word");
  const { flavor } = stateData.env;
  // The equivalents below rely on lookaround, which POSIX syntax lacks, so these flavors get the
  // plain words without the note or its warning.
  if (flavor === "posix_ere" || flavor === "posix_bre") return text;
  // "\b" alone would match on both sides of a word, and the lookaround keeps one of them. In "a
  // cat", "\b(?=\w)" matches before the "c" but not after the "t".
  return withEquivalent(
    text,
    isEnd ? "\\b(?<=\\w)" : "\\b(?=\\w)",
    full,
    message("Avoid using this legacy syntax for any new patterns"),
  );
}
