/*
 * Turns quantifier text into tokens and ties each one to the token it repeats. A tokenizer tries
 * the marks first and then the braces, and the token function turns the slots it read into bounds,
 * checks them and picks the target from `prevLogical` in the parser context. Without an error, the
 * quantifier is written onto the earlier tokens and the target's match length is worked out anew.
 * A modifier standing apart finds its quantifier through the same `prevLogical` and changes it in
 * place, so it depends on the quantifier having been built first.
 */
import { ParserErrorCode } from "../frame/error-codes.ts";
import {
  applyQuantifierToLength,
  quotedLiteralMatchLength,
  setMatchLength,
} from "../frame/match-length.ts";
import { isAsciiDigit, isUnicodeWhitespace, type RegexScanner } from "../frame/scanner.ts";
import type { StateView } from "../frame/state.ts";
import {
  type FormMatch,
  formReader,
  getSlot,
  outsideCharClass,
  type SlotReader,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
  templateOptional,
  templateSlot,
} from "../frame/templates.ts";
import {
  type ExtraFields,
  isDynamicLengthType,
  makeTokenResult,
  type QuantifierModifierToken,
  type QuantifierToken,
  relateTokens,
  type Token,
  type TokenResult,
} from "../frame/tokens.ts";
import { fixedFormsTokenizer } from "./fixed-texts.ts";

/**
 * Stands for three things: no upper bound, no maximum set by the flavour, and the outcome of a
 * number too great to hold. Code that must tell the last from the first needs a separate flag, as
 * in `readQuantifierBounds`.
 */
const unbounded = Number.POSITIVE_INFINITY;

/** How often a quantifier repeats; `to` is infinite for unlimited repetition. */
interface QuantifierBounds {
  from: number;
  to: number;
  /**
   * Set when a bound is too large or the two are out of order; `from` and `to` keep their values
   * even then.
   */
  error: ParserErrorCode | undefined;
}

/** What the braces of a quantifier may hold besides ASCII digits and a comma. */
export interface BraceQuantifierOptions {
  /** "{,3}" repeats up to three times. */
  supportsImplicitZero?: boolean;
  /** Spaces and tabs. */
  normalizeSpaces?: boolean;
  /**
   * Takes precedence over `normalizeSpaces` and allows blanks without it.
   */
  supportsUnicodeWhitespace?: boolean;
  supportsUnicodeDigits?: boolean;
}

/**
 * Holds for exactly one code point; the "u" flag lets a digit beyond U+FFFF count as one
 * character.
 */
function isUnicodeDecimalDigit(character: string): boolean {
  return /^\p{Nd}$/u.test(character);
}

/** The value of a decimal digit of any script. */
function decimalDigitValue(character: string): number {
  // Unicode keeps the digits of a script together in runs of ten, from zero to nine.
  const codePoint = character.codePointAt(0) ?? 0;
  // Walks back to the start of the unbroken stretch of digits. U+0663 goes back to U+0660 and
  // gives 3. Several runs may touch, hence the remainder: U+1D7D8 lies 10 past U+1D7CE and gives
  // 0.
  let first = codePoint;
  while (first > 0 && isUnicodeDecimalDigit(String.fromCodePoint(first - 1))) first--;
  return (codePoint - first) % 10;
}

/** The value of a text of decimal digits; infinite when it is too great for a number. */
function parseDecimalNumber(digits: string): number {
  // An empty text fails this test and comes out of the reduction below as 0, which gives "{,3}"
  // its lower bound.
  if (/^[0-9]+$/.test(digits)) return Number(digits);
  // `Array.from` splits by code point, so digits beyond U+FFFF are not cut into surrogates.
  return Array.from(digits).reduce((value, digit) => value * 10 + decimalDigitValue(digit), 0);
}

/**
 * An infinite bound never exceeds the maximum here, so "{3,}" passes with a maximum of 1000.
 * Numbers that overflowed are infinite too and slip through, which is why `checkBounds` takes them
 * as a flag of their own. A bound equal to the maximum is allowed.
 */
export function exceedsQuantifierMax(from: number, to: number, maxValue: number): boolean {
  const exceeds = (bound: number) => Number.isFinite(bound) && bound > maxValue;
  return Number.isFinite(maxValue) && (exceeds(from) || exceeds(to));
}

