/*
 * Ends a group at ")": it takes the finished alternative and its group off the parent stack, winds
 * back the scope the opener set up and links the two tokens. Flags, line terminators and assertion
 * state come back from the snapshot in the opener's `stateData`. Counters and the assertion stack
 * are wound back by kind, through `scopeEnds`, so a kind that pushes or counts something on
 * opening needs a matching entry there.
 */
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { ParserState } from "../../frame/state.ts";
import {
  outsideCharClass,
  type TokenContext,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import {
  type GroupKind,
  type GroupToken,
  isGroupToken,
  makeKindedTokenResult,
  relateTokens,
  type TokenResult,
} from "../../frame/tokens.ts";
import { fixedTextsTokenizer } from "../fixed-texts.ts";
import { endBranchReset } from "./branch-reset.ts";

type ScopeEnd = (opener: GroupToken, state: ParserState) => void;

/**
 * Mirrors `createLookaroundToken`, which pushed the scope. `conditionDepth` drops here just for a
 * lookaround that serves as a conditional's condition.
 */
const endLookaround: ScopeEnd = (opener, { context, tables }) => {
  tables.assertionScopeStack.pop();
  if (opener.isCondition) context.conditionDepth -= 1;
};

/** What the close does for a group's kind, besides what it does for every group. */
const scopeEnds: Partial<Record<GroupKind, ScopeEnd>> = {
  "positive-lookahead": endLookaround,
  "negative-lookahead": endLookaround,
  "non-atomic-positive-lookahead": endLookaround,
  "positive-lookbehind": endLookaround,
  "negative-lookbehind": endLookaround,
  "non-atomic-positive-lookbehind": endLookaround,
  "branch-reset": endBranchReset,
  "define-structure": (_opener, { context, tables }) => {
    // The pop has to come before the search, or the closing group would find itself. After the
    // inner close in "(?(DEFINE)(a)(?(DEFINE)(b))(c))" the outer scope is still stacked, so "(c)"
    // is recorded as defined too.
    tables.assertionScopeStack.pop();
    // One DEFINE group can stand inside another.
    context.inDEFINE = tables.assertionScopeStack.some(({ kind }) => kind === "define-structure");
  },
  "scan-substring": (_opener, { tables }) => {
    tables.assertionScopeStack.pop();
  },
  conditional: (opener, { context }) => {
    // Normally the condition's own close lowers `conditionDepth`. If no lookaround was ever
    // attached, that never happened, so the conditional does it.
    if (opener.conditionType === "lookaround" && !opener.condition) context.conditionDepth -= 1;
    context.conditionalDepth -= 1;
  },
  "subst-conditional": (_opener, { context }) => {
    context.conditionalDepth -= 1;
  },
};

/** Puts back what held before the group: inline modifiers and assertions inside it end with it. */
function restoreOuterScope({ stateData }: GroupToken, state: ParserState): void {
  state.flags.current = stateData.flags.current;
  state.unicode = stateData.unicode;
  state.tables.lineTerminators = stateData.tables.lineTerminators;
  state.context.hasActiveLookbehind = stateData.context.hasActiveLookbehind;
  state.context.insideAssertion = stateData.context.insideAssertion;
}

/** Closes the innermost group; a ")" without one is an error. */
export function createGroupCloseToken(context: TokenContext): TokenResult<GroupToken> {
  const { state } = context;
  const { parentStack } = state.tables;
  // The top entry is the open alternative, and the group lies beneath it. For a stray ")" at the
  // top level this removes the pattern's own alternative, so what follows has no parent until the
  // next "|".
  parentStack.pop();
  const opener = parentStack.at(-1);
  if (!isGroupToken(opener)) {
    return makeKindedTokenResult("group", "unmatched", context, {
      error: ParserErrorCode.GROUP_CLOSING_PARENTHESIS_UNMATCHED,
    });
  }

  restoreOuterScope(opener, state);
  scopeEnds[opener.kind]?.(opener, state);
  parentStack.pop();
  state.context.groupDepth -= 1;
  // A quantifier follows the closer, so the closer needs the opener's `quantifiable`. The opener's
  // error is copied as well, which is why "(?<>x)" reports GROUP_NAME_MISSING twice.
  const result = makeKindedTokenResult("group", opener.kind, context, {
    isClosing: true,
    openGroup: opener,
    depth: opener.depth,
    quantifiable: opener.quantifiable,
    matchLength: 0,
    error: opener.error,
  });
  // `reportUnclosedGroup` takes a missing `closeGroup` as the sign of an unclosed group.
  opener.closeGroup = result.token;
  relateTokens(opener, result.token);
  return result;
}

export function groupCloseTokenizer(): TokenizerDefinition {
  return fixedTextsTokenizer([")"], createGroupCloseToken, outsideCharClass);
}
