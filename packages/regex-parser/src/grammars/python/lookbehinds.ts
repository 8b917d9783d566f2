import { checkAfterPass } from "../../families/checks.ts";
import { createLookaroundToken } from "../../families/groups/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { TokenContext } from "../../frame/templates.ts";
import {
  type GroupToken,
  type LookaroundKind,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";

/** Opens a lookbehind, whose alternatives must all have one and the same fixed width. */
export function createPythonLookbehindToken(
  kind: LookaroundKind,
  context: TokenContext,
): TokenResult<GroupToken> {
  return checkAfterPass(createLookaroundToken(kind, context), checkPythonLookbehindWidth);
}

function checkPythonLookbehindWidth(lookbehind: GroupToken): void {
  // Lengths are costly to compute, and the first error stays anyway.
  if (lookbehind.error) return;
  const [first, ...others] = lookbehind.children ?? [];
  const width = first?.matchLength;
  if (width === undefined || others.some(({ matchLength }) => matchLength !== width)) {
    setTokenError(lookbehind, ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH);
  }
}
