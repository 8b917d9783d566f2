/*
 * Holds the ordered lists of tokenizers that read replacement strings, one list for each flavour
 * or pair of flavours. An entry that declines a text leaves it to the entries after it, so the
 * order is part of the grammar: specific forms stand before general ones, and plain text closes
 * each list. Whether a number is a group reference can depend on the pattern's capture group
 * count, which the entries take from the parser state. The lists themselves hold no state; a
 * flavour's differences lie in which entries it has, their order and their options.
 */
import {
  controlEscapeTokenizer,
  createCheckedEscapedLiteralToken,
  createPatternTextToken,
  escapedLiteralTokenizer,
  hexEscapeTokenizer,
  octalEscapeTokenizer,
  plainTextTokenizer,
  quotedLiteralTokenizer,
  surrogatePairTokenizer,
  textEscapeTokenizer,
  trailingBackslashTokenizer,
  unescapedDelimiterTokenizer,
  unicodeEscapeTokenizer,
} from "../families/escapes/index.ts";
import { textEscapes } from "../frame/character-tables.ts";
import type { TokenizerDefinition } from "../frame/templates.ts";
import { createGolangEscapeToken, createGolangHexEscapeToken } from "../grammars/golang/escapes.ts";
import { createJavaScriptEscapeToken } from "../grammars/javascript/escapes.ts";
import { bracedOctalEscapeTokenizer } from "../grammars/pcre/escapes.ts";
import { createPcre2EscapedLiteralToken, createPcreHexEscapeToken } from "../grammars/pcre/text.ts";
import { createPosixControlEscapeToken } from "../grammars/posix/escapes.ts";
import { createPythonEscapedLiteralToken } from "../grammars/python/escapes.ts";
import {
  createRustEscapedLiteralToken,
  createRustHexEscapeToken,
} from "../grammars/rust/escapes.ts";
import { caseModifierTokenizer, oneShotCaseModifierTokenizer } from "./case-modifiers.ts";
import {
  substitutionConditionalBraceTokenizer,
  substitutionConditionalCloseTokenizer,
  substitutionConditionalSeparatorTokenizer,
  substitutionConditionalTokenizer,
} from "./conditionals.ts";
import {
  dollarNumericReferenceTokenizer,
  dotnetNamedSubstitutionTokenizer,
  dotnetNumericSubstitutionTokenizer,
  escapedInsertionTokenizer,
  javascriptNamedSubstitutionTokenizer,
  javascriptNumericSubstitutionTokenizer,
} from "./flavor-references.ts";
import {
  dollarZeroTokenizer,
  dotnetHighestGroupTokenizer,
  followsMatchTokenizer,
  fullMatchTokenizer,
  groupZeroInsertionTokenizer,
  inputStringTokenizer,
  insertionForm,
  lastGroupInsertionTokenizer,
  markInsertionTokenizer,
  perlVariableInsertionTokenizer,
  precedesMatchTokenizer,
} from "./insertions.ts";
import {
  createGolangOctalEscapeToken,
  createJavaReplacementEscapeToken,
  doubleDollarTokenizer,
  loneDollarTokenizer,
  stringOctalEscapeTokenizer,
  substitutionNullEscapeTokenizer,
} from "./literals.ts";
import {
  delimitedNamedReferenceTokenizer,
  delimitedNumericReferenceTokenizer,
  dollarNamedReferenceTokenizer,
  prefixedNumericReferenceTokenizer,
} from "./references.ts";

const braces = { open: "${", close: "}" };
/**
 * Where groupZeroInsertionTokenizer is listed, it stands before the readers given this pair,
 * because they would take "\g<0>" as a reference to a group numbered 0.
 */
const angles = { open: "\\g<", close: ">" };

