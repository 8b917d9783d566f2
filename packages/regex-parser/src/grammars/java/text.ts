import { createCharacterRangeToken } from "../../families/character-classes/index.ts";
import { checkWithNext } from "../../families/checks.ts";
import {
  createControlEscapeToken,
  createEscapedLiteralToken,
  createPlainTextToken,
} from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isExtendedWhitespace } from "../../frame/scanner.ts";
import type { ParserState } from "../../frame/state.ts";
import type { TokenContext } from "../../frame/templates.ts";
import {
  type CharacterRangeToken,
  setTokenError,
  type TextEscapeToken,
  type TextToken,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";

/** Builds a plain character, ignored when it is whitespace in extended mode, inside classes too. */
export function createJavaPlainTextToken(context: TokenContext): TokenResult<TextToken> {
  return createPlainTextToken(context, {
    ignoreToken:
      context.state.flags.current.includes("x") &&
      isExtendedWhitespace(context.string, context.state.env.flavor),
  });
}

/** Builds the token of "\c" and a character, whose case counts. */
export function createJavaControlEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  return createControlEscapeToken(context, { calculation: "exact-xor" });
}

/** Builds an escaped character; letters and digits without a meaning are reserved. */
export function createJavaEscapeToken(context: TokenContext): TokenResult<TextToken> {
  return createEscapedLiteralToken(context, {
    error: /^\\[0-9A-Za-z]$/.test(context.string) ? ParserErrorCode.ESCAPE_UNRECOGNIZED : undefined,
  });
}

export function createJavaRangeToken(context: TokenContext): TokenResult<CharacterRangeToken> {
  const result = createCharacterRangeToken(context);
  return checkWithNext(result, checkJavaRangeEnd);
}

/** A "-" stands for itself before a "]", but not with ignored text between them. */
function checkJavaRangeEnd(range: Token, _state: ParserState, tokens: readonly Token[]): void {
  const next = tokens.at(-1);
  const endsClass = next?.type === "char-class" && next.kind === "right-bracket";
  if (endsClass && next.previousToken.physical !== range) {
    setTokenError(range, ParserErrorCode.JAVA_CHAR_CLASS_RANGE_CLOSING_TOKEN_NOT_ALLOWED);
  }
}
