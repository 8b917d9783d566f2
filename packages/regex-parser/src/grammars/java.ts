/*
 * Puts together the list of tokenizers that reads Java's patterns. The shared families supply the
 * forms, while options and token functions bring in what is particular to Java. Some rules are
 * judged as soon as a token is built, such as an underscore in a group name or a named reference
 * whose group has not been opened yet. Others have to wait: a range needs the token after it, and
 * the width of a lookbehind is known after the pass. In these cases an error is set on a token, so
 * a broken pattern still gives tokens.
 */
import {
  kBackreferenceTokenizer,
  numericBackreferenceTokenizer,
} from "../families/backreferences/index.ts";
import {
  characterRangeTokenizer,
  charClassCloseTokenizer,
  charClassDisallowedEscapeTokenizer,
  charClassOpenTokenizer,
  classOperatorTokenizer,
} from "../families/character-classes/index.ts";
import {
  controlEscapeTokenizer,
  escapedLiteralTokenizer,
  hexEscapeTokenizer,
  loneBraceTokenizer,
  namedCharacterEscapeTokenizer,
  octalEscapeTokenizer,
  plainTextTokenizer,
  quotedLiteralTokenizer,
  surrogatePairTokenizer,
  textEscapeTokenizer,
  trailingBackslashTokenizer,
  unescapedDelimiterTokenizer,
  unicodeEscapeTokenizer,
} from "../families/escapes/index.ts";
import { graphemeClusterTokenizer } from "../families/graphemes.ts";
import {
  alternatorTokenizer,
  atomicGroupTokenizer,
  capturingGroupTokenizer,
  createNamedCapturingGroupToken,
  getGroupName,
  groupCloseTokenizer,
  lookaheadTokenizer,
  lookbehindTokenizer,
  namedGroupTokenizer,
  nonCapturingGroupTokenizer,
} from "../families/groups/index.ts";
import {
  anchorTokenizer,
  createWordBoundaryToken,
  dotTokenizer,
  escapeAnchorTokenizer,
  shorthandClassTokenizer,
  wordBoundaryTokenizer,
} from "../families/meta-tokens.ts";
import {
  inlineModifierTokenizer,
  lineCommentTokenizer,
  modifierGroupTokenizer,
} from "../families/modifiers/index.ts";
import { quantifierModifierTokenizer, quantifierTokenizer } from "../families/quantifiers.ts";
import { unicodePropertyTokenizer } from "../families/unicode-properties/index.ts";
import {
  anchors,
  classDisallowedEscapes,
  inlineModifiers,
  shorthands,
  textEscapes,
} from "../frame/character-tables.ts";
import { ParserErrorCode } from "../frame/error-codes.ts";
import type { TokenContext, TokenizerDefinition } from "../frame/templates.ts";
import type { GroupToken, MetaToken, TokenResult } from "../frame/tokens.ts";
import { createJavaLookbehindToken, createJavaQuantifierToken } from "./java/lookbehinds.ts";
import {
  createJavaBackreferenceToken,
  createJavaNamedBackreferenceToken,
  readJavaGroupNumber,
} from "./java/references.ts";
import {
  createJavaControlEscapeToken,
  createJavaEscapeToken,
  createJavaPlainTextToken,
  createJavaRangeToken,
} from "./java/text.ts";

/** Builds a word boundary, which knows the letters of all scripts whatever the flags say. */
function createJavaWordBoundaryToken(context: TokenContext): TokenResult<MetaToken> {
  // The mode is fixed here and not taken from the flags, unlike that of "\w": in
  // "\w(?U)\w(?-U)\w\b" the last "\w" is back to matchesUnicode false, while the "\b" behind it
  // has true.
  return createWordBoundaryToken(context, { wordCharacterMode: "unicode", matchesUnicode: true });
}

/**
 * Adds the rule that a name may not hold an underscore: "(?<a_b>x)" gets JAVA_GROUP_NAME_INVALID.
 * Without an underscore the error stays undefined, which leaves room for the general checks of
 * names, so "(?<1a>x)" is still reported as GROUP_NAME_STARTS_WITH_DIGIT.
 */
