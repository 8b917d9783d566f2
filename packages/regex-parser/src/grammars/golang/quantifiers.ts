import { checkAfterPass } from "../../families/after-pass.ts";
import { createQuantifierToken } from "../../families/quantifiers.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { TokenContext } from "../../frame/templates.ts";
import { type QuantifierToken, setTokenError, type TokenResult } from "../../frame/tokens.ts";

/** The most often that a part of a pattern may be repeated, by its own quantifier and those around it together. */
const maxRepetitions = 1000;

export function createGoQuantifierToken(context: TokenContext): TokenResult<QuantifierToken> {
  return checkAfterPass(
    createQuantifierToken(context, {
      maxValue: maxRepetitions,
      defaultLazy: context.state.flags.current.includes("U"),
    }),
    checkGoRepetitionProduct,
  );
}

/** After the pass, when every group has its quantifier. */
function checkGoRepetitionProduct(token: QuantifierToken): void {
  if (token.error) return;
  let product = countRepetitions(token);
  for (let { parent } = token; parent && product <= maxRepetitions; parent = parent.parent) {
    if (parent.quantifier) product *= countRepetitions(parent.quantifier);
  }
  if (product > maxRepetitions) setTokenError(token, ParserErrorCode.QUANTIFIER_TOO_LARGE);
}

/** How many copies of its target a quantifier stands for: at least one, and without an upper bound the last one loops. */
function countRepetitions({ from, to }: QuantifierToken): number {
  return Math.max(Number.isFinite(to) ? to : from, 1);
}
