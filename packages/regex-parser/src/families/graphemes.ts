/*
 * Recognises the text "\X" and turns it into a grapheme token. The preflight settles, from the
 * flavour and the place in the pattern, whether the form is accepted, skipped or an error; the
 * token builder later finds that verdict in `syntaxResult` and attaches the error code.
 */
import { ParserErrorCode } from "../frame/error-codes.ts";
import { setMatchLength } from "../frame/match-length.ts";
import type { StateView } from "../frame/state.ts";
import { addTaint } from "../frame/taints.ts";
import {
  insideCharClass,
  type SyntaxResult,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
} from "../frame/templates.ts";
import type { MetaToken, TokenResult } from "../frame/tokens.ts";
import { fixedFormsTokenizer } from "./fixed-texts.ts";
import { createMetaToken } from "./meta-tokens.ts";

/** Reads "\X", which matches what a reader takes for one character. */
export function graphemeClusterTokenizer(): TokenizerDefinition {
  const preflight = (state: StateView): SyntaxResult => {
    const { flavor } = state.env;
    // Just the two PCRE flavours are restricted by position; the others accept the form wherever
    // it is tried.
    if (flavor !== "pcre" && flavor !== "pcre2") return "accept";
    if (insideCharClass(state)) return flavor === "pcre" ? "skip" : "error";
    return state.context.hasActiveLookbehind ? "error" : "accept";
  };
  const template = [templateLiteral("\\X")];
  return fixedFormsTokenizer([
    {
      syntax: { type: "meta", kind: "grapheme", template, preflight },
      createToken: createGraphemeToken,
    },
  ]);
}

/** Builds the token of "\X", over which no lookbehind can step back. */
function createGraphemeToken(context: TokenContext): TokenResult<MetaToken> {
  const { flavor } = context.state.env;
  const result = createMetaToken("grapheme", context, {
    graphemeMode: flavor === "posix_ere" ? "base-with-combining-marks" : "extended",
    matchLength: 1,
    error:
      context.syntaxResult === "error"
        ? ParserErrorCode.PCRE_META_GRAPHEME_LOOKBEHIND_NOT_ALLOWED
        : undefined,
  });
  // A cluster holds at least one character, but combining marks can extend it without limit, so
  // its width has no upper bound.
  setMatchLength(result.token, {
    min: 1,
    max: Number.POSITIVE_INFINITY,
    isStructurallyLimited: false,
  });
  if (flavor === "pcre" || flavor === "pcre2") addTaint(result.token, "grapheme");
  return result;
}
