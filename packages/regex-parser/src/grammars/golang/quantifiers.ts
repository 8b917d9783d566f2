import { checkAfterPass } from "../../families/checks.ts";
import { createQuantifierToken, quantifierTokenizer } from "../../families/quantifiers.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { TokenContext, TokenizerDefinition } from "../../frame/templates.ts";
import {
  type ContainerToken,
  type QuantifierToken,
  setTokenError,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";

/** The most often that a part of a pattern may be repeated, by its own quantifier and those around it together. */
const MAX_REPETITIONS = 1000;

/** Reads quantifiers; bounds with a zero in front are plain text. */
export function golangQuantifierTokenizer(): TokenizerDefinition {
  const definition = quantifierTokenizer({
    supportsLazy: true,
    tokenFn: createGolangQuantifierToken,
  });
  return {
    ...definition,
    tokenizer: (scanner, state) =>
      scanner.match(/\{(?:\d*,)?0\d/y, false) ? undefined : definition.tokenizer(scanner, state),
  };
}

function createGolangQuantifierToken(context: TokenContext): TokenResult<QuantifierToken> {
  return checkAfterPass(
    createQuantifierToken(context, {
      maxValue: MAX_REPETITIONS,
      defaultLazy: context.state.flags.current.includes("U"),
    }),
    checkGoRepetitionProduct,
  );
}

/** After the pass, when every group has its quantifier. */
function checkGoRepetitionProduct(token: QuantifierToken): void {
  if (token.error) return;
  if (countRepetitions(token) * countRepetitionsAround(token) > MAX_REPETITIONS) {
    setTokenError(token, ParserErrorCode.QUANTIFIER_TOO_LARGE);
  }
}

/** How many copies of its target a quantifier stands for: at least one, and without an upper bound the last one loops. */
function countRepetitions({ from, to }: QuantifierToken): number {
  return Math.max(Number.isFinite(to) ? to : from, 1);
}

/** How often a container's content is repeated, so that deep nesting is not climbed again for every quantifier. */
const knownCounts = new WeakMap<ContainerToken, number>();

/** How often the quantifiers of the groups around a token repeat it together. */
function countRepetitionsAround(token: Token): number {
  const uncounted: ContainerToken[] = [];
  let { parent } = token;
  while (parent && !knownCounts.has(parent)) {
    uncounted.push(parent);
    parent = parent.parent;
  }
  let count = parent ? (knownCounts.get(parent) ?? 1) : 1;
  for (const container of uncounted.reverse()) {
    if (container.quantifier) count *= countRepetitions(container.quantifier);
    knownCounts.set(container, count);
  }
  return count;
}
