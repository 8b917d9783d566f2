/*
 * Lists the tokenizers that together read a .NET pattern, and adapts two shared token builders to
 * .NET's number ranges. A tokenizer recognises a piece of text, and the `tokenFn` given to it
 * builds the token and may attach an error. The group builders work on counters in the parser
 * state, so groups have to be opened in the order of the pattern. A group whose name is not a
 * number carries only a provisional number until the pass is over.
 */
import {
  createDotnetNumericBackreferenceToken,
  dotnetNamedBackreferenceTokenizer,
  kBackreferenceTokenizer,
  numericBackreferenceTokenizer,
} from "../families/backreferences/index.ts";
import {
  characterRangeTokenizer,
  charClassCloseTokenizer,
  charClassSubtractionTokenizer,
  dotnetCharClassOpenTokenizer,
} from "../families/character-classes/index.ts";
import {
  balancingGroupTokenizer,
  dotnetConditionalTokenizer,
  implicitLookaheadTokenizer,
  namedBalancingGroupTokenizer,
} from "../families/conditionals/index.ts";
import {
  controlEscapeTokenizer,
  createLetterControlEscapeToken,
  createOctalEscapeToken,
  doubledQuoteTokenizer,
  escapedLiteralTokenizer,
  hexEscapeTokenizer,
  lowByte,
  octalEscapeTokenizer,
  parseOctalValue,
  plainTextTokenizer,
  textEscapeTokenizer,
  trailingBackslashTokenizer,
  unescapedDelimiterTokenizer,
  unicodeEscapeTokenizer,
} from "../families/escapes/index.ts";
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
  modifierGroupTokenizer,
} from "../families/modifiers/index.ts";
import {
  createQuantifierToken,
  quantifierModifierTokenizer,
  quantifierTokenizer,
} from "../families/quantifiers.ts";
import { unicodePropertyTokenizer } from "../families/unicode-properties/index.ts";
import { anchors, shorthands, textEscapes } from "../frame/character-tables.ts";
import type { TokenContext, TokenizerDefinition } from "../frame/templates.ts";
import type { QuantifierToken, TextEscapeToken, TokenResult } from "../frame/tokens.ts";
import { createDotnetEscapedLiteralToken } from "./dotnet/escapes.ts";
import {
  createDotnetAtomicGroupToken,
  createDotnetCapturingGroupToken,
  createDotnetNamedGroupToken,
  createDotnetNonCapturingGroupToken,
} from "./dotnet/groups.ts";
import { createDotnetInlineModifierToken, dotnetModifierOptions } from "./dotnet/modifiers.ts";

/**
 * The largest signed 32-bit integer. `a{2147483647}` is still within it, while `a{2147483648}`
 * gets QUANTIFIER_TOO_LARGE.
 */
const MAX_QUANTIFIER_BOUND = 2_147_483_647;

/**
 * Sets the upper limit and leaves the rest to the shared builder. No check after the pass is added
 * here, unlike for Go, where nested quantifiers are multiplied and the product is limited.
 */
function createDotnetQuantifierToken(context: TokenContext): TokenResult<QuantifierToken> {
  return createQuantifierToken(context, { maxValue: MAX_QUANTIFIER_BOUND });
}

/** Builds an octal escape, of whose value only the low byte counts. */
function createDotnetOctalEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  // `\400` is 256, one more than a byte holds, so 0 remains; `\777` is 511 and becomes 255. Text
  // that yields no octal value counts as 0.
  return createOctalEscapeToken(context, {
    charCode: lowByte(parseOctalValue(context.string) ?? 0),
  });
}

/** Reads .NET's patterns; `numberDotnetNamedGroups` has to follow, for named groups come after all others. */
export function dotnetRegexTokenizers(): TokenizerDefinition[] {
  // Forms that begin alike stand from the special to the general: balancing groups and lookbehinds
  // before named groups, the bare "(" after all of these, and plain text last. Numeric
  // backreferences come before octal escapes, since both are a backslash with digits: after twelve
  // groups `\12` refers to the twelfth, without them it is character 10. Both modifier tokenizers
  // share their options, but only the inline form has a builder that refuses it directly in a
  // branch of a conditional.
  return [
    implicitLookaheadTokenizer(),
    dotTokenizer(),
    anchorTokenizer(),
    shorthandClassTokenizer({ letters: shorthands.generic }),
    wordBoundaryTokenizer(),
    escapeAnchorTokenizer(anchors.dotnet),
    textEscapeTokenizer(textEscapes.dotnet),
    dotnetCharClassOpenTokenizer(),
    charClassCloseTokenizer(),
    charClassSubtractionTokenizer(),
    characterRangeTokenizer({ rangeMatchingBehavior: "only-text" }),
    quantifierModifierTokenizer({ supportsLazy: true }),
    quantifierTokenizer({ supportsLazy: true, tokenFn: createDotnetQuantifierToken }),
    hexEscapeTokenizer(),
    unicodeEscapeTokenizer(),
    controlEscapeTokenizer({ tokenFn: createLetterControlEscapeToken }),
    unicodePropertyTokenizer(),
    numericBackreferenceTokenizer({
      supportsFutureReferences: true,
      maxLength: Number.POSITIVE_INFINITY,
      tokenFn: createDotnetNumericBackreferenceToken,
    }),
    kBackreferenceTokenizer({
      type: "numeric",
      backtrackOnFail: true,
      syntax: [
        { open: "<", close: ">" },
        { open: "'", close: "'" },
      ],
      tokenFn: createDotnetNumericBackreferenceToken,
    }),
    kBackreferenceTokenizer({
      type: "named",
      syntax: [
        { open: "<", close: ">" },
        { open: "'", close: "'" },
      ],
    }),
    dotnetNamedBackreferenceTokenizer(),
    octalEscapeTokenizer({ minLength: 1, maxLength: 3, tokenFn: createDotnetOctalEscapeToken }),
    inlineModifierTokenizer({ ...dotnetModifierOptions, tokenFn: createDotnetInlineModifierToken }),
    commentGroupTokenizer({ escape: null }),
    lineCommentTokenizer(),
    nonCapturingGroupTokenizer(),
    atomicGroupTokenizer({ tokenFn: createDotnetAtomicGroupToken }),
    modifierGroupTokenizer(dotnetModifierOptions),
    balancingGroupTokenizer(),
    namedBalancingGroupTokenizer(),
    lookaheadTokenizer(),
    lookbehindTokenizer(),
    namedGroupTokenizer({
      syntax: [
        { open: "(?<", close: ">" },
        { open: "(?'", close: "'" },
      ],
      tokenFn: createDotnetNamedGroupToken,
    }),
    dotnetConditionalTokenizer(),
    groupOpenTokenizer({
      tokenFn: createDotnetCapturingGroupToken,
      nonCapturingTokenFn: createDotnetNonCapturingGroupToken,
    }),
    alternatorTokenizer(),
    groupCloseTokenizer(),
    doubledQuoteTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createDotnetEscapedLiteralToken }),
    trailingBackslashTokenizer(),
    unescapedDelimiterTokenizer(),
    plainTextTokenizer(),
  ];
}
