/*
 * Lists the tokenizers for Python patterns in the order in which they are tried. Shared families
 * do the reading, and builders from the python folder are passed in where a token needs checks of
 * its own: octal values, references, quantifiers, modifiers, lookbehinds and conditionals. Some of
 * these checks compare a token with the parser state while it is built, others wait until the pass
 * is over. The specific forms come first, and the last entries collect remaining escapes,
 * delimiters and plain text.
 */
import {
  numericBackreferenceTokenizer,
  pythonStyleBackreferenceTokenizer,
} from "../families/backreferences/index.ts";
import {
  characterRangeTokenizer,
  charClassCloseTokenizer,
  charClassOpenTokenizer,
} from "../families/character-classes/index.ts";
import { referenceConditionalTokenizer } from "../families/conditionals/index.ts";
import {
  escapedLiteralTokenizer,
  hexEscapeTokenizer,
  namedCharacterEscapeTokenizer,
  octalEscapeTokenizer,
  plainTextTokenizer,
  textEscapeTokenizer,
  trailingBackslashTokenizer,
  unescapedDelimiterTokenizer,
  unicodeEscapeTokenizer,
} from "../families/escapes/index.ts";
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
  modifierGroupTokenizer,
} from "../families/modifiers/index.ts";
import { quantifierTokenizer } from "../families/quantifiers.ts";
import { anchors, inlineModifiers, shorthands, textEscapes } from "../frame/character-tables.ts";
import type { TokenizerDefinition } from "../frame/templates.ts";
import { createPythonEscapedLiteralToken, createPythonOctalEscapeToken } from "./python/escapes.ts";
import { createPythonLookbehindToken } from "./python/lookbehinds.ts";
import {
  createPythonInlineModifierToken,
  createPythonModifierGroupToken,
} from "./python/modifiers.ts";
import {
  createPythonQuantifierToken,
  pythonEmptyBraceQuantifierTokenizer,
} from "./python/quantifiers.ts";
import {
  createPythonConditionalToken,
  createPythonNamedReferenceToken,
  createPythonNumericReferenceToken,
} from "./python/references.ts";

/** How Python reads patterns; the first entry that takes a text wins. */
export function pythonRegexTokenizers(): readonly TokenizerDefinition[] {
  // Digits after a backslash depend on three entries in this order. Three octal digits come first,
  // so "\123" is an octal escape even if group 12 exists; then references of up to two digits take
  // "\12"; then the second octal entry takes "\01". A single digit in a class, as in "[\1]", is
  // left to the escaped literal builder, which makes it octal. The "{,}" entry follows the
  // quantifiers but precedes plain text, which would otherwise hide the error.
  return [
    dotTokenizer(),
    anchorTokenizer(),
    shorthandClassTokenizer({ letters: shorthands.generic }),
    wordBoundaryTokenizer(),
    escapeAnchorTokenizer(anchors.python),
    textEscapeTokenizer(textEscapes.python),

    charClassOpenTokenizer(),
    charClassCloseTokenizer(),
    characterRangeTokenizer({ rangeMatchingBehavior: "any" }),

    quantifierTokenizer({
      tokenFn: createPythonQuantifierToken,
      supportsPossessive: true,
      supportsLazy: true,
      supportsImplicitZero: true,
    }),

    hexEscapeTokenizer({ supportsBraceSyntax: false }),
    unicodeEscapeTokenizer({ supportsExtendedSyntax: true }),
    namedCharacterEscapeTokenizer({ allowInCharClass: true }),
    octalEscapeTokenizer({ minLength: 3, maxLength: 3, tokenFn: createPythonOctalEscapeToken }),
    numericBackreferenceTokenizer({
      maxLength: 2,
      // The decision rests on the number of digits and not on how many groups exist, so a
      // reference to a missing group stays a reference and can be reported as one. With at most
      // two digits read, "\189" becomes "\18" and a plain "9".
      isBackreferenceCandidate: (digits) => digits.length <= 2,
      tokenFn: createPythonNumericReferenceToken,
    }),
    octalEscapeTokenizer({ minLength: 2, supportsBinaryZero: true }),
    pythonStyleBackreferenceTokenizer({ tokenFn: createPythonNamedReferenceToken }),

    inlineModifierTokenizer({
      flags: inlineModifiers.python,
      tokenFn: createPythonInlineModifierToken,
    }),
    commentGroupTokenizer(),
    lineCommentTokenizer({ escape: "\\" }),

    nonCapturingGroupTokenizer(),
    atomicGroupTokenizer(),
    modifierGroupTokenizer({
      flags: inlineModifiers.python,
      allowFlagRemoval: true,
      tokenFn: createPythonModifierGroupToken,
    }),
    namedGroupTokenizer({ syntax: [{ open: "(?P<", close: ">" }] }),
    lookaheadTokenizer(),
    lookbehindTokenizer({
      // The builder needs the kind as its first argument, while the family passes just the
      // context, hence the two small wrappers. Both kinds go through the same width check.
      positiveTokenFn: (context) => createPythonLookbehindToken("positive-lookbehind", context),
      negativeTokenFn: (context) => createPythonLookbehindToken("negative-lookbehind", context),
    }),
    referenceConditionalTokenizer({ tokenFn: createPythonConditionalToken }),
    capturingGroupTokenizer(),
    alternatorTokenizer(),
    groupCloseTokenizer(),

    pythonEmptyBraceQuantifierTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createPythonEscapedLiteralToken }),
    trailingBackslashTokenizer(),
    unescapedDelimiterTokenizer(),
    plainTextTokenizer(),
  ];
}
