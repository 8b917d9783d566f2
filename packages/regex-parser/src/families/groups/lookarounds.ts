/*
 * Opens the four basic lookarounds and keeps the state that tells later tokens they stand inside
 * an assertion. The tokenizers pair each fixed opening text with a kind, and
 * `createLookaroundToken` builds the group through `createGroupToken` before it enters the new
 * scope. The matching close pops that scope again.
 */
import { allowsQuantifiedLookaround } from "../../frame/flavors.ts";
import {
  outsideCharClass,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import {
  type ExtraFields,
  type GroupToken,
  isGroupToken,
  isLookbehind,
  type LookaroundKind,
  type TokenResult,
} from "../../frame/tokens.ts";
import { backtrackingError } from "../backtracking.ts";
import { type FixedForm, fixedFormsTokenizer } from "../fixed-texts.ts";
import { createGroupToken, groupTemplate } from "./opener.ts";

/** Opens a lookahead or lookbehind; a conditional that waits for its condition takes it. */
export function createLookaroundToken(
  kind: LookaroundKind,
  context: TokenContext,
  fields: ExtraFields<"group"> = {},
): TokenResult<GroupToken> {
  const { state } = context;
  // Both are read before the token is built, because building one moves `prevLogical` on and the
  // waiting conditional would be lost.
  const { prevLogical: conditional, expectingCondition: isCondition } = state.context;
  // A caller's fields can replace `quantifiable` and `matchLength`, but not `isCondition`, which
  // stands after the spread. The backtracking error applies when the caller brings none.
  const result = createGroupToken(kind, context, {
    quantifiable: !isCondition && allowsQuantifiedLookaround(state.env.flavor),
    matchLength: 0,
    ...fields,
    error: fields.error ?? backtrackingError(state),
    isCondition,
  });

  // The scope changes after the token is built, so the opener's snapshot still holds the outer
  // values that its close puts back.
  state.tables.assertionScopeStack.push(result.token);
  state.context.hasActiveLookbehind = isLookbehind(result.token);
  state.context.insideAssertion = true;
  if (isCondition) {
    // A condition is expected just after a conditional of the lookaround type, so a mismatch is a
    // fault in the parser's state and not an error in the pattern.
    if (!isGroupToken(conditional) || conditional.conditionType !== "lookaround") {
      throw new Error("Conditional is missing or invalid conditional");
    }
    conditional.condition = result.token;
    state.context.expectingCondition = false;
  }
  return result;
}

function lookaroundForm(
  kind: LookaroundKind,
  open: string,
  createToken?: TokenFunction,
): FixedForm {
  return {
    syntax: groupTemplate(kind, open),
    createToken: createToken ?? ((context) => createLookaroundToken(kind, context)),
  };
}

export function lookaheadTokenizer(): TokenizerDefinition {
  return fixedFormsTokenizer(
    [lookaroundForm("positive-lookahead", "(?="), lookaroundForm("negative-lookahead", "(?!")],
    outsideCharClass,
  );
}

/** The token functions are where a flavour adds its rules on a lookbehind's width. */
export function lookbehindTokenizer(
  options: { positiveTokenFn?: TokenFunction; negativeTokenFn?: TokenFunction } = {},
): TokenizerDefinition {
  // An unset switch leaves lookbehinds on; it takes an explicit false to turn them off.
  return fixedFormsTokenizer(
    [
      lookaroundForm("positive-lookbehind", "(?<=", options.positiveTokenFn),
      lookaroundForm("negative-lookbehind", "(?<!", options.negativeTokenFn),
    ],
    // Only JavaScript has this switch: some of its engines lack lookbehinds.
    (state) => outsideCharClass(state) && state.env.featureFlags.lookbehind !== false,
  );
}
