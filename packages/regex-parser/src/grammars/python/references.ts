/*
 * Applies Python's rules to numeric and named references and to conditionals. Both kinds of
 * reference share one path: the target group is checked as soon as the token is built, and the
 * width is left to the lookbehind check. Conditionals are checked after the pass instead, when
 * groups further on in the pattern can be found too. That check therefore compares positions to
 * learn whether a group was closed in time.
 */
import {
  createNamedBackreferenceToken,
  createNumericBackreferenceToken,
} from "../../families/backreferences/index.ts";
import { checkAfterPass, withLookbehindCheck } from "../../families/checks.ts";
import { createBackreferenceConditionalToken } from "../../families/conditionals/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { ParserState } from "../../frame/state.ts";
import type { TokenContext } from "../../frame/templates.ts";
import {
  type BackreferenceToken,
  findSubpatternToken,
  type GroupToken,
  isLookbehind,
  isWithinEnclosingLookbehind,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";

export function createPythonNumericReferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  return withPythonRules(createNumericBackreferenceToken(context), context);
}

export function createPythonNamedReferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  return withPythonRules(createNamedBackreferenceToken(context), context);
}

/** A reference needs a group that has been closed, and outside the lookbehinds around the reference. */
function withPythonRules(
  result: TokenResult<BackreferenceToken>,
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  const { token } = result;
  if (token.reference !== undefined) {
    const group = findSubpatternToken(context.state, token.reference);
    // This covers a group not met so far as well as one still open, such as the reference inside
    // "(a\1)".
    if (!group?.closeGroup) {
      setTokenError(token, ParserErrorCode.PYTHON_BACKREFERENCE_TARGET_NOT_CLOSED);
    } else if (!isTooDeep(token) && isWithinEnclosingLookbehind(token, group)) {
      setTokenError(token, ParserErrorCode.PYTHON_BACKREFERENCE_LOOKBEHIND_SAME_ASSERTION);
    }
  }
  return withLookbehindCheck(result, context, checkPythonReferenceWidth);
}

/** Whether the pattern is wrong anyway; to search thousands of levels for each reference would take seconds. */
function isTooDeep({ parent }: BackreferenceToken): boolean {
  // A single ancestor is looked at, so the test costs the same at any depth.
  return parent?.parent?.error === ParserErrorCode.GROUP_NESTING_TOO_DEEP;
}

function checkPythonReferenceWidth(token: BackreferenceToken): void {
  // An existing error is tested first, which avoids computing the length for nothing. In
  // "(a*)(?<=\1)" the group has no fixed length, so neither has the reference.
  if (!token.error && token.matchLength === undefined) {
    setTokenError(token, ParserErrorCode.REFERENCE_LOOKBEHIND_VARIABLE_WIDTH);
  }
}

/** Opens a conditional on a group; inside a lookbehind that group must have been closed before it. */
export function createPythonConditionalToken(context: TokenContext): TokenResult<GroupToken> {
  // The stack has to be read now, while it still shows what surrounds the conditional; the check
  // below runs after the pass and gets the answer as an argument.
  const isInLookbehind = context.state.tables.assertionScopeStack.some(isLookbehind);
  return checkAfterPass(createBackreferenceConditionalToken(context), (conditional, state) =>
    checkPythonConditionalReference(conditional, state, isInLookbehind),
  );
}

function checkPythonConditionalReference(
  conditional: GroupToken,
  state: ParserState,
  isInLookbehind: boolean,
): void {
  const group = findSubpatternToken(state, conditional.reference);
  if (!group || conditional.error) return;
  // A group that was never closed ends at infinity, and so can't count as closed before the
  // conditional.
  const groupEnd = group.closeGroup?.position.end ?? Number.POSITIVE_INFINITY;
  const isClosedBefore = groupEnd <= conditional.position.start;
  // A name must refer to a closed group anywhere in the pattern, whereas a number may point
  // forward outside a lookbehind. In "(?(n)a|b)(?P<n>x)" the conditional starts at 0 and the group
  // ends after it, so the name is an error.
  if (conditional.referenceType === "name" && !isClosedBefore) {
    setTokenError(conditional, ParserErrorCode.PYTHON_CONDITIONAL_FORWARD_REFERENCE);
  } else if (
    isInLookbehind &&
    (!isClosedBefore || isWithinEnclosingLookbehind(conditional, group))
  ) {
    // In "(?<=(x)(?(1)a|b))" group 1 is closed in time, but it lies within the same lookbehind,
    // which is enough for this error.
    setTokenError(conditional, ParserErrorCode.PYTHON_CONDITIONAL_LOOKBEHIND_REFERENCE);
  }
}
