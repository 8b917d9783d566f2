import {
  createEscapedLiteralToken,
  createHexEscapeToken,
  createUnicodeEscapeToken,
} from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isSurrogate } from "../../frame/scanner.ts";
import { insideCharClass, type TokenContext } from "../../frame/templates.ts";
import {
  setTokenError,
  type TextEscapeToken,
  type TextToken,
  type TokenResult,
} from "../../frame/tokens.ts";
import { unicodeModeError } from "./unicode-mode.ts";

/** Builds the token of a hex escape, in patterns and replacement strings. */
export function createRustHexEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  const result = createHexEscapeToken(context);
  setTokenError(result.token, findHexError(context, result.token.charCode ?? 0));
  return result;
}

function findHexError({ state }: TokenContext, value: number): ParserErrorCode | undefined {
  if (isSurrogate(value)) return ParserErrorCode.ESCAPE_HEX_SURROGATE_NOT_ALLOWED;
  if (state.env.mode === "substitution") {
    return value > 127 ? ParserErrorCode.ESCAPE_HEX_VALUE_TOO_LARGE : undefined;
  }
  // Greater values stand for a character in any mode, not for a byte; but a class of bytes holds no such character.
  return unicodeModeError(state, value > 127 && (value < 256 || insideCharClass(state)));
}

export function createRustUnicodeEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  const result = createUnicodeEscapeToken(context, { allowSurrogateValues: false });
  setTokenError(result.token, unicodeModeError(context.state, (result.token.charCode ?? 0) > 127));
  return result;
}

/** Whether Rust takes a backslash before a character as that character; "\<" and "\>" are word boundaries. */
export function isRustEscapedLiteralValid(text: string): boolean {
  return /^\\[\t\n\f\r -/:;=?@[-`{-~]$/.test(text);
}

/** Builds the token of an escaped character, in patterns and replacement strings. */
export function createRustEscapedLiteralToken(context: TokenContext): TokenResult<TextToken> {
  const { string, state } = context;
  let error: ParserErrorCode | undefined;
  if (state.env.mode === "substitution") {
    const isAllowed = string === "\\\\" || string === '\\"';
    error = isAllowed ? undefined : ParserErrorCode.ESCAPE_SUBSTITUTION_NOT_ALLOWED;
  } else if (!isRustEscapedLiteralValid(string)) {
    error = ParserErrorCode.ESCAPE_UNRECOGNIZED;
  }
  return createEscapedLiteralToken(context, { error });
}
