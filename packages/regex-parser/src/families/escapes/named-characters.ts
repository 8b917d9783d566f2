/*
 * Turns a "\N" escape into a text-escape token. The tokenizer tries the full braced form first and
 * falls back to a bare "\N", and both paths end in the same token builder. The builder picks the
 * error from the matched text, the name slot and the completeness flag, so a malformed escape
 * still yields a token.
 */
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  formReader,
  getSlot,
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
  textInBraces,
} from "../../frame/templates.ts";
import type { TextEscapeToken, TokenResult } from "../../frame/tokens.ts";
import { createTextEscapeToken } from "./text-escapes.ts";

/** Reads a character by its name, as in `\N{LATIN SMALL LETTER A}`; which names there are only the engine knows. */
export function namedCharacterEscapeTokenizer({
  allowInCharClass = false,
}: {
  allowInCharClass?: boolean;
} = {}): TokenizerDefinition {
  const syntax: SyntaxTemplate[] = [
    {
      type: "text-escape",
      kind: "named-character",
      template: [
        templateLiteral("\\N"),
        templateLiteral("{"),
        templateSlot("name", textInBraces),
        templateLiteral("}"),
      ],
    },
  ];
  const createToken = createNamedCharacterEscapeToken;
  const readForm = formReader(syntax, createToken);
  return {
    syntax,
    ...(!allowInCharClass && { preflight: outsideCharClass }),
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (form) return form;
      if (!scanner.matchString("\\N")) return undefined;
      // A bare "\N" still becomes a token, marked incomplete, so that the builder can report the
      // missing name.
      return { syntax: syntax[0], isComplete: false, createToken };
    },
  };
}

function createNamedCharacterEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  const name = getSlot(context, "name") ?? "";
  // Needed apart from the completeness test: a bare "\N" is incomplete too and would otherwise be
  // reported as lacking its brace.
  const isBare = context.string === "\\N";
  let error: ParserErrorCode | undefined;
  if (isBare || (context.isComplete && name === "")) {
    error = ParserErrorCode.ESCAPE_CODE_POINT_MISSING;
  } else if (!context.isComplete) {
    error = ParserErrorCode.ESCAPE_CLOSING_BRACE_MISSING;
  }
  // Letters are their own names in POSIX.
  const isOwnName = context.state.env.flavor.startsWith("posix") && name.length === 1;
  // "\N{A}" gives 65 in a POSIX flavour; a longer name leaves the value undefined without raising
  // an error.
  const charCode = isOwnName ? name.charCodeAt(0) : undefined;
  return createTextEscapeToken("named-character", context, { name, charCode, error });
}
