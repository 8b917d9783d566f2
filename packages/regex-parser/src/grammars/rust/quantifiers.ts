/*
 * Builds Rust's quantifiers, where one quantifier may follow another and then multiplies it. The
 * first becomes a `quantifier` token; those behind it become `quantifier-multiplier` tokens, which
 * hold both their own bounds and the running product of the chain. Every multiplier points to the
 * first quantifier, the head, which collects them in order in `multiplierTokens`. The product is
 * checked against the head's maximum, so a chain can be too large though its parts are not.
 */
import {
  createQuantifierToken,
  exceedsQuantifierMax,
  quantifierModifierTokenizer,
  readQuantifierBounds,
  repetitionTokenizer,
} from "../../families/quantifiers.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  outsideCharClass,
  type TokenContext,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import {
  makeTokenResult,
  type QuantifierMultiplierToken,
  type QuantifierToken,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";

const MAX_REPETITIONS = 65_535;

export function createRustQuantifierToken(context: TokenContext): TokenResult<QuantifierToken> {
  return createQuantifierToken(context, {
    maxValue: MAX_REPETITIONS,
    defaultLazy: context.state.flags.current.includes("U"),
  });
}

/** Reads "?" behind ignored text: it makes bounds in braces lazy, but repeats another quantifier. */
export function rustQuantifierModifierTokenizer(): TokenizerDefinition {
  const { preflight, ...definition } = quantifierModifierTokenizer({ supportsLazy: true });
  return {
    ...definition,
    preflight: (state) =>
      preflight?.(state) !== false && state.context.prevLogical?.string.startsWith("{") === true,
  };
}

function isRepetition(
  token: Token | undefined,
): token is QuantifierToken | QuantifierMultiplierToken {
  return token?.type === "quantifier" || token?.type === "quantifier-multiplier";
}

/** Reads a quantifier that repeats what a quantifier before it repeats, as in `a{2}{3}`. */
export function quantifierMultiplierTokenizer(): TokenizerDefinition {
  return {
    ...repetitionTokenizer("quantifier-multiplier", createQuantifierMultiplierToken, {}),
    preflight: (state) => outsideCharClass(state) && isRepetition(state.context.prevLogical),
  };
}

/** The product of two bounds; nothing repeated without end is still nothing. */
function multiplyBounds(a: number, b: number): number {
  // `0 * Infinity` is NaN in JavaScript, so zero is handled first: `a{0}*` gives 0 to 0.
  return a === 0 || b === 0 ? 0 : a * b;
}

function createQuantifierMultiplierToken(
  context: TokenContext,
): TokenResult<QuantifierMultiplierToken> {
  const previous = context.state.context.prevLogical;
  if (!isRepetition(previous)) {
    throw new Error(`Attempting to quantify wrong token: ${previous?.type}`);
  }
  const isFirst = previous.type === "quantifier";
  const head = isFirst ? previous : previous.multipliedToken;
  const { from, to, error } = readQuantifierBounds(context, previous.maxValue);
  // In `a{2,3}+{4}` the "+" turns 2 to 3 into 2 to Infinity, and `{4}` goes on from that product,
  // not from the head, to reach 8 to Infinity.
  const derivedFrom = multiplyBounds(isFirst ? previous.from : previous.derivedFrom, from);
  const derivedTo = multiplyBounds(isFirst ? previous.to : previous.derivedTo, to);
  // `a{300}{300}` fails here with 90,000. This error ranks last, behind one on the previous token
  // and one in these bounds, so the `{3,1}` of `a{2}{3,1}` is reported as out of order.
  const productError = exceedsQuantifierMax(derivedFrom, derivedTo, head.maxValue)
    ? ParserErrorCode.QUANTIFIER_TOO_LARGE
    : undefined;
  const result = makeTokenResult("quantifier-multiplier", context, {
    from,
    to,
    derivedFrom,
    derivedTo,
    maxValue: previous.maxValue,
    multipliedToken: head,
    matchLength: 0,
    error: previous.error ?? error ?? productError,
  });
  head.multiplierTokens.push(result.token);
  head.acceptsQuantifierModifier = false;
  return result;
}
