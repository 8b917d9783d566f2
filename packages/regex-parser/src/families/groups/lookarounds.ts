import { allowsQuantifiedLookaround } from "../../frame/flavors.ts";
import {
  matchLongestTemplate,
  outsideCharClass,
  type SyntaxTemplate,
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
import { createGroupToken, groupTemplate } from "./opener.ts";

/** Opens a lookahead or lookbehind; a conditional that waits for its condition takes it. */
export function createLookaroundToken(
  kind: LookaroundKind,
  context: TokenContext,
  fields: ExtraFields<"group"> = {},
): TokenResult<GroupToken> {
  const { state } = context;
  const { prevLogical: conditional, expectingCondition: isCondition } = state.context;
  const result = createGroupToken(kind, context, {
    quantifiable: !isCondition && allowsQuantifiedLookaround(state.env.flavor),
    matchLength: 0,
    ...fields,
    error: fields.error ?? backtrackingError(state),
    isCondition,
  });

  state.tables.assertionScopeStack.push(result.token);
  state.context.hasActiveLookbehind = isLookbehind(result.token);
  state.context.insideAssertion = true;
  if (isCondition) {
    if (!isGroupToken(conditional) || conditional.conditionType !== "lookaround") {
      throw new Error("Conditional is missing or invalid conditional");
    }
    conditional.condition = result.token;
    state.context.expectingCondition = false;
  }
  return result;
}

type LookaroundTemplate = SyntaxTemplate<"group"> & { kind: LookaroundKind };

function lookaroundTokenizer(
  syntax: readonly LookaroundTemplate[],
  tokenFunctions: Partial<Record<LookaroundKind, TokenFunction>> = {},
): TokenizerDefinition {
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer: (scanner) => {
      const form = matchLongestTemplate(scanner, syntax);
      if (!form) return undefined;
      const createToken =
        tokenFunctions[form.kind] ??
        ((context: TokenContext) => createLookaroundToken(form.kind, context));
      return { syntax: form, isComplete: true, createToken };
    },
  };
}

export function lookaheadTokenizer(): TokenizerDefinition {
  return lookaroundTokenizer([
    groupTemplate("positive-lookahead", "(?="),
    groupTemplate("negative-lookahead", "(?!"),
  ]);
}

/** The token functions are where a flavour adds its rules on a lookbehind's width. */
export function lookbehindTokenizer(
  options: { positiveTokenFn?: TokenFunction; negativeTokenFn?: TokenFunction } = {},
): TokenizerDefinition {
  const definition = lookaroundTokenizer(
    [groupTemplate("positive-lookbehind", "(?<="), groupTemplate("negative-lookbehind", "(?<!")],
    {
      "positive-lookbehind": options.positiveTokenFn,
      "negative-lookbehind": options.negativeTokenFn,
    },
  );
  return {
    ...definition,
    // Only JavaScript has this switch: some of its engines lack lookbehinds.
    preflight: (state) => outsideCharClass(state) && state.env.featureFlags.lookbehind !== false,
  };
}
