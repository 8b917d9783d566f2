/*
 * Puts together the ordered list of tokenizers for the older PCRE library's patterns. Most entries
 * come from the shared families and are fitted to PCRE in two ways: by options and character
 * tables that say which forms exist, and by token builders from the pcre folder that replace the
 * default builder. Forms that the families do not cover, such as callouts, verbs and branch reset
 * groups, have tokenizers of their own in that folder. Nothing is parsed here and no state is
 * kept; each call builds a new array, and the position of an entry in it is part of the grammar.
 */
import {
  kBackreferenceTokenizer,
  numericBackreferenceTokenizer,
  pythonStyleBackreferenceTokenizer,
} from "../families/backreferences/index.ts";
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
  atomicGroupTokenizer,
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
  escapeAnchorTokenizer,
  shorthandClassTokenizer,
  wordBoundaryTokenizer,
} from "../families/meta-tokens.ts";
import {
  commentGroupTokenizer,
  inlineModifierTokenizer,
  lineCommentTokenizer,
  type ModifierOptions,
  modifierGroupTokenizer,
} from "../families/modifiers/index.ts";
import { quantifierModifierTokenizer, quantifierTokenizer } from "../families/quantifiers.ts";
import { unicodePropertyTokenizer } from "../families/unicode-properties/index.ts";
import {
  anchors,
  classDisallowedEscapes,
  inlineModifiers,
  namedVerbs,
  numericVerbs,
  shorthands,
  startPositionVerbs,
  textEscapes,
} from "../frame/character-tables.ts";
import type { TokenizerDefinition } from "../frame/templates.ts";
import {
  pcreLookaroundConditionalTokenizer,
  recursionConditionalTokenizer,
} from "./pcre/conditionals.ts";
import {
  bracedOctalEscapeTokenizer,
  matchResetTokenizer,
  strayQuoteEndTokenizer,
} from "./pcre/escapes.ts";
import { branchResetGroupTokenizer, defineGroupTokenizer } from "./pcre/groups.ts";
import {
  createPcreEscapedLiteralToken,
  createPcreLookbehindToken,
  createPcreNamedReferenceToken,
  createPcreNumericReferenceToken,
  createPcreQuantifierToken,
  createPcreRangeToken,
  createPcreShorthandToken,
  createPcreSubroutineToken,
  pcreGBackreferenceTokenizer,
  pcreLargeReferenceTokenizer,
  pcreNamedCharacterTokenizer,
  pcreShorthandPreflight,
} from "./pcre/legacy-tokens.ts";
import { createPcreNamedGroupToken } from "./pcre/named-groups.ts";
import { gSubroutineTokenizer, subroutineTokenizer } from "./pcre/subroutines.ts";
import { createPcreHexEscapeToken, createPcrePlainTextToken } from "./pcre/text.ts";
import { calloutTokenizer, verbTokenizer } from "./pcre/verbs.ts";

/**
 * Shared by the inline form `(?i)` and the group form `(?i:a)`, so that both accept the same
 * letters and hyphens, and a change here reaches both. Several hyphens are let through, which
 * makes `(?i-m-s)` one sound token. The inline entry below spreads this object and adds
 * allowEmptyFlags to its own copy, so the group form does not get that option.
 */
const modifierOptions: ModifierOptions = {
  flags: inlineModifiers.pcre,
  allowFlagRemoval: true,
  allowLoneHyphen: true,
  allowDanglingHyphen: true,
  allowMultipleHyphens: true,
};