function createJavaNamedGroupToken(context: TokenContext): TokenResult<GroupToken> {
  return createNamedCapturingGroupToken(context, {
    error: getGroupName(context).includes("_")
      ? ParserErrorCode.JAVA_GROUP_NAME_INVALID
      : undefined,
  });
}

/** Reads Java's patterns. */
export function javaRegexTokenizers(): TokenizerDefinition[] {
  // Forms that Java refuses can still be listed, so that they get a precise error: a numeric
  // reference is read in a class and then marked as not allowed there. Such a number takes up to
  // three digits and drops the last while it exceeds the group count, so with one group "\18" is
  // "\1" and the text "8". Octal escapes need a leading zero, which keeps them apart from
  // references. Empty flags are allowed for the inline modifier alone, as "(?:" is the plain
  // non-capturing group. Escaped literals and plain text, the broadest forms, stand behind the
  // narrow ones.
  return [
    dotTokenizer(),
    anchorTokenizer(),
    wordBoundaryTokenizer({ tokenFn: createJavaWordBoundaryToken }),
    escapeAnchorTokenizer(anchors.java),
    charClassDisallowedEscapeTokenizer(classDisallowedEscapes.java),
    shorthandClassTokenizer({
      letters: shorthands.java,
      disallowedLetters: classDisallowedEscapes.java,
    }),
    graphemeClusterTokenizer(),
    textEscapeTokenizer(textEscapes.java),
    charClassOpenTokenizer({ supportsNestedClasses: true }),
    charClassCloseTokenizer(),
    classOperatorTokenizer("intersection", "&&"),
    characterRangeTokenizer({ rangeMatchingBehavior: "only-text", tokenFn: createJavaRangeToken }),
    quantifierModifierTokenizer({ supportsPossessive: true, supportsLazy: true }),
    quantifierTokenizer({
      supportsPossessive: true,
      supportsLazy: true,
      tokenFn: createJavaQuantifierToken,
    }),
    hexEscapeTokenizer({ supportsBraceSyntax: true }),
    surrogatePairTokenizer(),
    unicodeEscapeTokenizer(),
    namedCharacterEscapeTokenizer({ allowInCharClass: true }),
    controlEscapeTokenizer({ tokenFn: createJavaControlEscapeToken }),
    unicodePropertyTokenizer({ supportsShortSyntax: true }),
    numericBackreferenceTokenizer({
      allowInCharClass: true,
      readNumber: readJavaGroupNumber,
      tokenFn: createJavaBackreferenceToken,
    }),
    kBackreferenceTokenizer({
      type: "named",
      syntax: [{ open: "<", close: ">" }],
      tokenFn: createJavaNamedBackreferenceToken,
    }),
    octalEscapeTokenizer({ requireLeadingZero: true, supportsBinaryZero: false }),
    inlineModifierTokenizer({
      flags: inlineModifiers.java,
      allowFlagRemoval: true,
      allowEmptyFlags: true,
      allowLoneHyphen: true,
      allowDanglingHyphen: true,
    }),
    nonCapturingGroupTokenizer(),
    atomicGroupTokenizer(),
    modifierGroupTokenizer({
      flags: inlineModifiers.java,
      allowFlagRemoval: true,
      allowLoneHyphen: true,
      allowDanglingHyphen: true,
    }),
    lookaheadTokenizer(),
    lookbehindTokenizer({
      positiveTokenFn: createJavaLookbehindToken,
      negativeTokenFn: createJavaLookbehindToken,
    }),
    namedGroupTokenizer({
      syntax: [{ open: "(?<", close: ">" }],
      tokenFn: createJavaNamedGroupToken,
    }),
    capturingGroupTokenizer(),
    alternatorTokenizer(),
    groupCloseTokenizer(),
    lineCommentTokenizer({ allowInCharClass: true, additionalTerminators: ["\0"] }),
    quotedLiteralTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createJavaEscapeToken }),
    trailingBackslashTokenizer(),
    unescapedDelimiterTokenizer(),
    loneBraceTokenizer(),
    plainTextTokenizer({ tokenFn: createJavaPlainTextToken }),
  ];
}
