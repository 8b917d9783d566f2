/*
 * Turns a token, or a bare description of one, into a short title. Most types are looked up in one
 * table, directly or by kind, while meta tokens and character classes depend on further fields and
 * are decided in code. The lookups pass on undefined when they find nothing, and getTokenTitle
 * alone turns that into a report. An empty title is a valid result and is kept apart from a
 * missing one.
 */
import type { KindOf, SyntaxDescription, TokenType } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import { type ExplanationContent, messageContent } from "../content/explanation-content.ts";
import { unexpectedExplanationValue } from "../content/unexpected-value.ts";

/**
 * Record asks for a key for every member of the union, so a value added to the parser's union does
 * not compile until it has a title here.
 */
type Titles<Value extends string> = Readonly<Record<Value, TextKey>>;
/**
 * Takes null and undefined out of an optional field, so that what is left can serve as the keys of
 * a table.
 */
type Described<Field extends keyof SyntaxDescription> = NonNullable<SyntaxDescription[Field]>;

/**
 * The two types left out are those that findTitle handles before it reaches the table.
 */
type SimpleType = Exclude<TokenType, "meta" | "char-class">;

/** By type, and where the type alone says too little, by kind. */
const titles: { [Type in SimpleType]: TextKey | Titles<NonNullable<KindOf<Type>>> } = {
  text: {
    plain: "Text",
    "escaped-literal": "Text",
    "quoted-literals": "Quote",
    "surrogate-pair": "Surrogate Pair",
    "lonely-end-quote": "Lonely End Quote",
    "decomposed-quoted-literal": "",
  },
  "text-escape": {
    escape: "Escape",
    "vertical-tab": "Vertical Tab",
    tab: "Tab",
    "line-feed": "Line Feed",
    "form-feed": "Form Feed",
    "control-character": "Control Character",
    "carriage-return": "Carriage return",
    bell: "Bell",
    backspace: "Backspace",
    unicode: "Unicode",
    octal: "Octal",
    hex: "Hex",
    "named-character": "Named Character",
    "collating-element": "Collating Element",
    "equivalence-class": "Equivalence Class",
  },
  backreference: {
    numeric: "Numeric Backreference",
    named: "Named Backreference",
    relative: "Relative Backreference",
  },
  group: {
    capturing: "Capturing Group",
    "named-capturing": "Named Capturing Group",
    "non-capturing": "Group",
    atomic: "Atomic Group",
    "script-run": "Script Run",
    "atomic-script-run": "Atomic Script Run",
    balancing: "Balancing Group",
    "named-balancing": "Named Balancing Group",
    "branch-reset": "Branch Reset Group",
    conditional: "Conditional",
    "subst-conditional": "Conditional",
    "define-structure": "Definition",
    modifier: "Modifier Group",
    "positive-lookahead": "Positive Lookahead",
    "negative-lookahead": "Negative Lookahead",
    "positive-lookbehind": "Positive Lookbehind",
    "negative-lookbehind": "Negative Lookbehind",
    "non-atomic-positive-lookahead": "Non-atomic Positive Lookahead",
    "non-atomic-positive-lookbehind": "Non-atomic Positive Lookbehind",
    "scan-substring": "Substring Scan",
    "version-checker": "PCRE Version Checker",
    unmatched: "Unmatched Group",
  },
  "text-insertion": {
    "full-match": "Complete Match Contents",
    "precedes-match": "Contents Before Match",
    "follows-match": "Contents After Match",
    "input-string": "Entire Input String",
    "regex-mark": "Last MARK Name",
    "last-group": "Last Participating Capture",
    "highest-group": "Highest Captured Group",
  },
  "case-modifier": {
    uppercase: "Upper Case",
    lowercase: "Lower Case",
    end: "End Case Transformation",
    "oneshot-lowercase": "Lowercase Next Character",
    "oneshot-uppercase": "Uppercase Next Character",
  },
  "char-class-modifier": {
    intersection: "Class Intersection",
    subtraction: "Class Subtraction",
    "symmetric-difference": "Class Symmetric Difference",
  },
  alternator: "Alternative",
  quantifier: "Quantifier",
  "quantifier-modifier": "Quantifier",
  "quantifier-multiplier": "Quantifier",
  "unicode-property": "Unicode Property",
  "inline-modifier": "Modifier",
  subroutine: "Subroutine",
  "js-char-class-quote": "Character Class Quote",
  "character-range": "Range",
  "posix-word-boundary": "Word Boundary",
  "posix-class": "POSIX Class",
  comment: "Comment",
  verb: "Verb",
  callout: "Callout",
  "error-token": "Error",
};