/** How the older PCRE library reads patterns; the first entry that takes a text wins. */
export function pcreRegexTokenizers(): readonly TokenizerDefinition[] {
  // Readers whose texts begin alike depend on their order. The collating and POSIX entries precede
  // the plain class opener, since theirs start with "[" too. Large references come before ordinary
  // ones, and those before octal escapes, so `\1` is tried as a reference first. The stray quote
  // end, which takes a backslash form, stands before the escaped literal, which is the fallback
  // for a backslash and a character. Plain text comes last, because an earlier place would let it
  // take characters that have a meaning. Put a new entry ahead of each broader one that could take
  // its text.
  return [
    dotTokenizer(),
    anchorTokenizer(),
    wordBoundaryTokenizer(),
    pcreNamedCharacterTokenizer(),
    escapeAnchorTokenizer(anchors.pcre),
    graphemeClusterTokenizer(),
    matchResetTokenizer(),
    shorthandClassTokenizer({
      disallowedLetters: classDisallowedEscapes.pcre,
      preflight: pcreShorthandPreflight,
      letters: shorthands.pcre,
      tokenFn: createPcreShorthandToken,
    }),
    textEscapeTokenizer(textEscapes.pcre),

    collatingElementTokenizer({
      closingDelimiterScanBehavior: "first-close-bracket",
      outsideCharClassBehavior: "scan",
    }),
    posixWordBoundaryTokenizer({ supportsBareSyntax: true }),
    posixClassTokenizer({ outsideCharClassBehavior: "scan", newlineScanBehavior: "continue" }),
    charClassOpenTokenizer(),
    charClassCloseTokenizer(),
    characterRangeTokenizer({ tokenFn: createPcreRangeToken, rangeMatchingBehavior: "only-text" }),

    pcreLargeReferenceTokenizer(),
    pythonStyleBackreferenceTokenizer({ tokenFn: createPcreNamedReferenceToken }),
    kBackreferenceTokenizer({
      type: "named",
      syntax: [
        { open: "<", close: ">" },
        { open: "'", close: "'" },
        { open: "{", close: "}" },
      ],
      tokenFn: createPcreNamedReferenceToken,
    }),
    pcreGBackreferenceTokenizer(),
    numericBackreferenceTokenizer({
      maxLength: Number.POSITIVE_INFINITY,
      tokenFn: createPcreNumericReferenceToken,
    }),
    octalEscapeTokenizer({ maxLength: 3, supportsBinaryZero: true }),
    bracedOctalEscapeTokenizer(),

    subroutineTokenizer({ tokenFn: createPcreSubroutineToken }),
    gSubroutineTokenizer({ tokenFn: createPcreSubroutineToken }),

    quantifierModifierTokenizer({ supportsLazy: true, supportsPossessive: true }),
    quantifierTokenizer({
      tokenFn: createPcreQuantifierToken,
      supportsLazy: true,
      supportsPossessive: true,
    }),

    hexEscapeTokenizer({
      tokenFn: createPcreHexEscapeToken,
      minLength: 0,
      supportsBraceSyntax: true,
    }),
    controlEscapeTokenizer(),
    unicodePropertyTokenizer({ supportsBodyNegation: true, supportsShortSyntax: true }),

    inlineModifierTokenizer({ ...modifierOptions, allowEmptyFlags: true }),
    verbTokenizer({
      withName: namedVerbs.pcre,
      withNumber: numericVerbs.pcre,
      atStart: startPositionVerbs.pcre,
    }),
    calloutTokenizer(),
    lineCommentTokenizer({ includeTerminator: true }),
    commentGroupTokenizer({ escape: null }),

    atomicGroupTokenizer(),
    nonCapturingGroupTokenizer(),
    modifierGroupTokenizer(modifierOptions),
    lookbehindTokenizer({
      // Lookbehinds have to be tried before the named groups further down, because `(?<=` begins
      // with the same "(?<" that opens a name. The wrapper supplies the kind, which the builder
      // needs as its first argument while the tokenizer passes the context.
      positiveTokenFn: (context) => createPcreLookbehindToken("positive-lookbehind", context),
      // Both directions use one builder and differ only in the kind, so a change to its lookbehind
      // rules affects `(?<=` and `(?<!` alike.
      negativeTokenFn: (context) => createPcreLookbehindToken("negative-lookbehind", context),
    }),
    lookaheadTokenizer(),
    namedGroupTokenizer({
      tokenFn: createPcreNamedGroupToken,
      syntax: [
        { open: "(?P<", close: ">" },
        { open: "(?<", close: ">" },
        { open: "(?'", close: "'" },
      ],
    }),
    branchResetGroupTokenizer(),
    groupCloseTokenizer(),
    defineGroupTokenizer(),
    recursionConditionalTokenizer(),
    pcreLookaroundConditionalTokenizer(),
    capturingGroupTokenizer(),
    alternatorTokenizer(),

    strayQuoteEndTokenizer(),
    quotedLiteralTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createPcreEscapedLiteralToken }),
    trailingBackslashTokenizer(),
    unescapedDelimiterTokenizer(),
    plainTextTokenizer({ tokenFn: createPcrePlainTextToken }),
  ];
}
