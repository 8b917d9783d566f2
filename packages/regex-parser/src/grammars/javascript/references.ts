/*
 * Reads numeric backreferences and settles what a number without a matching group means. Under the
 * strict rules the token is a plain reference from the start. Under the lenient rules it is
 * provisional: a function that runs after the pass compares it with the final group count and may
 * replace it with octal tokens.
 */
import {
  convertBackreferenceToOctal,
  createNumericBackreferenceToken,
  numericBackreferenceTokenizer,
} from "../../families/backreferences/index.ts";
import { octalMaxLength } from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isOctalDigit } from "../../frame/scanner.ts";
import type { ParserState } from "../../frame/state.ts";
import type { TokenContext, TokenizerDefinition } from "../../frame/templates.ts";
import {
  type BackreferenceToken,
  setTokenError,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";
import { usesUnicodeSyntax } from "./modes.ts";

/** Reads a backslash and a group's number; the lenient rules may find later that it is an octal escape. */
export function javascriptNumericBackreferenceTokenizer(): TokenizerDefinition {
  const lenient = numericBackreferenceTokenizer({
    supportsFutureReferences: true,
    tokenFn: createJavaScriptBackreferenceToken,
  });
  // The strict branch reports the same syntax template as the lenient tokenizer.
  const [syntax] = lenient.syntax;
  return {
    ...lenient,
    tokenizer(scanner, state) {
      if (!usesUnicodeSyntax(state)) return lenient.tokenizer(scanner, state);
      if (!scanner.eatChar("\\")) return undefined;
      // Marked after the backslash, so the slot holds the digits alone.
      const start = scanner.mark();
      if (!scanner.eatNumbers(1)) return undefined;
      const slots = [{ name: "reference", start, end: scanner.mark() }];
      return { syntax, slots, isComplete: true, createToken: createNumericBackreferenceToken };
    },
  };
}

function createJavaScriptBackreferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  return {
    ...createNumericBackreferenceToken(context),
    revalidateFn: [resolveJavaScriptBackreference],
  };
}

/** After the pass: a number without a group is an octal escape if its first digit allows. */
function resolveJavaScriptBackreference(
  token: BackreferenceToken,
  state: ParserState,
): readonly Token[] | undefined {
  // The count is final by now, so in `\1(a)` the reference to a later group stands. In `(a)\2` the
  // number 2 exceeds the count of 1, and since "2" is an octal digit the token is converted.
  if (Number(token.reference) <= state.status.captureGroupCount) return undefined;
  const firstDigit = token.string.charAt(1);
  if (isOctalDigit(firstDigit)) {
    return convertBackreferenceToOctal(token, { maxLength: octalMaxLength(firstDigit) });
  }
  // Reached when the first digit is 8 or 9, as with `\8` in a pattern without groups.
  setTokenError(token, ParserErrorCode.BACKREFERENCE_NUMBER_OUT_OF_RANGE);
  return undefined;
}
