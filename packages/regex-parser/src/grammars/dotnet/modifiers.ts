import { createInlineModifierToken, type ModifierOptions } from "../../families/modifiers/index.ts";
import { inlineModifiers } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { TokenContext } from "../../frame/templates.ts";
import type { InlineModifierToken, TokenResult } from "../../frame/tokens.ts";

/** What modifiers and modifier groups may hold: flags and hyphens in any mixture. */
export const dotnetModifierOptions: ModifierOptions = {
  flags: inlineModifiers.dotnet,
  allowFlagRemoval: true,
  allowLoneHyphen: true,
  allowDanglingHyphen: true,
  allowMultipleHyphens: true,
};

/** Builds an inline modifier, which can't stand directly in a branch of a conditional. */
export function createDotnetInlineModifierToken(
  context: TokenContext,
): TokenResult<InlineModifierToken> {
  const group = context.state.tables.parentStack.at(-1)?.parent;
  const isInBranch = group?.type === "group" && group.kind === "conditional";
  return createInlineModifierToken(context, {
    allowDuplicates: true,
    error: isInBranch ? ParserErrorCode.DOTNET_MODIFIER_CONDITIONAL_ROOT_NOT_ALLOWED : undefined,
  });
}
