import { createControlEscapeToken, createErrorToken } from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  outsideCharClass,
  type TokenContext,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import type { TextEscapeToken, TokenResult } from "../../frame/tokens.ts";

/** Builds the token of "\c" and any character. */
export function createPosixControlEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  return createControlEscapeToken(context, { calculation: "code-point-modulo-32" });
}

/** Reports a backslash and a group's number: extended patterns have no references. */
export function ereBackreferenceTokenizer(): TokenizerDefinition {
  return {
    syntax: [],
    firstCharacters: "\\",
    preflight: outsideCharClass,
    tokenizer(scanner) {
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
