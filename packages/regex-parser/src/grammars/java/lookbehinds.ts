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

/** After the pass: every alternative must have a greatest length. */
function checkJavaLookbehindWidth(lookbehind: GroupToken): void {
  const isLimited = (length: number | undefined) => length !== undefined && Number.isFinite(length);
  if (!(lookbehind.children ?? []).every(({ maxMatchLength }) => isLimited(maxMatchLength))) {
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
  const { quantifiedToken: target, string, to } = quantifier;
  if (to === Number.POSITIVE_INFINITY) {
    setTokenError(quantifier, ParserErrorCode.JAVA_QUANTIFIER_LOOKBEHIND_UNBOUNDED);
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
