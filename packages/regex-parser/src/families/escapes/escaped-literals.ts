import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
} from "../../frame/templates.ts";
import type { ExtraFields, TextToken, TokenResult } from "../../frame/tokens.ts";
import { createTextToken } from "./plain-text.ts";

const doubledQuote = '""';

/** One whitespace character, or ASCII punctuation but for the double quote and the underscore, after a backslash. */
const escapedMark = /^\\[\s!#-/:-@[-^`{-~]$/;

/** Builds the token of a character that another one before it makes literal. */
export function createEscapedLiteralToken(
  context: TokenContext,
  fields: ExtraFields<"text"> = {},
): TokenResult<TextToken> {
  return createTextToken("escaped-literal", context, {
    charCode: context.string.charCodeAt(1),
    codePoint: context.string.codePointAt(1),
    ...fields,
  });
}

/** Builds an escaped literal that reports a character which needs no escape, such as a letter. */
export function createCheckedEscapedLiteralToken(context: TokenContext): TokenResult<TextToken> {
  const { string, state } = context;
  const isKnown =
    escapedMark.test(string) ||
    string === doubledQuote ||
    // A replacement is the text of a string literal.
    (string === '\\"' && state.env.mode === "substitution");
  return createEscapedLiteralToken(context, {
    error: isKnown ? undefined : ParserErrorCode.ESCAPE_UNRECOGNIZED,
  });
}

/** Reads a backslash and any character after it; comes after every escape with a meaning. */
export function escapedLiteralTokenizer({
  tokenFn = createEscapedLiteralToken,
}: {
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  return {
    syntax: [],
    firstCharacters: "\\",
    tokenizer(scanner) {
      if (scanner.eatChar("\\") === undefined || scanner.next() === undefined) return undefined;
      return { syntax: undefined, isComplete: true, createToken: tokenFn };
    },
  };
}

/**
 * Reads the two double quotes that stand for one in a pattern delimited by double quotes.
 *
 * A backslash before them escapes the one that the engine gets to see.
 */
export function doubledQuoteTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate = {
    type: "text",
    kind: "escaped-literal",
    template: [templateLiteral(doubledQuote)],
  };
  return {
    syntax: [syntax],
    firstCharacters: '"\\',
    preflight: (state) => state.env.delimiter === '"',
    tokenizer(scanner) {
      if (!scanner.matchOneOf([doubledQuote, `\\${doubledQuote}`])) return undefined;
      return { syntax, isComplete: true, createToken: createEscapedLiteralToken };
    },
  };
}
