import {
  createNamedBackreferenceToken,
  createNumericBackreferenceToken,
} from "../../families/backreferences/index.ts";
import { withLookbehindError } from "../../families/checks.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { SlotReader, TokenContext } from "../../frame/templates.ts";
import { type BackreferenceToken, setTokenError, type TokenResult } from "../../frame/tokens.ts";

/** Reads as many digits as there are groups for; those behind them are text. */
export const readJavaGroupNumber: SlotReader = (scanner, { status }) => {
  const start = scanner.mark();
  let number = scanner.eatNumbers(1, 3) ?? "";
  while (number.length > 1 && Number(number) > status.captureGroupCount) {
    number = number.slice(0, -1);
  }
  scanner.reset(start + number.length);
};

/** Builds a reference by number, which classes and lookbehinds can't hold. */
export function createJavaBackreferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  const isInClass = context.state.context.charClassDepth > 0;
  return withLookbehindError(
    createNumericBackreferenceToken(context, {
      error: isInClass ? ParserErrorCode.JAVA_BACKREFERENCE_CHAR_CLASS_NOT_ALLOWED : undefined,
    }),
    context,
    ParserErrorCode.JAVA_REFERENCE_LOOKBEHIND_NOT_ALLOWED,
  );
}

/** Builds a reference by name, which must come after its group's opener. */
export function createJavaNamedBackreferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  const result = createNamedBackreferenceToken(context);
  const { reference } = result.token;
  const { subpatternNames } = context.state.tables;
  if (reference !== undefined && !subpatternNames.includes(String(reference))) {
    setTokenError(result.token, ParserErrorCode.JAVA_BACKREFERENCE_TARGET_NOT_DEFINED);
  }
  return withLookbehindError(
    result,
    context,
    ParserErrorCode.JAVA_REFERENCE_LOOKBEHIND_NOT_ALLOWED,
  );
}
