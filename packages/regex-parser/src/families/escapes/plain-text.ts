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
  {
    ignoreToken = false,
    matchLength = 1,
    error,
  }: Pick<ExtraFields<"text">, "ignoreToken" | "matchLength" | "error"> = {},
): TokenResult<TextToken> {
  const { state, string } = context;
  const { prevLogical } = state.context;
  const codePoint = string.codePointAt(0);
  const result = makeKindedTokenResult("text", "plain", context, {
    charCode: string.charCodeAt(0),
    codePoint,
    isSplitSurrogate: isSurrogate(codePoint),
    isPoorlyPlaced: false,
    partOfRange: false,
    rangeToken: undefined,
    ignoreToken,
    matchLength: ignoreToken ? 0 : matchLength,
    error,
  });
  // Ignored text is never what a quantifier or a range refers to.
  if (ignoreToken) state.context.prevLogical = prevLogical;
  return result;
}

/** Builds a plain character of a pattern, ignored when it is whitespace that extended mode passes over. */
export function createPatternTextToken(context: TokenContext): TokenResult<TextToken> {
  const { state } = context;
  return createPlainTextToken(context, {
    ignoreToken:
      state.flags.current.includes("x") &&
      state.context.charClassDepth === 0 &&
      isExtendedWhitespace(context.string, state.env.flavor),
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
