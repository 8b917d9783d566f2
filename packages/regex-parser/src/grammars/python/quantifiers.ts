/*
 * Builds Python's quantifier tokens, limits their bounds and reports those that leave a
 * surrounding lookbehind without a fixed width. It also turns "{,}" into an error token outside
 * classes.
 */
import { withLookbehindCheck } from "../../families/checks.ts";
import { createErrorToken } from "../../families/escapes/index.ts";
import { fixedTextsTokenizer } from "../../families/fixed-texts.ts";
import { createQuantifierToken } from "../../families/quantifiers.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  outsideCharClass,
  type TokenContext,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import {
  type GroupToken,
  type QuantifierToken,
  setTokenError,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";

/**
 * The greatest bound accepted: "a{4294967295}" is one above it and is reported as too large.
 */
const MAX_QUANTIFIER_BOUND = 4_294_967_294;

export function createPythonQuantifierToken(context: TokenContext): TokenResult<QuantifierToken> {
  const result = createQuantifierToken(context, { maxValue: MAX_QUANTIFIER_BOUND });
  return withLookbehindCheck(result, context, checkPythonQuantifierInLookbehind);
}

/** Reports a repetition that gives the lookbehind around it no fixed width. */
function checkPythonQuantifierInLookbehind(
  quantifier: QuantifierToken,
  lookbehind: GroupToken,
): void {
  const { from, to, quantifiedToken } = quantifier;
  // Equal bounds, as in "a{3}", add no variation of their own. Unequal ones are harmless as well
  // when the quantified token still has a known length, so both cases end here.
  if (from === to || !quantifiedToken || quantifiedToken.matchLength !== undefined) return;
  let container: Token | undefined = quantifier.parent;
  // The walk climbs from the quantifier to the lookbehind. In "(?<=a+)" it meets no container of
  // known length and the error is set; in "(?<=(?:a+){0})" the group has a known length of 0,
  // which ends the check early.
  while (container && container !== lookbehind) {
    // A group that is repeated no times has a fixed width, whatever it holds.
    if (container.matchLength !== undefined) return;
    container = container.parent;
  }
  setTokenError(quantifier, ParserErrorCode.QUANTIFIER_LOOKBEHIND_VARIABLE_WIDTH);
}

/** Reports "{,}", which is no quantifier here. */
export function pythonEmptyBraceQuantifierTokenizer(): TokenizerDefinition {
  return fixedTextsTokenizer(
    ["{,}"],
    (context) => createErrorToken("disallowed-sequence", context),
    outsideCharClass,
  );
}
