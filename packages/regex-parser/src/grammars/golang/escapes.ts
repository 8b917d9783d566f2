import { createEscapedLiteralToken, createHexEscapeToken } from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { TokenContext } from "../../frame/templates.ts";
import type { TextEscapeToken, TextToken, TokenResult } from "../../frame/tokens.ts";

/** Builds the token of a hex escape; a replacement string is a Go string, which takes just two digits. */
export function createGolangHexEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  const isInvalid = context.state.env.mode === "substitution" && !/^\\x..$/su.test(context.string);
  return createHexEscapeToken(context, {
    error: isInvalid ? ParserErrorCode.GOLANG_ESCAPE_HEX_DIGIT_COUNT_INVALID : undefined,
  });
}

/** Whether Go takes a backslash before a character as that character. */
export function isGolangEscapedLiteralValid(text: string): boolean {
  return /^\\[\t-\r !-/:-@[-_{-~]$/.test(text);
}

/** Builds the token of an escaped character, in patterns and replacement strings. */
export function createGolangEscapeToken(context: TokenContext): TokenResult<TextToken> {
  return createEscapedLiteralToken(context, { error: findEscapeError(context) });
}

function findEscapeError({ string, state }: TokenContext): ParserErrorCode | undefined {
  // The backtick ends the raw string, whatever stands before it.
  if (string === "\\`") return ParserErrorCode.GOLANG_ESCAPE_BACKTICK_NOT_ALLOWED;
  if (!isGolangEscapedLiteralValid(string)) return ParserErrorCode.ESCAPE_UNRECOGNIZED;
  // A Go string has escapes only for what it could not hold otherwise.
  const isAllowed = state.env.mode !== "substitution" || string === '\\"' || string === "\\\\";
  return isAllowed ? undefined : ParserErrorCode.ESCAPE_SUBSTITUTION_NOT_ALLOWED;
}
