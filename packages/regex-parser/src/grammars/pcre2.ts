/*
 * Assembles the reader for PCRE2 patterns as one ordered list of tokenizer definitions. General
 * tokenizers from the families are set up with PCRE2's character tables and options, and those
 * from the `pcre` directory add its own syntax, such as verbs, callouts and branch resets. Where a
 * family tokenizer finds the text but PCRE2 has its own rules for the token, a `tokenFn` supplies
 * the builder. The parser state is not touched here; it reaches the definitions later, when they
 * run on a pattern.
 */
import {
  kBackreferenceTokenizer,
  numericBackreferenceTokenizer,
  pythonStyleBackreferenceTokenizer,
} from "../families/backreferences/index.ts";
import {
  characterRangeTokenizer,
  charClassCloseTokenizer,
  charClassDisallowedEscapeTokenizer,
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
  groupCloseTokenizer,
  groupOpenTokenizer,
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
  lookaroundConditionalTokenizer,
  recursionConditionalTokenizer,
} from "./pcre/conditionals.ts";
import {
  bracedOctalEscapeTokenizer,
  matchResetTokenizer,
  namedCodePointEscapeTokenizer,
  strayQuoteEndTokenizer,
} from "./pcre/escapes.ts";
import {
  alphaAtomicGroupTokenizer,
  alphaLookaheadTokenizer,
  alphaLookbehindTokenizer,
  branchResetGroupTokenizer,
  defineGroupTokenizer,
  scanSubstringTokenizer,
  scriptRunTokenizer,
} from "./pcre/groups.ts";
import {
  createPcre2LookbehindToken,
  createPcre2QuantifierToken,
  createPcre2ShorthandToken,
  pcre2ShorthandPreflight,
} from "./pcre/lookbehinds.ts";
import { createPcreNamedGroupToken } from "./pcre/named-groups.ts";
import {
  createPcre2NamedBackreferenceToken,
  createPcre2NumericBackreferenceToken,
  gBackreferenceTokenizer,
} from "./pcre/references.ts";
import {
  createPcre2SubroutineToken,
  gSubroutineTokenizer,
  subroutineTokenizer,
  subroutineWithReturnsTokenizer,
} from "./pcre/subroutines.ts";
import {
  createPcre2EscapedLiteralToken,
  createPcreHexEscapeToken,
  createPcrePlainTextToken,
} from "./pcre/text.ts";
import { calloutTokenizer, verbTokenizer, versionCheckTokenizer } from "./pcre/verbs.ts";

/**
 * Shared by the inline modifier and the modifier group, so that `(?i)` and `(?i:a)` accept the
 * same flags and the same use of hyphens and resets. A change here affects both. The inline form
 * alone also accepts an empty flag list; it adds that option to a spread copy, which leaves this
 * object as it is.
 */
const pcre2ModifierOptions: ModifierOptions = {
  flags: inlineModifiers.pcre2,
  allowFlagRemoval: true,
  allowLoneHyphen: true,
  allowDanglingHyphen: true,
  allowReset: true,
};

