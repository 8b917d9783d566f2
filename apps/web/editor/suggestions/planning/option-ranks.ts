/*
 * Holds the tables that order suggestions and the functions that read them. A form gets an
 * importance and an order from its type, its kind and, for some types, its description in the
 * flavour; the section table adds a rank per type and the category. The types with many kinds have
 * tables or lists of their own, and the others share one importance per type with order 0.
 * Importance computed here ends at 4, which keeps the separate restoration value above it.
 */
import {
  getLiteralPrefix,
  type KindOf,
  type SyntaxDescription,
  type SyntaxTemplate,
  type TokenType,
} from "@sievelab/regex-parser";

/** What a suggestion is about; it has the sign of this category in the quick reference. */
export type SuggestionCategory =
  | "anchors"
  | "character-classes"
  | "flags-modifiers"
  | "general"
  | "groups"
  | "meta"
  | "quantifiers"
  | "substitution";

/** How much a form is wanted, 4 the most, and its place among those of its type. */
export interface OptionRank {
  importance: number;
  order: number;
}

/**
 * Each pair is importance, then order. The record must name every kind, so a kind added to the
 * parser's types fails to compile until it is ranked here.
 */
type RankTable<Kind extends string> = Readonly<Record<Kind, readonly [number, number]>>;

/** Restorations stand before everything else. */
export const RESTORATION_IMPORTANCE = 5;

/** The place of a type's forms among those of the same importance. */
export const syntaxSections: Readonly<
  Record<TokenType, { rank: number; category: SuggestionCategory }>
> = {
  quantifier: { rank: 10, category: "quantifiers" },
  "quantifier-modifier": { rank: 11, category: "quantifiers" },
  "quantifier-multiplier": { rank: 12, category: "quantifiers" },
  group: { rank: 20, category: "groups" },
  "char-class": { rank: 30, category: "character-classes" },
  "character-range": { rank: 31, category: "character-classes" },
  "char-class-modifier": { rank: 32, category: "character-classes" },
  "posix-class": { rank: 33, category: "character-classes" },
  "js-char-class-quote": { rank: 34, category: "character-classes" },
  meta: { rank: 40, category: "meta" },
  alternator: { rank: 50, category: "meta" },
  "inline-modifier": { rank: 60, category: "flags-modifiers" },
  "text-escape": { rank: 70, category: "meta" },
  "unicode-property": { rank: 80, category: "meta" },
  backreference: { rank: 90, category: "meta" },
  subroutine: { rank: 100, category: "meta" },
  comment: { rank: 110, category: "general" },
  text: { rank: 120, category: "general" },
  "posix-word-boundary": { rank: 125, category: "anchors" },
  callout: { rank: 130, category: "groups" },
  verb: { rank: 140, category: "groups" },
  "text-insertion": { rank: 10, category: "substitution" },
  "case-modifier": { rank: 20, category: "substitution" },
  "error-token": { rank: 170, category: "general" },
};

/**
 * Holds only types that reach the default case of rankSyntax. A type that is neither here nor
 * handled there, such as a verb or a callout, gets importance 0.
 */
const typeImportance: Readonly<Partial<Record<TokenType, number>>> = {
  "quantifier-modifier": 4,
  "quantifier-multiplier": 3,
  "character-range": 3,
  "char-class-modifier": 2,
  "posix-class": 3,
  "js-char-class-quote": 1,
  alternator: 4,
  "inline-modifier": 3,
  comment: 2,
  text: 1,
  "posix-word-boundary": 1,
  "case-modifier": 2,
};

/**
 * The order runs on through all importances, so each kind has a number of its own and two groups
 * of equal importance never tie.
 */
const groupKindRanks: RankTable<KindOf<"group">> = {
  capturing: [4, 0],
  "non-capturing": [4, 1],
  atomic: [4, 2],
  "named-capturing": [4, 3],
  "positive-lookahead": [3, 4],
  "negative-lookahead": [3, 5],
  "positive-lookbehind": [3, 6],
  "negative-lookbehind": [3, 7],
  modifier: [3, 8],
  "branch-reset": [2, 9],
  conditional: [2, 10],
  "subst-conditional": [2, 11],
  "define-structure": [1, 12],
  balancing: [1, 13],
  "named-balancing": [1, 14],
  "non-atomic-positive-lookahead": [1, 15],
  "non-atomic-positive-lookbehind": [1, 16],
  "script-run": [0, 17],
  "atomic-script-run": [0, 18],
  "scan-substring": [0, 19],
  "version-checker": [0, 20],
  unmatched: [0, 21],
};

/**
 * The two entries with order 0 share the first place. Orders 10 and 11 are left out because
 * rankMeta gives them to other meta forms.
 */
const shorthandRanks: RankTable<NonNullable<SyntaxDescription["shorthandClass"]>> = {
  any: [4, 0],
  dot: [4, 0],
  digit: [4, 1],
  word: [4, 2],
  space: [4, 3],
  lowercase: [3, 4],
  uppercase: [3, 5],
  "horizontal-space": [3, 6],
  "vertical-space": [3, 7],
  "line-break": [3, 8],
  "non-newline": [2, 9],
  "code-unit": [0, 12],
};

