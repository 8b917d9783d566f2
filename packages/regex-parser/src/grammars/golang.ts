/*
 * Lists the tokenizers that together read a Go pattern, with the options and token builders in
 * which Go differs. The escape builders decide by the text, and partly by whether a pattern or a
 * replacement is read, which error a token gets. Quantifiers need two stages: each is built under
 * the flags in force at that point, and its repetitions are multiplied with those of the groups
 * around it only after the pass, when the outer quantifiers are known.
 */
import {
  characterRangeTokenizer,
  charClassCloseTokenizer,
  charClassOpenTokenizer,
  posixClassTokenizer,
} from "../families/character-classes/index.ts";
import {
  escapedLiteralTokenizer,
  hexEscapeTokenizer,
  octalEscapeTokenizer,
  plainTextTokenizer,
  quotedLiteralTokenizer,
  textEscapeTokenizer,
  trailingBackslashTokenizer,
  unescapedDelimiterTokenizer,
} from "../families/escapes/index.ts";
import {
  alternatorTokenizer,
  capturingGroupTokenizer,
  createNamedCapturingGroupToken,
  groupCloseTokenizer,
  namedGroupTokenizer,
  nonCapturingGroupTokenizer,
} from "../families/groups/index.ts";
import {
  anchorTokenizer,
  dotTokenizer,
  escapeAnchorTokenizer,
  shorthandClassTokenizer,
  wordBoundaryTokenizer,
} from "../families/meta-tokens.ts";
import { inlineModifierTokenizer, modifierGroupTokenizer } from "../families/modifiers/index.ts";
import { unicodePropertyTokenizer } from "../families/unicode-properties/index.ts";
import { anchors, inlineModifiers, shorthands, textEscapes } from "../frame/character-tables.ts";
import type { TokenizerDefinition } from "../frame/templates.ts";
import { createGolangEscapeToken, createGolangHexEscapeToken } from "./golang/escapes.ts";
import { golangQuantifierTokenizer } from "./golang/quantifiers.ts";

/** Reads Go's patterns, which stand in raw strings between backticks. */
export function golangRegexTokenizers(): TokenizerDefinition[] {
  // The list has no backreferences, lookarounds or atomic groups, because Go's engine has none.
  // The quantifier tokenizer declines bounds with a leading zero, as in `a{01}`, which leaves the
  // brace to the entries for text; `a{0}` is still a quantifier. Empty flags are allowed for the
  // inline modifier but not set for the modifier group. The special "(?" forms stand before the
  // capturing group, and plain text comes last.
  return [
    dotTokenizer(),
    anchorTokenizer(),
    shorthandClassTokenizer({ letters: shorthands.generic }),
    wordBoundaryTokenizer(),
    escapeAnchorTokenizer(anchors.golang),
    textEscapeTokenizer(textEscapes.golang),
    charClassOpenTokenizer(),
    charClassCloseTokenizer(),
    characterRangeTokenizer({ rangeMatchingBehavior: "only-text" }),
    posixClassTokenizer({
      outsideCharClassBehavior: "ignore",
      rawCloseBracketScanBehavior: "continue",
    }),
    golangQuantifierTokenizer(),
    hexEscapeTokenizer({ supportsBraceSyntax: true, tokenFn: createGolangHexEscapeToken }),
    unicodePropertyTokenizer({ supportsBodyNegation: true, supportsShortSyntax: true }),
    inlineModifierTokenizer({
      flags: inlineModifiers.golang,
      allowFlagRemoval: true,
      allowEmptyFlags: true,
    }),
    octalEscapeTokenizer({ minLength: 2, maxLength: 3, supportsBinaryZero: true }),
    nonCapturingGroupTokenizer(),
    modifierGroupTokenizer({ flags: inlineModifiers.golang, allowFlagRemoval: true }),
    namedGroupTokenizer({
      syntax: [
        { open: "(?P<", close: ">" },
        { open: "(?<", close: ">" },
      ],
      // A program then finds the first group of a name.
      tokenFn: (context) => createNamedCapturingGroupToken(context, { allowDuplicates: true }),
    }),
    capturingGroupTokenizer(),
    alternatorTokenizer(),
    groupCloseTokenizer(),
    quotedLiteralTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createGolangEscapeToken }),
    trailingBackslashTokenizer(),
    unescapedDelimiterTokenizer(),
    plainTextTokenizer(),
  ];
}
