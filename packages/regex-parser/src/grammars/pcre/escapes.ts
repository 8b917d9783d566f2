import {
  createOctalEscapeToken,
  createTextToken,
  createUnicodeEscapeToken,
  createUnsupportedSyntaxToken,
} from "../../families/escapes/index.ts";
import {
  type FixedForm,
  fixedFormsTokenizer,
  fixedTextsTokenizer,
} from "../../families/fixed-texts.ts";
import { createMetaToken, getWordCharacterMode } from "../../families/meta-tokens.ts";
import { createCommentToken } from "../../families/modifiers/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { lineTerminatorStrings } from "../../frame/flags.ts";
import { setMatchLength } from "../../frame/match-length.ts";
import type { StateView } from "../../frame/state.ts";
import { addTaint } from "../../frame/taints.ts";
import {
  insideCharClass,
  outsideCharClass,
  type SyntaxResult,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import {
  type CommentToken,
  type ErrorToken,
  type MetaToken,
  makeTokenResult,
  type PosixWordBoundaryToken,
  type TextEscapeToken,
  type TextToken,
  type TokenResult,
} from "../../frame/tokens.ts";

/** Reads a character's code point as `\N{U+41}`; character names are not supported. */
export function namedCodePointEscapeTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate<"text-escape"> = {
    type: "text-escape",
    kind: "unicode",
    template: [
      templateLiteral("\\N"),
      templateLiteral("{"),
      templateLiteral("U+"),
      templateSlot("hex"),
      templateLiteral("}"),
    ],
    preflight: ({ unicode }) => (unicode.parsingEnabled ? "accept" : "error"),
  };
  const unsupported = {
    syntax: undefined,
    isComplete: true,
    createToken: createUnsupportedSyntaxToken,
  };
  return {
    syntax: [syntax],
    tokenizer(scanner, _character, state) {
      if (!scanner.matchString("\\N")) return undefined;
      // Outside a class "\N" alone is a shorthand.
      if (!scanner.eatChar("{")) return insideCharClass(state) ? unsupported : undefined;
      if (!scanner.matchString("U+")) {
        scanner.eatAsciiWord();
        scanner.eatChar("}");
        return unsupported;
      }
      scanner.eatHex();
      const isComplete = scanner.eatChar("}") !== undefined;
      return { syntax, isComplete, createToken: createNamedCodePointToken };
    },
  };
}

/** Builds the token of a code point; only a pattern that is read by code points may have one. */
function createNamedCodePointToken(
  context: TokenContext,
): TokenResult<ErrorToken | TextEscapeToken> {
  return context.isComplete && context.syntaxResult === "error"
    ? createUnsupportedSyntaxToken(context)
    : createUnicodeEscapeToken(context, { allowSurrogateValues: false });
}

/** Reads one fixed escape of a meta token. */
function metaEscapeTokenizer(
  kind: MetaToken["kind"],
  text: string,
  preflight: (state: StateView) => SyntaxResult,
  createToken: TokenFunction,
): TokenizerDefinition {
  const template = [templateLiteral(text)];
  return fixedFormsTokenizer([
    { syntax: { type: "meta", kind, template, preflight }, createToken },
  ]);
}

/** Reads "\X", which matches what a reader takes for one character. */
export function graphemeClusterTokenizer(): TokenizerDefinition {
  const preflight = (state: StateView): SyntaxResult => {
    const { flavor } = state.env;
    if (flavor !== "pcre" && flavor !== "pcre2") return "accept";
    if (insideCharClass(state)) return flavor === "pcre" ? "skip" : "error";
    return state.context.hasActiveLookbehind ? "error" : "accept";
  };
  return metaEscapeTokenizer("grapheme", "\\X", preflight, createGraphemeToken);
}

/** Builds the token of "\X", over which no lookbehind can step back. */
function createGraphemeToken(context: TokenContext): TokenResult<MetaToken> {
  const { flavor } = context.state.env;
  const result = createMetaToken("grapheme", context, {
    graphemeMode: flavor === "posix_ere" ? "base-with-combining-marks" : "extended",
    matchLength: 1,
    error:
      context.syntaxResult === "error"
        ? ParserErrorCode.PCRE_META_GRAPHEME_LOOKBEHIND_NOT_ALLOWED
        : undefined,
  });
  setMatchLength(result.token, {
    min: 1,
    max: Number.POSITIVE_INFINITY,
    isStructurallyLimited: false,
  });
  if (flavor === "pcre" || flavor === "pcre2") addTaint(result.token, "grapheme");
  return result;
}