const textEscapeRanks: RankTable<KindOf<"text-escape">> = {
  "line-feed": [4, 0],
  tab: [4, 1],
  "carriage-return": [4, 2],
  hex: [3, 3],
  unicode: [3, 4],
  "named-character": [3, 5],
  "control-character": [3, 6],
  "form-feed": [2, 7],
  "vertical-tab": [2, 8],
  octal: [1, 9],
  backspace: [1, 10],
  bell: [1, 11],
  escape: [1, 12],
  "collating-element": [0, 13],
  "equivalence-class": [0, 14],
};

/**
 * In this and the following lists the position is the order, so moving an entry changes where its
 * form is offered.
 */
const boundarySides = ["both", "start", "end", "start-half", "end-half"];
const anchorKinds = [
  "line-start",
  "line-end",
  "absolute-start",
  "absolute-end",
  "final-line-end",
  "search-start",
];
const quantifierSigns = ["*", "+", "?", "{"];
const referenceKinds = ["numeric", "named", "relative", "pattern"];
const insertionKinds = [
  "full-match",
  "last-group",
  "highest-group",
  "precedes-match",
  "follows-match",
  "input-string",
  "regex-mark",
];

/** Ranks a form by its template and by what its text means in the flavour. */
export function rankSyntax(syntax: SyntaxTemplate, details: SyntaxDescription): OptionRank {
  const { type, kind = "" } = syntax;
  // Switches on the property and not on the destructured type, because only this narrows
  // syntax.kind to the keys of the matching table.
  switch (syntax.type) {
    case "group":
      // A template without a kind passes undefined on, which readRank turns into the lowest rank.
      return readRank(syntax.kind && groupKindRanks[syntax.kind]);
    case "text-escape":
      return readRank(syntax.kind && textEscapeRanks[syntax.kind]);
    case "meta":
      return rankMeta(details);
    case "quantifier": {
      // The last character of the literal prefix tells the quantifiers apart: "{[minimum]}" has
      // the prefix "{", which gives order 3. An unlisted sign gets 4 and so comes after the listed
      // ones.
      const sign = quantifierSigns.indexOf(getLiteralPrefix(syntax).slice(-1));
      return { importance: 4, order: sign < 0 ? quantifierSigns.length : sign };
    }
    case "char-class":
      // A plain class gets 0, a negated one 1 and the closing bracket 2.
      return { importance: 4, order: kind === "right-bracket" ? 2 : Number(details.negated) };
    case "unicode-property":
      // The form written with a lower-case "\\p" gets 0, the negated "\\P" gets 1.
      return { importance: 3, order: Number(getLiteralPrefix(syntax).startsWith("\\P")) };
    case "backreference":
      return { importance: 3, order: referenceKinds.indexOf(kind) };
    case "subroutine":
      return { importance: 1, order: referenceKinds.indexOf(kind) };
    case "text-insertion":
      return { importance: 3, order: insertionKinds.indexOf(kind) };
    default:
      return { importance: typeImportance[type] ?? 0, order: 0 };
  }
}

function readRank([importance, order]: readonly [number, number] = [0, 0]): OptionRank {
  return { importance, order };
}

/**
 * All meta forms share one scale of orders: shorthands take 0 to 12 with a gap for graphemes at 10
 * and the remaining kinds at 11, listed word boundaries 20 to 24 and listed anchors 40 to 45. A
 * longer list must not run into the next stretch.
 */
function rankMeta(details: SyntaxDescription): OptionRank {
  const { kind, shorthandClass, anchorKind = "", matches = "", negated } = details;
  switch (kind) {
    case "short-hand": {
      const rank = readRank(shorthandClass && shorthandRanks[shorthandClass]);
      // A negated shorthand drops from 4 to 3 but keeps its order: a digit class has [4, 1], its
      // negation 3 and 1. Those at 3 or below stay as they are.
      return negated && rank.importance === 4 ? { ...rank, importance: 3 } : rank;
    }
    case "word-boundary":
      // A boundary that matches at the start gets 20 + 1 = 21, negated or not; negation only
      // lowers the importance.
      return { importance: negated ? 3 : 4, order: 20 + boundarySides.indexOf(matches) };
    case "anchor":
      return { importance: 3, order: 40 + anchorKinds.indexOf(anchorKind) };
    case "grapheme":
      return { importance: 2, order: 10 };
    default:
      return { importance: 1, order: 11 };
  }
}

export function getCategory({ type, kind }: SyntaxTemplate): SuggestionCategory {
  // Anchors and word boundaries are meta tokens as well, so the section table alone would put them
  // under "meta".
  const isAnchor = type === "meta" && (kind === "anchor" || kind === "word-boundary");
  return isAnchor ? "anchors" : syntaxSections[type].category;
}