/** The form of bounds between two texts, "{" and "}" or their like. */
export function braceSyntax(
  type: "quantifier" | "quantifier-multiplier",
  opening: string,
  closing: string,
  options: BraceQuantifierOptions,
): SyntaxTemplate {
  const isBlank = options.supportsUnicodeWhitespace
    ? isUnicodeWhitespace
    : (character: string) => character === " " || character === "\t";
  const isDigit = options.supportsUnicodeDigits ? isUnicodeDecimalDigit : isAsciiDigit;
  const hasBlanks = options.supportsUnicodeWhitespace || options.normalizeSpaces;
  // Accepts any text, even none: whether an empty slot will do is left to `canBeEmpty` and to
  // `braceReader`. Blanks are taken only around the digits, so in "1 2" the slot ends before the
  // 2.
  const readNumber: SlotReader = (scanner) => {
    if (hasBlanks) scanner.eatWhile(isBlank);
    scanner.eatWhile(isDigit);
    if (hasBlanks) scanner.eatWhile(isBlank);
  };
  // The comma and the maximum are optional together, while the maximum alone may be empty. That
  // keeps "{3}", with no maximum slot, apart from "{3,}", with an empty one;
  // `readQuantifierBounds` relies on the difference.
  return {
    type,
    template: [
      templateLiteral(opening),
      templateSlot("minimum", readNumber, { canBeEmpty: options.supportsImplicitZero === true }),
      templateOptional(
        templateLiteral(","),
        templateSlot("maximum", readNumber, { canBeEmpty: true }),
      ),
      templateLiteral(closing),
    ],
  };
}

/** Makes a function that reads bounds; braces around anything else are no quantifier. */
export function braceReader(
  syntax: SyntaxTemplate,
  createToken: TokenFunction,
): (scanner: RegexScanner, state: StateView) => FormMatch | undefined {
  const readForm = formReader([syntax], createToken);
  // The first slot is the minimum, and its `canBeEmpty` carries `supportsImplicitZero` over to the
  // check below.
  const [first] = syntax.template.filter((element) => element.type === "slot");
  return (scanner, state) => {
    const form = readForm(scanner, state);
    if (!form?.isComplete) return undefined;
    // A slot holding only blanks is not empty, so digits are looked for explicitly.
    const [minimum, maximum] = scanner.textOf(form.slots).map((bound) => /\p{Nd}/u.test(bound));
    // "{2,}" passes by its minimum, "{,3}" only where an implicit zero is supported, and "{,}" in
    // neither case.
    return minimum || (maximum && first?.canBeEmpty) ? form : undefined;
  };
}

/** Reads the bounds out of a quantifier that is being built. */
export function readQuantifierBounds(context: TokenContext, maxValue: number): QuantifierBounds {
  const minimum = getSlot(context, "minimum")?.trim();
  const maximum = getSlot(context, "maximum")?.trim();
  // No minimum slot means one of the marks. Only the first character is looked at, since a
  // modifier may follow: "+?" gives 1 to infinity, "?" gives 0 to 1.
  if (minimum === undefined) {
    const mark = context.string.charAt(0);
    return checkBounds(mark === "+" ? 1 : 0, mark === "?" ? 1 : unbounded, maxValue);
  }
  const from = parseDecimalNumber(minimum);
  // Tests the text and not its value, so the "0" in "{0,0}" still counts as a maximum.
  const to = maximum ? parseDecimalNumber(maximum) : unbounded;
  // An infinite `from` can only come from overflow, but an infinite `to` is normal unless digits
  // were written for it.
  const overflows = from === unbounded || (!!maximum && to === unbounded);
  return checkBounds(from, maximum === undefined ? from : to, maxValue, overflows);
}

function checkBounds(
  from: number,
  to: number,
  maxValue: number,
  overflows = false,
): QuantifierBounds {
  // Size is reported ahead of order: with a maximum of 1000, "{2000,5}" is too large, while
  // "{5,3}" is out of order. Overflow counts only where there is a finite maximum.
  const isTooLarge =
    (Number.isFinite(maxValue) && overflows) || exceedsQuantifierMax(from, to, maxValue);
  const isOutOfOrder = from > to;
  return {
    from,
    to,
    error: isTooLarge
      ? ParserErrorCode.QUANTIFIER_TOO_LARGE
      : isOutOfOrder
        ? ParserErrorCode.QUANTIFIER_RANGE_OUT_OF_ORDER
        : undefined,
  };
}

