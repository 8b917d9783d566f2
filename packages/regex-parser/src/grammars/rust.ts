/*
 * Puts together the list of tokenizers that read a Rust pattern: shared family tokenizers set up
 * with Rust's options, and some written for Rust alone. Where Rust judges a token in its own way,
 * the tokenizer finds the text and a `tokenFn` from the Rust modules builds the token. Errors such
 * as a missing Unicode mode or a repetition count that is too large thus end up on the token they
 * concern. A call builds a new list, and the order of its entries matters.
 */
import {
  charClassCloseTokenizer,
  classOperatorTokenizer,
  posixClassTokenizer,
} from "../families/character-classes/index.ts";
import {
  escapedLiteralTokenizer,
  hexEscapeTokenizer,
  loneBraceTokenizer,
  plainTextTokenizer,
  textEscapeTokenizer,
  trailingBackslashTokenizer,
  unicodeEscapeTokenizer,
} from "../families/escapes/index.ts";
import {
  alternatorTokenizer,
  capturingGroupTokenizer,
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
import {
  inlineModifierTokenizer,
  lineCommentTokenizer,
  modifierGroupTokenizer,
} from "../families/modifiers/index.ts";
import { quantifierTokenizer } from "../families/quantifiers.ts";
import { unicodePropertyTokenizer } from "../families/unicode-properties/index.ts";
import { anchors, inlineModifiers, shorthands, textEscapes } from "../frame/character-tables.ts";
import type { TokenizerDefinition } from "../frame/templates.ts";
import {
  createRustPosixClassToken,
  rustCharacterRangeTokenizer,
  rustCharClassOpenTokenizer,
} from "./rust/classes.ts";
import {
  createRustEscapedLiteralToken,
  createRustHexEscapeToken,
  createRustUnicodeEscapeToken,
} from "./rust/escapes.ts";
import { createRustInlineModifierToken, createRustModifierGroupToken } from "./rust/modifiers.ts";
import {
  createRustQuantifierToken,
  quantifierMultiplierTokenizer,
  rustQuantifierModifierTokenizer,
} from "./rust/quantifiers.ts";
import { createRustPlainTextToken, rustRawDelimiterTokenizer } from "./rust/text.ts";
import { createRustShorthandToken, rustUnicodeModePreflight } from "./rust/unicode-mode.ts";
import { rustWordBoundaryTokenizer } from "./rust/word-boundaries.ts";

/** Reads Rust's patterns, which stand in raw strings. */
export function rustRegexTokenizers(): TokenizerDefinition[] {
  // Among entries that can start on the same text, the narrower reading stands first.
  // `rustWordBoundaryTokenizer` gets `\b{start}` before the shared boundary tokenizer could take a
  // bare `\b`. In extended mode the "?" of `a{2} ?` goes to the modifier tokenizer, while that of
  // `a* ?` fails its preflight and is left to the multiplier tokenizer. The raw delimiter must
  // come before escaped literals: with the delimiter "#", `\"#` would otherwise be read as an
  // escaped quote and a "#", and the end of the raw string would go unreported.
  return [
    dotTokenizer({
      // A refused dot yields "error" so that it still becomes a token: `createRustShorthandToken`
      // looks for that result and adds the Unicode mode error, as for the dot in `(?-u:.)`.
      preflight: (state) => (rustUnicodeModePreflight(".", state) ? "accept" : "error"),
      tokenFn: createRustShorthandToken,
    }),
    anchorTokenizer(),
    shorthandClassTokenizer({
      preflight: rustUnicodeModePreflight,
      letters: shorthands.generic,
      tokenFn: createRustShorthandToken,
    }),
    rustWordBoundaryTokenizer(),
    wordBoundaryTokenizer(),
    escapeAnchorTokenizer(anchors.rust),
    textEscapeTokenizer(textEscapes.rust),
    posixClassTokenizer({
      outsideCharClassBehavior: "ignore",
      nameValidationBehavior: "require-known-class",
      tokenFn: createRustPosixClassToken,
    }),
    rustCharClassOpenTokenizer(),
    charClassCloseTokenizer(),
    classOperatorTokenizer("intersection", "&&"),
    classOperatorTokenizer("subtraction", "--"),
    classOperatorTokenizer("symmetric-difference", "~~"),
    rustCharacterRangeTokenizer(),
    rustQuantifierModifierTokenizer(),
    quantifierMultiplierTokenizer(),
    quantifierTokenizer({ supportsLazy: true, tokenFn: createRustQuantifierToken }),
    hexEscapeTokenizer({ supportsBraceSyntax: true, tokenFn: createRustHexEscapeToken }),
    unicodeEscapeTokenizer({
      supportsBraceSyntax: true,
      supportsExtendedSyntax: true,
      tokenFn: createRustUnicodeEscapeToken,
    }),
    unicodePropertyTokenizer({ supportsShortSyntax: true }),
    inlineModifierTokenizer({
      flags: inlineModifiers.rust,
      allowFlagRemoval: true,
      tokenFn: createRustInlineModifierToken,
    }),
    lineCommentTokenizer({
      allowInCharClass: true,
      allowDelimiterHash: true,
      lineTerminators: ["\n"],
      stopAtDelimiter: true,
    }),
    nonCapturingGroupTokenizer(),
    modifierGroupTokenizer({
      flags: inlineModifiers.rust,
      allowFlagRemoval: true,
      tokenFn: createRustModifierGroupToken,
    }),
    namedGroupTokenizer({
      syntax: [
        { open: "(?P<", close: ">" },
        { open: "(?<", close: ">" },
      ],
    }),
    capturingGroupTokenizer(),
    alternatorTokenizer(),
    groupCloseTokenizer(),
    rustRawDelimiterTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createRustEscapedLiteralToken }),
    trailingBackslashTokenizer(),
    loneBraceTokenizer(),
    plainTextTokenizer({ tokenFn: createRustPlainTextToken }),
  ];
}
