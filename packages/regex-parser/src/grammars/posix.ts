/*
 * Builds the ordered tokenizer lists for extended and basic POSIX patterns. Nothing is read here:
 * the work lies in the choice of shared families, their options and their order, while token
 * builders from the posix folder add the POSIX checks. Both lists put the backslash rule for
 * brackets ahead of the common bracket entries, and both end with escaped literals, a trailing
 * backslash, bare delimiters and plain text. Those broad entries have to stay last, as they pick
 * up what the more specific ones above have left.
 */
import { numericBackreferenceTokenizer } from "../families/backreferences/index.ts";
import {
  characterRangeTokenizer,
  charClassCloseTokenizer,
  charClassOpenTokenizer,
  collatingElementTokenizer,
  posixClassTokenizer,
  posixWordBoundaryTokenizer,
} from "../families/character-classes/index.ts";
import {
  controlEscapeTokenizer,
  escapedLiteralTokenizer,
  hexEscapeTokenizer,
  namedCharacterEscapeTokenizer,
  octalEscapeTokenizer,
  plainTextTokenizer,
  quotedLiteralTokenizer,
  textEscapeTokenizer,
  trailingBackslashTokenizer,
  unescapedDelimiterTokenizer,
} from "../families/escapes/index.ts";
import { graphemeClusterTokenizer } from "../families/graphemes.ts";
import {
  alternatorTokenizer,
  capturingGroupTokenizer,
  groupCloseTokenizer,
} from "../families/groups/index.ts";
import {
  anchorTokenizer,
  dotTokenizer,
  escapeAnchorTokenizer,
  shorthandClassTokenizer,
  wordBoundaryTokenizer,
} from "../families/meta-tokens.ts";
import { quantifierTokenizer } from "../families/quantifiers.ts";
import { unicodePropertyTokenizer } from "../families/unicode-properties/index.ts";
import { anchors, shorthands, textEscapes, wordBoundaries } from "../frame/character-tables.ts";
import type { TokenizerDefinition } from "../frame/templates.ts";
import {
  createPosixCollatingToken,
  createPosixNamedClassToken,
  createPosixRangeToken,
  posixBracketElementTokenizer,
  posixShorthandTokenizer,
} from "./posix/brackets.ts";
import { createPosixControlEscapeToken, ereBackreferenceTokenizer } from "./posix/escapes.ts";
import { breGroupTokenizer } from "./posix/groups.ts";
import {
  breEscapedBraceTokenizer,
  breLeadingStarTokenizer,
  breQuantifierTokenizer,
  createPosixQuantifierToken,
  ereBraceTokenizer,
  posixBraceOptions,
} from "./posix/quantifiers.ts";

/** Bracket expressions, which both flavours read alike. */
function bracketTokenizers(): readonly TokenizerDefinition[] {
  // Order matters here: the entry for unfinished elements takes "[:", "[." and "[=" inside a class
  // without looking for the full closing text, so the named class and collating entries must come
  // first. Ranges with impossible ends are still parsed, because createPosixRangeToken reports
  // them on the token itself.
  return [
    posixWordBoundaryTokenizer({ supportsBareSyntax: false }),
    posixClassTokenizer({
      outsideCharClassBehavior: "ignore",
      newlineScanBehavior: "continue",
      tokenFn: createPosixNamedClassToken,
    }),
    collatingElementTokenizer({
      closingDelimiterScanBehavior: "exact",
      outsideCharClassBehavior: "ignore",
      tokenFn: createPosixCollatingToken,
    }),
    posixBracketElementTokenizer(),
    charClassOpenTokenizer(),
    charClassCloseTokenizer(),
    characterRangeTokenizer({
      rangeMatchingBehavior: "any",
      tokenFn: createPosixRangeToken,
      impossibleRangeBehavior: "parse",
    }),
  ];
}

/** How extended POSIX patterns are read; the first entry that takes a text wins. */
export function posixEreRegexTokenizers(): readonly TokenizerDefinition[] {
  // The quantifier entry must precede ereBraceTokenizer, which takes a single "{" or "}" and would
  // otherwise report the braces of "a{2}". Octal escapes need a leading zero, so "\1" passes them
  // by and reaches ereBackreferenceTokenizer, which in turn must come before the general escaped
  // literal. The bracket shorthand entry stands above the hex, control and octal entries, since a
  // backslash inside brackets starts none of these.
  return [
    dotTokenizer(),
    anchorTokenizer(),
    escapeAnchorTokenizer(anchors.posixEre),
    wordBoundaryTokenizer({ letters: wordBoundaries.posixEre }),
    posixShorthandTokenizer(),
    graphemeClusterTokenizer(),
    shorthandClassTokenizer({ letters: shorthands.posixEre }),
    textEscapeTokenizer(textEscapes.posix),

    ...bracketTokenizers(),

    quantifierTokenizer({ tokenFn: createPosixQuantifierToken, ...posixBraceOptions }),
    ereBraceTokenizer(),

    hexEscapeTokenizer({ minLength: 0, supportsBraceSyntax: true }),
    controlEscapeTokenizer({ newlineBehavior: "consume", tokenFn: createPosixControlEscapeToken }),
    octalEscapeTokenizer({ requireLeadingZero: true, maxLength: 3, supportsBinaryZero: true }),
    unicodePropertyTokenizer({
      supportsAsterisk: true,
      supportsShortSyntax: true,
      supportsUnicodeWhitespace: true,
    }),
    namedCharacterEscapeTokenizer(),
    ereBackreferenceTokenizer(),

    capturingGroupTokenizer(),
    alternatorTokenizer(),
    groupCloseTokenizer(),

    quotedLiteralTokenizer(),
    escapedLiteralTokenizer(),
    trailingBackslashTokenizer(),
    unescapedDelimiterTokenizer({ allowInCharClass: true }),
    plainTextTokenizer(),
  ];
}

/** How basic POSIX patterns are read, in which most operators stand for themselves. */
export function posixBreRegexTokenizers(): readonly TokenizerDefinition[] {
  // The leading star goes before the quantifiers, or the "*" of "*a" would be read as a
  // repetition. Stray "\{" and "\}" come after them, so that "a\{2\}" is tried as a whole first.
  // References take one digit, which splits "\12" into "\1" and a plain "2". With no entry for
  // alternation or for bare "+", "?" and braces, those characters fall through to plain text.
  return [
    dotTokenizer(),
    anchorTokenizer(),
    posixShorthandTokenizer(),

    ...bracketTokenizers(),

    breLeadingStarTokenizer(),
    breQuantifierTokenizer(),
    breEscapedBraceTokenizer(),
    breGroupTokenizer(),

    octalEscapeTokenizer({ requireLeadingZero: true, maxLength: 3, supportsBinaryZero: true }),
    numericBackreferenceTokenizer({ maxLength: 1, supportsFutureReferences: true }),
    escapedLiteralTokenizer(),
    trailingBackslashTokenizer(),
    unescapedDelimiterTokenizer({ allowInCharClass: true }),
    plainTextTokenizer(),
  ];
}