/** The token that a quantifier after the given one repeats: a whole group or class for its closing token. */
function getQuantifierTarget(token: Token | undefined): Token | undefined {
  // A closing token without a linked opening one stands for itself.
  if (token?.type === "group" && token.isClosing) return token.openGroup ?? token;
  if (token?.type === "char-class") return token.openClass ?? token;
  return token;
}

/**
 * Looks at the token directly before, not at the resolved target. The order of the checks decides
 * the code: an opening group is tested before `quantifiable` so that it gets its own error.
 */
function findTargetError(previous: Token | undefined): ParserErrorCode | undefined {
  if (!previous) return ParserErrorCode.QUANTIFIER_TARGET_MISSING;
  if (previous.error !== undefined) return ParserErrorCode.QUANTIFIER_TARGET_INVALID;
  if (previous.type === "group" && !previous.isClosing) {
    return ParserErrorCode.QUANTIFIER_AFTER_GROUP_OPEN;
  }
  return previous.quantifiable ? undefined : ParserErrorCode.QUANTIFIER_TARGET_NOT_QUANTIFIABLE;
}

/** "?" turns laziness round; "+" makes possessive. */
function modifyBehavior(
  behavior: QuantifierToken["behavior"],
  modifier: string,
): QuantifierToken["behavior"] {
  if (modifier === "+") return "possessive";
  // With lazy as the default, "?" therefore gives "normal".
  return behavior === "lazy" ? "normal" : "lazy";
}

/** Builds a quantifier and binds it to the token before it, unless it has an error. */
export function createQuantifierToken(
  context: TokenContext,
  options: ExtraFields<"quantifier"> = {},
): TokenResult<QuantifierToken> {
  const { defaultLazy = false, maxValue = unbounded } = options;
  // The dot demands a character before the modifier, so a lone "?" is a quantifier without one,
  // while "??" has the modifier "?".
  const modifier = /.([?+])$/s.exec(context.string)?.[1];
  const previous = context.state.context.prevLogical;
  const target = getQuantifierTarget(previous);
  const bounds = readQuantifierBounds(context, maxValue);
  const targetError = findTargetError(previous);
  // An error passed in by the caller wins, then one of the target, then one of the bounds.
  const error = options.error ?? targetError ?? bounds.error;
  const behavior = defaultLazy ? "lazy" : "normal";
  // `options` is spread late so that a caller can replace the computed fields, and `error` comes
  // after it so that the combined error stands. The quantifier's own length is 0 because
  // repetition is counted in the target's length. A modifier behind a quantifier with a bad target
  // leaves the behavior at its default.
  const result = makeTokenResult("quantifier", context, {
    from: bounds.from,
    to: bounds.to,
    matchLength: 0,
    defaultLazy,
    quantifiedToken: error === undefined ? target : undefined,
    maxValue,
    behavior: modifier && targetError === undefined ? modifyBehavior(behavior, modifier) : behavior,
    acceptsQuantifierModifier: modifier === undefined,
    modifierToken: undefined,
    multiplierTokens: [],
    ...options,
    error,
  });
  if (error === undefined && previous && target) attachQuantifier(result.token, previous, target);
  return result;
}

function attachQuantifier(quantifier: QuantifierToken, previous: Token, target: Token): void {
  // For a group, `previous` is the closing token and `target` the opening one, so both get the
  // quantifier. This has to come before the length calls below, which receive the target but no
  // bounds.
  previous.quantifier = quantifier;
  target.quantifier = quantifier;
  // Types with a dynamic length are left out: their length is not set here.
  if (!isDynamicLengthType(target.type)) {
    const length = {
      min: target.minMatchLength,
      max: target.maxMatchLength,
      isStructurallyLimited: target.isStructurallyLimited,
    };
    setMatchLength(
      target,
      target.type === "text" && target.kind === "quoted-literals"
        ? quotedLiteralMatchLength(target)
        : applyQuantifierToLength(length, target),
    );
  }
  relateTokens(previous, quantifier);
}