/** How PCRE2's replacement strings are read; as in every list, the first entry that takes a text wins. */
export function pcre2SubstitutionTokenizers(): readonly TokenizerDefinition[] {
  // Conditionals precede the delimited references, since the reader of names accepts any "${" and
  // reports what is missing after it; "${1:+" would end there as a broken name. Numeric references
  // precede dollarZeroTokenizer, which would take "$00" from "$007" and leave "7". They also
  // precede the octal escapes: "\12" is a reference when the pattern has 12 groups, but with 11
  // the numeric reader declines and it becomes octal. A "$" that no entry claims is reported by
  // loneDollarTokenizer, which must stay ahead of plain text.
  return [
    textEscapeTokenizer(textEscapes.pcre2Replacement),
    hexEscapeTokenizer({
      tokenFn: createPcreHexEscapeToken,
      minLength: 2,
      supportsBraceSyntax: true,
    }),
    controlEscapeTokenizer(),
    caseModifierTokenizer(),
    oneShotCaseModifierTokenizer(),

    substitutionConditionalTokenizer(),
    substitutionConditionalSeparatorTokenizer(),
    substitutionConditionalCloseTokenizer(),
    substitutionConditionalBraceTokenizer(),

    markInsertionTokenizer(),
    doubleDollarTokenizer(),
    precedesMatchTokenizer(),
    followsMatchTokenizer(),
    fullMatchTokenizer(),
    inputStringTokenizer(),
    lastGroupInsertionTokenizer(),

    prefixedNumericReferenceTokenizer({
      syntax: [
        { prefix: "$", supportsZeroPadding: true },
        { prefix: "\\", behavior: "pcre" },
      ],
    }),
    dollarZeroTokenizer({ supportsZeroPadding: true }),
    groupZeroInsertionTokenizer(),
    delimitedNumericReferenceTokenizer({ syntax: [braces, angles] }),
    dollarNamedReferenceTokenizer(),
    delimitedNamedReferenceTokenizer({ syntax: [braces, { open: "$<", close: ">" }, angles] }),

    octalEscapeTokenizer({ supportsBinaryZero: true }),
    bracedOctalEscapeTokenizer(),
    substitutionNullEscapeTokenizer(),
    quotedLiteralTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createPcre2EscapedLiteralToken }),
    trailingBackslashTokenizer(),
    loneDollarTokenizer(),
    plainTextTokenizer(),
  ];
}

/**
 * PCRE's smaller set: it has no entry for "$0", "$$" or a lone "$", so "$0" comes out as the two
 * texts "$" and "0" without an error. "\g<0>" has no entry of its own either, so it reaches the
 * numeric reader and is reported as out of range.
 */
export function pcreSubstitutionTokenizers(): readonly TokenizerDefinition[] {
  return [
    textEscapeTokenizer(textEscapes.pcre),
    hexEscapeTokenizer({
      tokenFn: createPcreHexEscapeToken,
      minLength: 2,
      supportsBraceSyntax: true,
    }),
    caseModifierTokenizer(),
    prefixedNumericReferenceTokenizer({
      syntax: [{ prefix: "$" }, { prefix: "\\", behavior: "pcre" }],
    }),
    delimitedNumericReferenceTokenizer({ syntax: [braces, angles] }),
    delimitedNamedReferenceTokenizer({ syntax: [braces, angles] }),
    octalEscapeTokenizer({ supportsBinaryZero: true }),
    escapedLiteralTokenizer(),
    trailingBackslashTokenizer(),
    plainTextTokenizer(),
  ];
}

/** The text is what stands in a string literal, so the string's own escapes count too. */
export function javascriptSubstitutionTokenizers(): readonly TokenizerDefinition[] {
  // The "$" forms that go unclaimed stay text, as no entry reports a lone "$". With one group
  // "$10" is "$1" and the text "0"; with ten groups it is a single reference.
  // stringOctalEscapeTokenizer has to come before the escaped literals, because it takes a
  // backslash with all its digits and refuses everything but "\0".
  return [
    textEscapeTokenizer(textEscapes.javascript),
    hexEscapeTokenizer({ minLength: 2, maxLength: 2 }),
    doubleDollarTokenizer(),
    precedesMatchTokenizer(),
    followsMatchTokenizer(),
    fullMatchTokenizer(),
    escapedInsertionTokenizer(),
    javascriptNamedSubstitutionTokenizer(),
    javascriptNumericSubstitutionTokenizer(),
    stringOctalEscapeTokenizer(),
    surrogatePairTokenizer(),
    unicodeEscapeTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createJavaScriptEscapeToken }),
    trailingBackslashTokenizer(),
    plainTextTokenizer(),
  ];
}

