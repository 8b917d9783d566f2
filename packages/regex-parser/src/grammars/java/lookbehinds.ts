import { checkAfterPass, withLookbehindCheck } from "../../families/checks.ts";
import { createLookaroundToken } from "../../families/groups/index.ts";
import { createQuantifierToken } from "../../families/quantifiers.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { TokenContext } from "../../frame/templates.ts";
import {
  type GroupToken,
  isLookaround,
  type QuantifierToken,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";

const MAX_QUANTIFIER_BOUND = 65_535;

export function createJavaLookbehindToken(context: TokenContext): TokenResult<GroupToken> {
  const kind = context.string === "(?<!" ? "negative-lookbehind" : "positive-lookbehind";
  return checkAfterPass(createLookaroundToken(kind, context), checkJavaLookbehindWidth);
}

/** After the pass: the length of every alternative must be known; quantifiers without a bound are judged one by one. */
function checkJavaLookbehindWidth(lookbehind: GroupToken): void {
  if (lookbehind.children?.some(({ maxMatchLength }) => maxMatchLength === undefined)) {
    setTokenError(lookbehind, ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH);
  }
}

export function createJavaQuantifierToken(context: TokenContext): TokenResult<QuantifierToken> {
  return withLookbehindCheck(
    createQuantifierToken(context, { maxValue: MAX_QUANTIFIER_BOUND }),
    context,
    checkJavaQuantifierInLookbehind,
  );
}

function checkJavaQuantifierInLookbehind(quantifier: QuantifierToken): void {
  const { quantifiedToken: target, string, to, behavior } = quantifier;
  if (to === Number.POSITIVE_INFINITY) {
    // The engine gives a greatest length to a single character that is repeated greedily, and to nothing else.
    if (target?.type === "group" || behavior !== "normal") {
      setTokenError(quantifier, ParserErrorCode.JAVA_QUANTIFIER_LOOKBEHIND_UNBOUNDED);
    }
    return;
  }
  if (target?.type !== "group" || isLookaround(target) || string.startsWith("?")) return;
  // The engine steps over an atomic group as a whole, so its alternatives may differ in length.
  if (target.kind === "atomic") return;
  const [first, ...others] = target.children ?? [];
  if (others.length > 0 || first?.matchLength === undefined) {
    setTokenError(quantifier, ParserErrorCode.JAVA_QUANTIFIER_LOOKBEHIND_GROUP_INVALID);
  }
}