/** Builds a modifier that stands apart from its quantifier, behind ignored text or a comment. */
function createQuantifierModifierToken(
  context: TokenContext,
): TokenResult<QuantifierModifierToken> {
  const { context: parserContext } = context.state;
  const quantifier = parserContext.prevLogical;
  // The condition in `quantifierModifierTokenizer` already ensures this, so the throw is reached
  // only when the function is used without that condition.
  if (quantifier?.type !== "quantifier") {
    throw new Error(`Token '${quantifier?.type}' is invalid as modifier target`);
  }
  if (context.string !== "?" && context.string !== "+") {
    throw new Error(`Unknown quantifier modifier '${context.string}'`);
  }
  // Changes the quantifier token that already exists; a "?" behind a comment turns a normal one
  // lazy.
  quantifier.behavior = modifyBehavior(quantifier.behavior, context.string);
  const result = makeTokenResult("quantifier-modifier", context, {
    modifiedToken: quantifier,
    matchLength: 0,
    error: quantifier.error,
  });
  // The quantifier, not its modifier, stays the previous logical token for whatever comes next.
  parserContext.prevLogical = quantifier;
  quantifier.modifierToken = result.token;
  // Makes the tokenizer's condition refuse a second modifier.
  quantifier.acceptsQuantifierModifier = false;
  return result;
}

interface QuantifierModifierOptions {
  supportsLazy?: boolean;
  supportsPossessive?: boolean;
}

function listModifiers({ supportsLazy, supportsPossessive }: QuantifierModifierOptions): string[] {
  return [...(supportsLazy ? ["?"] : []), ...(supportsPossessive ? ["+"] : [])];
}

/** Reads "*", "+", "?" and bounds in braces, with one of the modifiers directly behind. */
export function repetitionTokenizer(
  type: "quantifier" | "quantifier-multiplier",
  createToken: TokenFunction,
  options: BraceQuantifierOptions,
  modifiers: ReadonlySet<string> = new Set(),
): TokenizerDefinition {
  // One form for each mark, all sharing the token function that the braces use.
  const marks = fixedFormsTokenizer(
    ["*", "+", "?"].map((mark) => ({
      syntax: { type, template: [templateLiteral(mark)] },
      createToken,
    })),
  );
  const braces = braceSyntax(type, "{", "}", options);
  const readBraces = braceReader(braces, createToken);
  return {
    syntax: [...marks.syntax, braces],
    preflight: outsideCharClass,
    tokenizer(scanner, state) {
      const match = marks.tokenizer(scanner, state) ?? readBraces(scanner, state);
      // Takes at most one modifier, and only one the flavour supports; with the default empty set
      // it takes none. `createQuantifierToken` later finds it at the end of the token's text.
      if (match) scanner.eatOneOf(modifiers);
      return match;
    },
  };
}

/** Reads a quantifier with the modifier that follows it directly. */
export function quantifierTokenizer({
  tokenFn = createQuantifierToken,
  ...options
}: BraceQuantifierOptions &
  QuantifierModifierOptions & { tokenFn?: TokenFunction } = {}): TokenizerDefinition {
  const quantifierModifiers = listModifiers(options);
  return {
    ...repetitionTokenizer("quantifier", tokenFn, options, new Set(quantifierModifiers)),
    quantifierModifiers,
  };
}

/** Reads a modifier with ignored text or comments between it and its quantifier. */
export function quantifierModifierTokenizer(
  options: QuantifierModifierOptions,
): TokenizerDefinition {
  // The condition also refuses a modifier when the quantifier had one directly behind it, because
  // `createQuantifierToken` then sets `acceptsQuantifierModifier` to false.
  return fixedFormsTokenizer(
    listModifiers(options).map((modifier) => ({
      syntax: { type: "quantifier-modifier", template: [templateLiteral(modifier)] },
      createToken: createQuantifierModifierToken,
    })),
    ({ context: { prevLogical } }) =>
      prevLogical?.type === "quantifier" && prevLogical.acceptsQuantifierModifier,
  );
}
