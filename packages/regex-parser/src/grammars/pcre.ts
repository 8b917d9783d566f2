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
import type { TokenizerDefinition } from "../frame/templates.ts";
import {
  pcreLookaroundConditionalTokenizer,
  recursionConditionalTokenizer,
} from "./pcre/conditionals.ts";
import {
  bracedOctalEscapeTokenizer,
  createPcreLineCommentToken,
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

const modifierOptions: ModifierOptions = {
  registryKey: "pcre-inline-modifiers",
  allowFlagRemoval: true,
  allowLoneHyphen: true,
  allowDanglingHyphen: true,
  allowMultipleHyphens: true,
};

/** How the older PCRE library reads patterns; the first entry that takes a text wins. */
export function pcreRegexTokenizers(): readonly TokenizerDefinition[] {
  return [
    dotTokenizer(),
    anchorTokenizer(),
    wordBoundaryTokenizer(),
    pcreNamedCharacterTokenizer(),
    escapeAnchorTokenizer({ registryKey: "pcre-anchors" }),
    graphemeClusterTokenizer(),
    matchResetTokenizer(),
    shorthandClassTokenizer({
      disallowedCharacters: "pcre-char-class-disallowed-meta-tokens",
      preflight: pcreShorthandPreflight,
      registryKey: "pcre-meta-tokens",
      tokenFn: createPcreShorthandToken,
    }),
    textEscapeTokenizer({ registryKey: "pcre-text-escapes" }),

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
      numericRegistryKey: "pcre1-numeric-verbs",
      startRegistryKey: "pcre-start-position-verb-names",
    }),
    calloutTokenizer(),
    lineCommentTokenizer({ includeTerminator: true, tokenFn: createPcreLineCommentToken }),
    commentGroupTokenizer({ escape: null }),

    atomicGroupTokenizer(),
    nonCapturingGroupTokenizer(),
    modifierGroupTokenizer(modifierOptions),
    lookbehindTokenizer({
      positiveTokenFn: (context) => createPcreLookbehindToken("positive-lookbehind", context),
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