/** The text is what stands in an interpreted string literal. */
export function golangSubstitutionTokenizers(): readonly TokenizerDefinition[] {
  // Names come before numbers, so "$1x" is the name "1x" and not group 1 with an "x" after it; a
  // name of digits alone is declined and goes on to the numeric reader. "$01" passes every
  // reference entry: dollarZeroTokenizer sees a word character after the zero, the name is all
  // digits, and the number begins with an unpadded zero. It ends as a reported "$" and the texts
  // "0" and "1". The delimiter entry must precede plain text to report an unescaped closing quote.
  return [
    textEscapeTokenizer(textEscapes.golang),
    hexEscapeTokenizer({
      tokenFn: createGolangHexEscapeToken,
      minLength: 0,
      supportsBraceSyntax: false,
    }),
    doubleDollarTokenizer(),
    dollarZeroTokenizer({ requiresIdentifierBoundary: true }),
    dollarNamedReferenceTokenizer({ allowLeadingDigitPrefix: true }),
    prefixedNumericReferenceTokenizer({ syntax: [{ prefix: "$" }] }),
    delimitedNumericReferenceTokenizer({ syntax: [braces] }),
    delimitedNamedReferenceTokenizer({ syntax: [braces] }),
    octalEscapeTokenizer({ tokenFn: createGolangOctalEscapeToken }),
    unicodeEscapeTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createGolangEscapeToken }),
    trailingBackslashTokenizer(),
    loneDollarTokenizer(),
    unescapedDelimiterTokenizer(),
    plainTextTokenizer(),
  ];
}

export function pythonSubstitutionTokenizers(): readonly TokenizerDefinition[] {
  // Octal escapes are listed twice on purpose. Three digits are tried first, so "\101" is octal
  // even if the pattern has ten groups; the numeric reader would take "\10" and leave "1". One or
  // two digits are then a reference whatever the group count, unless they begin with zero. The
  // second octal entry picks up those, such as "\0" and "\07".
  return [
    textEscapeTokenizer(textEscapes.python),
    octalEscapeTokenizer({ minLength: 3 }),
    groupZeroInsertionTokenizer(),
    prefixedNumericReferenceTokenizer({
      syntax: [{ prefix: "\\", behavior: "python" }],
      maxLength: 2,
    }),
    delimitedNumericReferenceTokenizer({ syntax: [angles] }),
    delimitedNamedReferenceTokenizer({ syntax: [angles] }),
    octalEscapeTokenizer({ minLength: 2, supportsBinaryZero: true }),
    escapedLiteralTokenizer({ tokenFn: createPythonEscapedLiteralToken }),
    trailingBackslashTokenizer(),
    plainTextTokenizer(),
  ];
}

export function javaSubstitutionTokenizers(): readonly TokenizerDefinition[] {
  // The digit limit follows the length of the group count, not its value. With 12 groups two
  // digits are allowed, so "$123" is "$12" and the text "3", while "$45" is still read as one
  // reference. Leading zeros are not counted: with 5 groups "$0012" is "$001" and "2". There is no
  // entry for "$$", so each "$" that begins nothing is an error.
  return [
    textEscapeTokenizer(textEscapes.javaReplacement),
    prefixedNumericReferenceTokenizer({
      syntax: [{ prefix: "$", supportsZeroPadding: true }],
      maxLength: "state-defined",
    }),
    dollarZeroTokenizer({ supportsZeroPadding: true }),
    delimitedNamedReferenceTokenizer({ syntax: [braces] }),
    surrogatePairTokenizer(),
    unicodeEscapeTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createJavaReplacementEscapeToken }),
    trailingBackslashTokenizer(),
    loneDollarTokenizer(),
    plainTextTokenizer(),
  ];
}

