/*
 * Supplies the control escapes and the group references of extended patterns. The reference
 * tokenizer wraps the shared numeric one and asks the backreferences feature flag, on each read,
 * whether to delegate to it or to produce an error token.
 */
import { numericBackreferenceTokenizer } from "../../families/backreferences/index.ts";
import { createControlEscapeToken, createErrorToken } from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { StateView } from "../../frame/state.ts";
import {
  outsideCharClass,
  type TokenContext,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import type { TextEscapeToken, TokenResult } from "../../frame/tokens.ts";

/** Builds the token of "\c" and any character. */
export function createPosixControlEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  // Modulo 32 makes letter case irrelevant: "a" is 97 and "A" is 65, and both leave 1.
  return createControlEscapeToken(context, { calculation: "code-point-modulo-32" });
}

/** Reports a backslash and a group's number: extended patterns have no references, but for the tools that know them. */
export function ereBackreferenceTokenizer(): TokenizerDefinition {
  const reference = numericBackreferenceTokenizer({ maxLength: 1, supportsFutureReferences: true });
  const isKnown = ({ env }: StateView) => env.featureFlags.backreferences === true;
  return {
    syntax: reference.syntax.map((form) => ({
      ...form,
      // The flag is tested here as well as in the tokenizer, so that the listed forms and the
      // actual reading agree.
      preflight: (state) => (isKnown(state) ? "accept" : "skip"),
    })),
    preflight: outsideCharClass,
    tokenizer(scanner, state) {
      if (isKnown(state)) return reference.tokenizer(scanner, state);
      // At the end of the text next() gives no character, and the empty string then fails the
      // test. "\0" is declined too, and "\12" is reported as "\1" alone.
      if (!scanner.eatChar("\\") || !/^[1-9]$/.test(scanner.next() ?? "")) return undefined;
      return {
        syntax: undefined,
        isComplete: true,
        createToken: (context) =>
          createErrorToken("disallowed-sequence", context, {
            error: ParserErrorCode.POSIX_ERE_BACKREFERENCE_NOT_ALLOWED,
          }),
      };
    },
  };
}
