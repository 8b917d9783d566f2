import {
  createCheckedEscapedLiteralToken,
  createEscapedLiteralToken,
} from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { TokenContext } from "../../frame/templates.ts";
import type { TextToken, TokenResult } from "../../frame/tokens.ts";

/** Builds the token of an escaped character; a verbatim string ends at a quote, whatever stands before it. */
export function createDotnetEscapedLiteralToken(context: TokenContext): TokenResult<TextToken> {
  if (context.string !== '\\"') return createCheckedEscapedLiteralToken(context);
  const endsString = context.state.env.delimiter === '"';
  return createEscapedLiteralToken(context, {
    error: endsString ? ParserErrorCode.TOKEN_DELIMITER_UNESCAPED : undefined,
  });
}