/** The text is what stands in a string literal. */
export function dotnetSubstitutionTokenizers(): readonly TokenizerDefinition[] {
  // References without a group stay text: with one unnamed group, "$2" and "${x}" fall through to
  // plain text character by character. The shared reader of delimited names and
  // loneDollarTokenizer would turn them into errors, which is why neither is listed. The escaped
  // insertions must precede the escaped literals, or "\$_" would be split after "\$".
  return [
    textEscapeTokenizer(textEscapes.dotnet),
    hexEscapeTokenizer({
      tokenFn: createPcreHexEscapeToken,
      minLength: 2,
      supportsBraceSyntax: true,
    }),
    doubleDollarTokenizer(),
    precedesMatchTokenizer(),
    followsMatchTokenizer(),
    fullMatchTokenizer(),
    inputStringTokenizer(),
    dotnetHighestGroupTokenizer(),
    escapedInsertionTokenizer([
      insertionForm("\\$_", "input-string"),
      insertionForm("\\$+", "highest-group"),
    ]),
    dotnetNumericSubstitutionTokenizer(),
    dotnetNamedSubstitutionTokenizer(),
    substitutionNullEscapeTokenizer(),
    unicodeEscapeTokenizer(),
    escapedLiteralTokenizer({ tokenFn: createCheckedEscapedLiteralToken }),
    trailingBackslashTokenizer(),
    plainTextTokenizer(),
  ];
}

/** The text is what stands in a string literal. */
export function rustSubstitutionTokenizers(): readonly TokenizerDefinition[] {
  // dollarZeroTokenizer needs no boundary check here, unlike in Go's list, because names are tried
  // before it: "$0a" is already taken as a name. Zero padding is allowed, so "$01" is group 1, and
  // "$00", which leaves no number once its zeros are removed, goes on to the full match.
  return [
    textEscapeTokenizer(textEscapes.rustReplacement),
    hexEscapeTokenizer({
      tokenFn: createRustHexEscapeToken,
      minLength: 2,
      supportsBraceSyntax: false,
    }),
    doubleDollarTokenizer(),
    dollarNamedReferenceTokenizer({ allowLeadingDigitPrefix: true }),
    prefixedNumericReferenceTokenizer({ syntax: [{ prefix: "$", supportsZeroPadding: true }] }),
    dollarZeroTokenizer({ supportsZeroPadding: true }),
    delimitedNumericReferenceTokenizer({ syntax: [braces] }),
    delimitedNamedReferenceTokenizer({ syntax: [braces] }),
    substitutionNullEscapeTokenizer(),
    unicodeEscapeTokenizer({ supportsBraceSyntax: true, supportsShortSyntax: false }),
    escapedLiteralTokenizer({ tokenFn: createRustEscapedLiteralToken }),
    trailingBackslashTokenizer(),
    loneDollarTokenizer(),
    unescapedDelimiterTokenizer(),
    plainTextTokenizer(),
  ];
}

/** Both POSIX flavours write their replacement strings as Perl does. */
export function posixSubstitutionTokenizers(): readonly TokenizerDefinition[] {
  // "$+{" must be tried before Perl's variables, where "$+" alone would match and leave the braces
  // as text; scanning up to the brace lets "$+{a-b}" be one name. Backslash references take one
  // digit, so "\12" is "\1" and the text "2", and octal escapes need a leading zero to stay apart
  // from them. An incomplete "\c" is passed on and becomes an escaped literal, and a final
  // backslash is plain text, not an error.
  return [
    delimitedNamedReferenceTokenizer({
      syntax: [{ open: "$+{", close: "}" }],
      nameScanBehavior: "until-closing-delimiter",
    }),
    perlVariableInsertionTokenizer(),
    doubleDollarTokenizer(),
    dollarNumericReferenceTokenizer(),
    prefixedNumericReferenceTokenizer({
      syntax: [{ prefix: "\\", behavior: "pcre" }],
      maxLength: 1,
    }),
    textEscapeTokenizer(textEscapes.posix),
    hexEscapeTokenizer({ incompleteBehavior: "ignore", minLength: 1, supportsBraceSyntax: true }),
    controlEscapeTokenizer({
      incompleteBehavior: "ignore",
      newlineBehavior: "consume",
      tokenFn: createPosixControlEscapeToken,
    }),
    octalEscapeTokenizer({ requireLeadingZero: true, maxLength: 3, supportsBinaryZero: true }),
    caseModifierTokenizer(),
    oneShotCaseModifierTokenizer(),
    escapedLiteralTokenizer(),
    trailingBackslashTokenizer({ tokenFn: createPatternTextToken }),
    plainTextTokenizer(),
  ];
}
