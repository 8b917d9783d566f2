/*
 * Puts together the list of tokenizers that reads JavaScript's patterns, with one list for
 * patterns without flags and for "u" and "v". The builder is given no flags, so the modes have to
 * be told apart while a pattern is parsed, by the tokenizers and their token functions. That is
 * why one text can end in different errors: the "-" in "[\d-z]" is a character that is not allowed
 * under "v", but a range with an invalid endpoint under "u". The list is cached for the flavour
 * and serves later parses too, so it must hold nothing that belongs to a single pattern.
 */
import { kBackreferenceTokenizer } from "../families/backreferences/index.ts";
import {
  characterRangeTokenizer,
  charClassCloseTokenizer,
} from "../families/character-classes/index.ts";
import {
  escapedLiteralTokenizer,
  hexEscapeTokenizer,
  plainTextTokenizer,
  surrogatePairTokenizer,
  textEscapeTokenizer,
  trailingBackslashTokenizer,
  unescapedDelimiterTokenizer,
  unicodeEscapeTokenizer,
} from "../families/escapes/index.ts";
import {
  alternatorTokenizer,
  capturingGroupTokenizer,
  groupCloseTokenizer,
  lookaheadTokenizer,
  lookbehindTokenizer,
  namedGroupTokenizer,
  nonCapturingGroupTokenizer,
} from "../families/groups/index.ts";
import {
  anchorTokenizer,
  dotTokenizer,
  shorthandClassTokenizer,
  wordBoundaryTokenizer,
} from "../families/meta-tokens.ts";
import { quantifierTokenizer } from "../families/quantifiers.ts";
import { unicodePropertyTokenizer } from "../families/unicode-properties/index.ts";
import { shorthands, textEscapes } from "../frame/character-tables.ts";
import type { TokenizerDefinition } from "../frame/templates.ts";
import {
  javascriptClassIntersectionTokenizer,
  javascriptClassSubtractionTokenizer,
} from "./javascript/class-operators.ts";
import {
  createJavaScriptCharClassCloseToken,
  createJavaScriptRangeToken,
  javascriptCharClassOpenTokenizer,
} from "./javascript/classes.ts";
import {
  javascriptClassSetReservedTokenizer,
  javascriptLoneBracketTokenizer,
} from "./javascript/disallowed-characters.ts";
import {
  bracedUnicodeEscapeTokenizer,
  createJavaScriptEscapeToken,
  javascriptControlEscapeTokenizer,
  javascriptLegacyOctalTokenizer,
  javascriptNullEscapeTokenizer,
} from "./javascript/escapes.ts";
import { javascriptModifierGroupTokenizer } from "./javascript/modifier-groups.ts";
import { createJavaScriptNamedGroupToken } from "./javascript/named-groups.ts";
import { javascriptNumericBackreferenceTokenizer } from "./javascript/references.ts";
import {
  classStringAlternatorTokenizer,
  classStringDisjunctionCloseTokenizer,
  classStringDisjunctionTokenizer,
} from "./javascript/string-disjunctions.ts";

/** Reads JavaScript's patterns, under the lenient rules as well as those of the flags "u" and "v". */
export function javascriptRegexTokenizers(): TokenizerDefinition[] {
  return [
    dotTokenizer(),
    anchorTokenizer(),
    shorthandClassTokenizer({ letters: shorthands.generic }),
    wordBoundaryTokenizer(),
    textEscapeTokenizer(textEscapes.javascript),
    javascriptCharClassOpenTokenizer(),
    charClassCloseTokenizer({ tokenFn: createJavaScriptCharClassCloseToken }),
    javascriptClassSubtractionTokenizer(),
    javascriptClassIntersectionTokenizer(),
    characterRangeTokenizer({
      rangeMatchingBehavior: "any",
      tokenFn: createJavaScriptRangeToken,
    }),
    classStringDisjunctionTokenizer(),
    classStringDisjunctionCloseTokenizer(),
    classStringAlternatorTokenizer(),
    quantifierTokenizer({ supportsLazy: true }),
    hexEscapeTokenizer({ minLength: 2, maxLength: 2 }),
    surrogatePairTokenizer(),
    unicodeEscapeTokenizer(),
    bracedUnicodeEscapeTokenizer(),
    javascriptControlEscapeTokenizer(),
    unicodePropertyTokenizer(),
    kBackreferenceTokenizer({ type: "named", syntax: [{ open: "<", close: ">" }] }),
    javascriptNullEscapeTokenizer(),
    javascriptNumericBackreferenceTokenizer(),
    javascriptLegacyOctalTokenizer(),
    nonCapturingGroupTokenizer(),
    javascriptModifierGroupTokenizer(),
    lookaheadTokenizer(),
    lookbehindTokenizer(),
    namedGroupTokenizer({
      syntax: [{ open: "(?<", close: ">" }],
      tokenFn: createJavaScriptNamedGroupToken,
    }),
    capturingGroupTokenizer(),
    alternatorTokenizer(),
    groupCloseTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createJavaScriptEscapeToken }),
    trailingBackslashTokenizer(),
    javascriptClassSetReservedTokenizer(),
    unescapedDelimiterTokenizer({ allowInCharClass: true }),
    javascriptLoneBracketTokenizer(),
    plainTextTokenizer(),
  ];
}
