import { type CharacterTable, wordBoundaries } from "../frame/character-tables.ts";
import type { RegexFlavor } from "../frame/flavors.ts";
import type { StateView } from "../frame/state.ts";
import { addTaint } from "../frame/taints.ts";
import {
  outsideCharClass,
  type SyntaxResult,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
} from "../frame/templates.ts";
import {
  type AnchorKind,
  type ExtraFields,
  type MetaToken,
  makeKindedTokenResult,
  type ShorthandClass,
  type TokenResult,
  type WordCharacterMode,
} from "../frame/tokens.ts";
import { fixedFormsTokenizer } from "./fixed-texts.ts";

/** What a shorthand such as "\d" stands for. */
export interface ShorthandClassInfo {
  shorthandClass: ShorthandClass;
  negated: boolean;
  /** The class holds characters beyond ASCII. */
  matchesUnicode: boolean;
  /** Of a word class only. */
  wordCharacterMode: WordCharacterMode | undefined;
}

/** Which kind of position an anchor asserts. */
export interface AnchorInfo {
  anchorKind: AnchorKind;
  side: "start" | "end";
  /** The anchor means an end of the text whatever the flags say. */
  isExplicitAbsolute?: true;
  /** In escaped form; only where line ends count. */
  lineTerminators: readonly string[] | undefined;
  /** A line starts behind a line feed that ends the text. */
  matchesAfterFinalNewline: boolean;
}

/** By the letter after the backslash; its other case negates the class unless it has an entry of its own. */
const shorthandClasses: Record<string, ShorthandClass> = {
  d: "digit",
  w: "word",
  s: "space",
  h: "horizontal-space",
  v: "vertical-space",
  l: "lowercase",
  u: "uppercase",
  R: "line-break",
  N: "non-newline",
  C: "code-unit",
};

function getShorthandClass(
  text: string,
  state: StateView,
): Pick<ShorthandClassInfo, "shorthandClass" | "negated"> {
  if (text === "." || (text === "\\C" && state.env.flavor === "posix_ere")) {
    return { shorthandClass: state.flags.current.includes("s") ? "any" : "dot", negated: false };
  }
  const letter = text.slice(1);
  const positive = shorthandClasses[letter];
  const shorthandClass = positive ?? shorthandClasses[letter.toLowerCase()];
  if (!shorthandClass) throw new Error(`Unknown meta shorthand token '${text}'`);
  return { shorthandClass, negated: positive === undefined };
}

/** PCRE2's flags that keep a class to ASCII. */
const pcre2AsciiFlags: Partial<Record<ShorthandClass, string>> = {
  digit: "aD",
  space: "aS",
  word: "aW",
};

/** Says which characters a shorthand class, or a word boundary, takes for its own. */
export function getWordCharacterMode(
  state: StateView,
  shorthandClass: ShorthandClass,
): WordCharacterMode {
  const flags = state.flags.current;
  if (state.env.flavor === "javascript") {
    if (shorthandClass === "space") return "unicode";
    const foldsCase = flags.includes("i") && (flags.includes("u") || flags.includes("v"));
    return shorthandClass === "word" && foldsCase ? "unicode-case-folded-ascii" : "ascii";
  }
  if (!state.unicode.matchingEnabled) return "ascii";
  const asciiFlag = state.env.flavor === "pcre2" ? pcre2AsciiFlags[shorthandClass] : undefined;
  return asciiFlag !== undefined && flags.includes(asciiFlag) ? "ascii" : "unicode";
}

/** Gives the facts of a shorthand as written, in the state where it stands. */
export function getShorthandClassInfo(text: string, state: StateView): ShorthandClassInfo {
  const { shorthandClass, negated } = getShorthandClass(text, state);
  const mode = getWordCharacterMode(state, shorthandClass);
  return {
    shorthandClass,
    negated,
    matchesUnicode: mode === "unicode",
    wordCharacterMode: shorthandClass === "word" ? mode : undefined,
  };
}

/** Flavours in which "$" never matches before a final line feed. */
const dollarEndOnlyFlavors = new Set<RegexFlavor>([
  "rust",
  "javascript",
  "golang",
  "posix_ere",
  "posix_bre",
]);

/** Flavours in which no line starts behind the line feed that ends the text. */
const noFinalLineFlavors = new Set<RegexFlavor>(["pcre", "pcre2", "java"]);

const lineAnchorKinds = new Set<AnchorKind>(["line-start", "line-end", "final-line-end"]);

function getAnchorPosition(
  text: string,
  { env: { flavor }, flags: { current: flags } }: StateView,
): Pick<AnchorInfo, "anchorKind" | "side" | "isExplicitAbsolute"> {
  switch (text) {
    case "^":
      return { anchorKind: flags.includes("m") ? "line-start" : "absolute-start", side: "start" };
    case "$": {
      if (flags.includes("m")) return { anchorKind: "line-end", side: "end" };
      const isAbsolute = flags.includes("D") || dollarEndOnlyFlavors.has(flavor);
      return { anchorKind: isAbsolute ? "absolute-end" : "final-line-end", side: "end" };
    }
    case "\\A":
    case "\\`":
      return { anchorKind: "absolute-start", side: "start", isExplicitAbsolute: true };
    case "\\G":
      return { anchorKind: "search-start", side: "start" };
    case "\\Z":
      return flavor === "python"
        ? { anchorKind: "absolute-end", side: "end", isExplicitAbsolute: true }
        : { anchorKind: "final-line-end", side: "end" };
    case "\\z":
    case "\\'":
      return { anchorKind: "absolute-end", side: "end", isExplicitAbsolute: true };
    default:
      throw new Error(`Unknown anchor token '${text}'`);
  }
}

