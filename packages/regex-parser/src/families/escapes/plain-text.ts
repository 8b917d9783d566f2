import { isExtendedWhitespace, isSurrogate } from "../../frame/scanner.ts";
import type { TokenContext, TokenFunction, TokenizerDefinition } from "../../frame/templates.ts";
import {
  type ExtraFields,
  makeKindedTokenResult,
  type TextToken,
  type TokenResult,
} from "../../frame/tokens.ts";

/** Builds a text token of any kind; an ignored one matches nothing. */
export function createTextToken(
  kind: TextToken["kind"],
  context: TokenContext,
  fields: ExtraFields<"text"> = {},
): TokenResult<TextToken> {
  return makeKindedTokenResult("text", kind, context, {
    charCode: 0,
    ignoreToken: false,
    matchLength: fields.ignoreToken ? 0 : 1,
    partOfRange: false,
    rangeToken: undefined,
    ...fields,
  });
}

/** Builds the token of one character that stands for itself. */
export function createPlainTextToken(
  context: TokenContext,
  fields: ExtraFields<"text"> = {},
): TokenResult<TextToken> {
  const codePoint = fields.codePoint ?? context.string.codePointAt(0);
  const result = createTextToken("plain", context, {
    isSplitSurrogate: isSurrogate(codePoint),
    isPoorlyPlaced: false,
    ...fields,
    charCode: fields.charCode ?? context.string.charCodeAt(0),
    codePoint,
  });
  if (result.token.ignoreToken) {
    // Ignored text is never what a quantifier or a range refers to.
    context.state.context.prevLogical = result.token.previousToken.logical;
  }
  return result;
}

/** Builds a plain character of a pattern, ignored when it is whitespace that extended mode passes over. */
export function createPatternTextToken(context: TokenContext): TokenResult<TextToken> {
  const { state } = context;
  return createPlainTextToken(context, {
    ignoreToken:
      state.flags.current.includes("x") &&
      state.context.charClassDepth === 0 &&
      isExtendedWhitespace(context.string),
  });
}

/** Reads any one character; the last entry of every grammar. */
export function plainTextTokenizer({
  tokenFn = createPatternTextToken,
}: {
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  return {
    syntax: [],
    tokenizer(scanner) {
      scanner.next();
      return { syntax: undefined, isComplete: true, createToken: tokenFn };
    },
  };
}
