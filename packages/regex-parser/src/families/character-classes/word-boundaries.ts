/*
 * Recognises the fixed texts `[[:<:]]` and `[[:>:]]` outside a character class and turns them into
 * zero-length boundary tokens. The bare spellings share the same token builder, which tells them
 * apart by their opening characters and attaches an error.
 */
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
} from "../../frame/templates.ts";
import {
  makeTokenResult,
  type PosixWordBoundaryToken,
  type TokenResult,
} from "../../frame/tokens.ts";
import { type FixedForm, fixedFormsTokenizer } from "../fixed-texts.ts";
import { getWordCharacterMode } from "../meta-tokens.ts";

/** Reads `[[:<:]]` and `[[:>:]]`, and reports them without the outer brackets where the flavour does. */
export function posixWordBoundaryTokenizer({
  supportsBareSyntax = false,
}: {
  supportsBareSyntax?: boolean;
} = {}): TokenizerDefinition {
  const form = (text: string, preflight?: SyntaxTemplate["preflight"]): FixedForm => ({
    syntax: {
      type: "posix-word-boundary",
      template: [templateLiteral(text)],
      ...(preflight && { preflight }),
    },
    createToken: createPosixWordBoundaryToken,
  });
  // The preflight result is "error" in every state, so a bare form is matched only to be reported.
  const bare = ["[:<:]", "[:>:]"].map((text) => form(text, () => "error"));
  return fixedFormsTokenizer(
    [form("[[:<:]]"), form("[[:>:]]"), ...(supportsBareSyntax ? bare : [])],
    outsideCharClass,
  );
}

/** Builds the token of a word boundary in brackets. */
function createPosixWordBoundaryToken(context: TokenContext): TokenResult<PosixWordBoundaryToken> {
  // `[:<:]` begins with "[:", not "[[", so it counts as bare; it still gets `matches: "start"`
  // beside its error.
  const isBare = !context.string.startsWith("[[");
  return makeTokenResult("posix-word-boundary", context, {
    matches: context.string.includes("<") ? "start" : "end",
    wordCharacterMode: getWordCharacterMode(context.stateData, "word"),
    matchLength: 0,
    error: isBare ? ParserErrorCode.POSIX_CLASS_OUTSIDE_CHAR_CLASS : undefined,
  });
}
