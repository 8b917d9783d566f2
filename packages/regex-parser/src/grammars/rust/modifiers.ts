/*
 * Builds the tokens of inline modifiers and modifier groups with the shared builders but allows no
 * flag twice, so `(?i-i)`, with "i" on both sides of the minus, gets a duplicate-flag error.
 */
import {
  createInlineModifierToken,
  createModifierGroupToken,
} from "../../families/modifiers/index.ts";
import type { TokenContext } from "../../frame/templates.ts";
import type { GroupToken, InlineModifierToken, TokenResult } from "../../frame/tokens.ts";

export function createRustInlineModifierToken(
  context: TokenContext,
): TokenResult<InlineModifierToken> {
  return createInlineModifierToken(context, { allowDuplicates: false });
}

export function createRustModifierGroupToken(context: TokenContext): TokenResult<GroupToken> {
  return createModifierGroupToken(context, { allowDuplicates: false });
}