/**
 * Two kinds share "End of string". An absolute end that is marked as explicit never gets here,
 * because findMetaTitle answers it first.
 */
const anchorTitles: Titles<Described<"anchorKind">> = {
  "line-start": "Start of line",
  "line-end": "End of line",
  "absolute-start": "Start of string",
  "absolute-end": "End of string",
  "final-line-end": "End of string",
  "search-start": "Start of match",
};

const shorthandTitles: Titles<Described<"shorthandClass">> = {
  any: "Any single character",
  dot: "Any single character",
  "code-unit": "Code unit",
  digit: "Any digit",
  lowercase: "Any lowercase letter",
  uppercase: "Any uppercase letter",
  word: "Any word character",
  space: "Any whitespace character",
  "horizontal-space": "Horizontal whitespace character",
  "vertical-space": "Vertical whitespace character",
  "line-break": "Line break",
  "non-newline": "Match anything but a newline",
};

/**
 * Partial, because classes such as "dot" and "line-break" have no negated title. For those the
 * lookup gives undefined and findMetaTitle falls back to the positive title.
 */
const negatedShorthandTitles: Partial<typeof shorthandTitles> = {
  digit: "Any non-digit",
  lowercase: "Any non-lowercase letter",
  uppercase: "Any non-uppercase letter",
  word: "Any non-word character",
  space: "Any non-whitespace character",
  "horizontal-space": "Any non-horizontal whitespace character",
  "vertical-space": "Any non-vertical whitespace character",
};

/**
 * Read only for boundaries that are not negated; a negated one has a single title, whatever side
 * it would match.
 */
const boundaryTitles: Titles<Described<"matches">> = {
  start: "Start-of-word boundary",
  "start-half": "Half start-of-word boundary",
  end: "End-of-word boundary",
  "end-half": "Half end-of-word boundary",
  both: "A word boundary",
};

/** Names a token, or a form that a token could have, in a few words. */
export function getTokenTitle(token: SyntaxDescription): ExplanationContent {
  const title = findTitle(token);
  // Compares with undefined and not by truthiness: the empty title of a
  // "decomposed-quoted-literal" is falsy but known, and must not be reported.
  if (title === undefined) return unexpectedExplanationValue(token);
  // An empty title comes back as a plain "" and is not wrapped in a message.
  return title && messageContent(title);
}

function findTitle(token: SyntaxDescription): TextKey | undefined {
  const { type, kind, negated } = token;
  if (type === "meta") return findMetaTitle(token);
  if (type === "char-class") {
    // The closing bracket is never called negated, so the three tokens of "[^a]" read "Negated
    // Character Class", "Text" and "Character Class".
    return negated && kind !== "right-bracket" ? "Negated Character Class" : "Character Class";
  }
  // Widened to a partial record because kind is not tied to type here: a group with the kind "hex"
  // may be looked up, and must give undefined.
  const entry: TextKey | Partial<Record<string, TextKey>> | undefined = titles[type];
  // A missing kind is looked up as "", which is no key in these tables, so it ends as undefined
  // too. Where a type has a single title, the kind is ignored.
  return typeof entry === "object" ? entry[kind ?? ""] : entry;
}

function findMetaTitle(token: SyntaxDescription): TextKey | undefined {
  const { kind, anchorKind, isExplicitAbsolute, shorthandClass, negated, matches } = token;
  switch (kind) {
    case "grapheme":
      return "Unicode grapheme cluster";
    case "match-reset":
      return "Reset match";
    case "anchor":
      // Must come before the table, which would give the plain "End of string". In PCRE2 this sets
      // "\z" apart from "\Z" and "$".
      if (anchorKind === "absolute-end" && isExplicitAbsolute) return "Absolute end of string";
      return anchorKind && anchorTitles[anchorKind];
    case "short-hand":
      if (!shorthandClass) return undefined;
      // A negated digit finds "Any non-digit" in the first table. Without negation, or without an
      // entry there, the left side is falsy and the positive title is used.
      return (negated && negatedShorthandTitles[shorthandClass]) || shorthandTitles[shorthandClass];
    case "word-boundary":
      // A boundary that is neither negated nor has a matches value gives undefined, and so ends in
      // a report.
      return negated ? "Non-word boundary" : matches && boundaryTitles[matches];
    default:
      return undefined;
  }
}
