import { createEscapedLiteralToken, createOctalEscapeToken } from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { insideCharClass, type TokenContext } from "../../frame/templates.ts";
import {
  setTokenError,
  type TextEscapeToken,
  type TextToken,
  type TokenResult,
} from "../../frame/tokens.ts";

const MAX_OCTAL_VALUE = 0xff;

/** Builds the token of a backslash and three octal digits. */
export function createPythonOctalEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  const result = createOctalEscapeToken(context);
  if ((result.token.charCode ?? 0) > MAX_OCTAL_VALUE) {
    setTokenError(result.token, ParserErrorCode.ESCAPE_OCTAL_VALUE_TOO_LARGE);
  }
  return result;
}

/** Builds the token of an escape that nothing else has read; letters and digits have none left. */
export function createPythonEscapedLiteralToken(
  context: TokenContext,
): TokenResult<TextEscapeToken | TextToken> {
  // A class holds no references, so that a single octal digit is an escape there.
  return insideCharClass(context.state) && /^\\[1-7]$/.test(context.string)
    ? createPythonOctalEscapeToken(context)
    : createEscapedLiteralToken(context, { error: findEscapeError(context) });
}

function findEscapeError({ string, state }: TokenContext): ParserErrorCode | undefined {
  if (state.env.mode === "substitution" && string === "\\g") {
    return ParserErrorCode.PYTHON_SUBSTITUTION_REFERENCE_INCOMPLETE;
  }
  return /^\\[A-Za-z0-9]$/.test(string) ? ParserErrorCode.ESCAPE_UNRECOGNIZED : undefined;
}
