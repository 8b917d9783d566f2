import { createShorthandToken } from "../../families/meta-tokens.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { StateView } from "../../frame/state.ts";
import type { TokenContext } from "../../frame/templates.ts";
import type { MetaToken, TokenResult } from "../../frame/tokens.ts";

/**
 * The error of a token that can match a character above U+007F outside Unicode mode.
 *
 * There it would match single bytes of the text, which need not be characters.
 */
export function unicodeModeError(
  state: StateView,
  matchesBeyondAscii: boolean,
): ParserErrorCode | undefined {
  return matchesBeyondAscii && !state.flags.current.includes("u")
    ? ParserErrorCode.RUST_TOKEN_UNICODE_MODE_REQUIRED
    : undefined;
}

/** Whether "." or a shorthand's letter may stand where the state is: outside Unicode mode, no negated class may. */
export function rustUnicodeModePreflight(text: string, state: StateView): boolean {
  const isPositiveShorthand = text !== "." && text.slice(-1) !== text.slice(-1).toUpperCase();
  return unicodeModeError(state, !isPositiveShorthand) === undefined;
}

export function createRustShorthandToken(context: TokenContext): TokenResult<MetaToken> {
  return createShorthandToken(context, {
    error: unicodeModeError(context.stateData, context.syntaxResult === "error"),
  });
}