/** How PCRE2 reads patterns; the first entry that takes a text wins. */
export function pcre2RegexTokenizers(): readonly TokenizerDefinition[] {
  // Order matters, as specific readers must come before general ones. The escaped literal reports
  // letters as unrecognized, so it stands behind the other escapes; placed earlier, it would turn
  // `\d` into an error. Collating elements and POSIX classes precede the class opener, or `[.a`
  // would be read as a plain opening bracket. The verb tokenizer declines lowercase names, leaving
  // `(*nlb:a)` to the entries below it, and the version check passes unreadable versions on to the
  // other conditionals. Plain text comes last, behind the unescaped delimiter, because it takes
  // what remains.
  return [
    dotTokenizer(),
    anchorTokenizer(),
    wordBoundaryTokenizer(),
    namedCodePointEscapeTokenizer(),
    charClassDisallowedEscapeTokenizer(classDisallowedEscapes.pcre2),
    escapeAnchorTokenizer(anchors.pcre),
    graphemeClusterTokenizer(),
    matchResetTokenizer(),
    shorthandClassTokenizer({
      disallowedLetters: classDisallowedEscapes.pcre2Shorthands,
      preflight: pcre2ShorthandPreflight,
      letters: shorthands.pcre,
      tokenFn: createPcre2ShorthandToken,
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
    characterRangeTokenizer({ rangeMatchingBehavior: "any" }),

    pythonStyleBackreferenceTokenizer({ tokenFn: createPcre2NamedBackreferenceToken }),
    kBackreferenceTokenizer({
      type: "named",
      syntax: [
        { open: "<", close: ">" },
        { open: "'", close: "'" },
        { open: "{", close: "}" },
      ],
      tokenFn: createPcre2NamedBackreferenceToken,
    }),
    gBackreferenceTokenizer(),
    numericBackreferenceTokenizer({
      maxLength: Number.POSITIVE_INFINITY,
      tokenFn: createPcre2NumericBackreferenceToken,
    }),
    octalEscapeTokenizer({ maxLength: 3, supportsBinaryZero: true }),
    bracedOctalEscapeTokenizer(),

    subroutineWithReturnsTokenizer(),
    subroutineTokenizer({ tokenFn: createPcre2SubroutineToken }),
    gSubroutineTokenizer({ tokenFn: createPcre2SubroutineToken }),

    quantifierModifierTokenizer({ supportsLazy: true, supportsPossessive: true }),
    quantifierTokenizer({
      tokenFn: createPcre2QuantifierToken,
      normalizeSpaces: true,
      supportsImplicitZero: true,
      supportsLazy: true,
      supportsPossessive: true,
    }),

    hexEscapeTokenizer({
      tokenFn: createPcreHexEscapeToken,
      minLength: 2,
      supportsBraceSyntax: true,
    }),
    controlEscapeTokenizer(),
    unicodePropertyTokenizer({ supportsBodyNegation: true, supportsShortSyntax: true }),

    inlineModifierTokenizer({ ...pcre2ModifierOptions, allowEmptyFlags: true }),
    verbTokenizer({
      withName: namedVerbs.pcre2,
      withNumber: numericVerbs.pcre2,
      atStart: startPositionVerbs.pcre2,
    }),
    calloutTokenizer(),
    lineCommentTokenizer({ includeTerminator: true }),
    commentGroupTokenizer({ escape: null }),

    atomicGroupTokenizer(),
    alphaAtomicGroupTokenizer(),
    nonCapturingGroupTokenizer(),
    modifierGroupTokenizer(pcre2ModifierOptions),
    lookbehindTokenizer({
      // The tokenizer hands over only the context, so the arrow functions fix the kind that the
      // shared builder expects as its first argument. Both directions thus go through the same
      // builder, and a change to it applies to positive and negative lookbehinds alike.
      positiveTokenFn: (context) => createPcre2LookbehindToken("positive-lookbehind", context),
      negativeTokenFn: (context) => createPcre2LookbehindToken("negative-lookbehind", context),
    }),
    lookaheadTokenizer(),
    alphaLookaheadTokenizer(),
    alphaLookbehindTokenizer(),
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
    versionCheckTokenizer(),
    defineGroupTokenizer(),
    recursionConditionalTokenizer(),
    lookaroundConditionalTokenizer(),
    scriptRunTokenizer(),
    scanSubstringTokenizer(),
    groupOpenTokenizer(),
    alternatorTokenizer(),

    strayQuoteEndTokenizer(),
    quotedLiteralTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createPcre2EscapedLiteralToken }),
    trailingBackslashTokenizer(),
    unescapedDelimiterTokenizer(),
    plainTextTokenizer({ tokenFn: createPcrePlainTextToken }),
  ];
}