/** Reads "\K", which moves the start of the match to where it stands. */
export function matchResetTokenizer(): TokenizerDefinition {
  const preflight = (state: StateView): SyntaxResult => {
    const isLegacy = state.env.flavor === "pcre";
    if (insideCharClass(state)) return isLegacy ? "skip" : "error";
    return !isLegacy && state.context.insideAssertion ? "error" : "accept";
  };
  return metaEscapeTokenizer("match-reset", "\\K", preflight, createMatchResetToken);
}

/** Builds the token of "\K". */
function createMatchResetToken(context: TokenContext): TokenResult<MetaToken> {
  const result = createMetaToken("match-reset", context, {
    matchLength: 0,
    error:
      context.syntaxResult === "error"
        ? ParserErrorCode.PCRE_META_KEEP_LOOKAROUND_NOT_ALLOWED
        : undefined,
  });
  addTaint(result.token, "match-reset");
  return result;
}

/** Reads `[[:<:]]` and `[[:>:]]`, and reports them without the outer brackets where the flavour does. */
export function posixWordBoundaryTokenizer({
  supportsBareSyntax = false,
}: {
  supportsBareSyntax?: boolean;
} = {}): TokenizerDefinition {
  const form = (text: string, preflight?: SyntaxTemplate["preflight"]): FixedForm => ({
    syntax: {
      type: "posix-word-boundary",
      template: [templateLiteral(text)],
      ...(preflight && { preflight }),
    },
    createToken: createPosixWordBoundaryToken,
  });
  const bare = ["[:<:]", "[:>:]"].map((text) => form(text, () => "error"));
  return fixedFormsTokenizer(
    [form("[[:<:]]"), form("[[:>:]]"), ...(supportsBareSyntax ? bare : [])],
    outsideCharClass,
  );
}

/** Builds the token of a word boundary in brackets. */
function createPosixWordBoundaryToken(context: TokenContext): TokenResult<PosixWordBoundaryToken> {
  const isBare = !context.string.startsWith("[[");
  return makeTokenResult("posix-word-boundary", context, {
    matches: context.string.includes("<") ? "start" : "end",
    wordCharacterMode: getWordCharacterMode(context.stateData, "word"),
    matchLength: 0,
    error: isBare ? ParserErrorCode.POSIX_CLASS_OUTSIDE_CHAR_CLASS : undefined,
  });
}

/** Reads an octal escape with braces. */
export function bracedOctalEscapeTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate<"text-escape"> = {
    type: "text-escape",
    kind: "octal",
    template: [
      templateLiteral("\\o"),
      templateLiteral("{"),
      templateSlot("octal"),
      templateLiteral("}"),
    ],
  };
  return {
    syntax: [syntax],
    tokenizer(scanner) {
      if (!scanner.matchString("\\o")) return undefined;
      const isComplete =
        scanner.eatChar("{") !== undefined &&
        scanner.eatOctal(1) !== undefined &&
        scanner.eatChar("}") !== undefined;
      return { syntax, isComplete, createToken: createBracedOctalEscapeToken };
    },
  };
}

/** Builds the token of an octal escape with braces, cut off or whole. */
function createBracedOctalEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  return createOctalEscapeToken(context, {
    error: context.isComplete ? undefined : ParserErrorCode.ESCAPE_CLOSING_BRACE_MISSING,
  });
}

/** Reports an "\E" that ends no quoted literal. */
export function strayQuoteEndTokenizer(): TokenizerDefinition {
  return fixedTextsTokenizer(["\\E"], createStrayQuoteEndToken);
}

function createStrayQuoteEndToken(context: TokenContext): TokenResult<TextToken> {
  return createTextToken("lonely-end-quote", context, {
    error: ParserErrorCode.QUOTE_END_WITHOUT_START,
  });
}

/** Builds a comment without the line end that belongs to its token. */
export function createPcreLineCommentToken(context: TokenContext): TokenResult<CommentToken> {
  const text = context.string.slice(1);
  const terminator = lineTerminatorStrings(context.state.tables.lineTerminators).find((end) =>
    text.endsWith(end),
  );
  return createCommentToken("line", context, {
    comment: terminator === undefined ? text : text.slice(0, -terminator.length),
  });
}