/** Gives the facts of an anchor as written, in the state where it stands. */
export function getAnchorInfo(text: string, state: StateView): AnchorInfo {
  // Here and below by their names: spreading them would take longer than all else.
  const { anchorKind, side, isExplicitAbsolute } = getAnchorPosition(text, state);
  return {
    anchorKind,
    side,
    isExplicitAbsolute,
    lineTerminators: lineAnchorKinds.has(anchorKind) ? state.tables.lineTerminators : undefined,
    matchesAfterFinalNewline:
      anchorKind === "line-start" && !noFinalLineFlavors.has(state.env.flavor),
  };
}

/** Builds a meta token of any kind. */
export function createMetaToken(
  kind: MetaToken["kind"],
  context: TokenContext,
  fields: ExtraFields<"meta"> = {},
): TokenResult<MetaToken> {
  return makeKindedTokenResult("meta", kind, context, {
    matchesUnicode: context.state.unicode.matchingEnabled,
    ...fields,
  });
}

/** Builds the token of "." or of a shorthand class. */
export function createShorthandToken(
  context: TokenContext,
  fields: ExtraFields<"meta"> = {},
): TokenResult<MetaToken> {
  const info = getShorthandClassInfo(context.string, context.stateData);
  const result = createMetaToken("short-hand", context, {
    shorthandClass: info.shorthandClass,
    negated: info.negated,
    matchesUnicode: info.matchesUnicode,
    wordCharacterMode: info.wordCharacterMode,
    matchLength: 1,
    ...fields,
  });
  if (result.token.shorthandClass === "code-unit") addTaint(result.token, "code-unit");
  return result;
}

/** Builds the token of an anchor. */
function createAnchorToken(context: TokenContext): TokenResult<MetaToken> {
  return createMetaToken("anchor", context, {
    ...getAnchorInfo(context.string, context.stateData),
    matchLength: 0,
  });
}

const boundarySides: Record<string, MetaToken["matches"]> = { "\\<": "start", "\\>": "end" };

/** Builds the token of a word boundary. */
export function createWordBoundaryToken(
  context: TokenContext,
  fields: ExtraFields<"meta"> = {},
): TokenResult<MetaToken> {
  const wordCharacterMode = getWordCharacterMode(context.stateData, "word");
  return createMetaToken("word-boundary", context, {
    matches: boundarySides[context.string] ?? "both",
    negated: context.string === "\\B",
    wordCharacterMode,
    matchesUnicode: wordCharacterMode === "unicode",
    matchLength: 0,
    ...fields,
  });
}

/** Reads the texts, one form each. */
function metaTokenizer(
  syntax: readonly SyntaxTemplate[],
  createToken: TokenFunction,
  preflight?: TokenizerDefinition["preflight"],
): TokenizerDefinition {
  const forms = syntax.map((form) => ({ syntax: form, createToken }));
  return fixedFormsTokenizer(forms, preflight);
}

function metaSyntax(
  kind: MetaToken["kind"],
  text: string,
  preflight?: SyntaxTemplate["preflight"],
): SyntaxTemplate {
  return { type: "meta", kind, template: [templateLiteral(text)], ...(preflight && { preflight }) };
}

/** Reads "." outside a class. */
export function dotTokenizer({
  preflight,
  tokenFn = createShorthandToken,
}: {
  preflight?: (state: StateView) => SyntaxResult;
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  return metaTokenizer([metaSyntax("short-hand", ".", preflight)], tokenFn, outsideCharClass);
}

/** Reads the shorthand classes of a table, inside and outside classes. */
export function shorthandClassTokenizer({
  letters,
  disallowedLetters,
  preflight,
  tokenFn = createShorthandToken,
}: {
  letters: CharacterTable;
  /** Those that are left to later entries inside a class. */
  disallowedLetters?: CharacterTable;
  /** False reports the shorthand as an error of the flavour. */
  preflight?: (letter: string, state: StateView) => boolean;
  tokenFn?: TokenFunction;
}): TokenizerDefinition {
  const checkLetter = (letter: string, state: StateView): SyntaxResult => {
    if (state.context.charClassDepth > 0 && disallowedLetters?.has(letter)) return "skip";
    return preflight?.(letter, state) === false ? "error" : "accept";
  };
  const hasCheck = disallowedLetters !== undefined || preflight !== undefined;
  const syntax = [...letters].map((letter) =>
    metaSyntax(
      "short-hand",
      `\\${letter}`,
      hasCheck ? (state) => checkLetter(letter, state) : undefined,
    ),
  );
  return metaTokenizer(syntax, tokenFn);
}

/** Reads "^" and "$" outside a class. */
export function anchorTokenizer(): TokenizerDefinition {
  const syntax = ["^", "$"].map((text) => metaSyntax("anchor", text));
  return metaTokenizer(syntax, createAnchorToken, outsideCharClass);
}

/** Reads the escaped anchors of a table, such as "\A". */
export function escapeAnchorTokenizer(letters: CharacterTable): TokenizerDefinition {
  const syntax = [...letters].map((letter) => metaSyntax("anchor", `\\${letter}`));
  return metaTokenizer(syntax, createAnchorToken, outsideCharClass);
}

/** Reads the word boundaries of a table; inside a class "\b" is a backspace. */
export function wordBoundaryTokenizer({
  letters = wordBoundaries.generic,
  tokenFn = createWordBoundaryToken,
}: {
  letters?: CharacterTable;
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  const syntax = [...letters].map((letter) => metaSyntax("word-boundary", `\\${letter}`));
  return metaTokenizer(syntax, tokenFn, outsideCharClass);
}
