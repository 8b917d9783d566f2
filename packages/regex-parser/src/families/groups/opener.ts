/*
 * Builds group openers and the templates that describe them. `createGroupToken` is the common
 * path: it makes the token, puts it on the parent stack, raises the depth and starts the first
 * alternative, which `createGroupCloseToken` later undoes in reverse. The tokenizers here just
 * supply a kind, an opening text and, where wanted, another token function.
 */
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { StateView } from "../../frame/state.ts";
import {
  createContext,
  outsideCharClass,
  type SyntaxResult,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateCursor,
  templateLiteral,
} from "../../frame/templates.ts";
import {
  type ExtraFields,
  type GroupKind,
  type GroupToken,
  makeKindedTokenResult,
  type Span,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";
import { checkAfterPass } from "../checks.ts";
import { fixedFormsTokenizer } from "../fixed-texts.ts";
import { createGroupAlternatorToken } from "./alternators.ts";

/**
 * Compared with the number of groups already open, so 250 nested groups pass and the next one gets
 * an error.
 */
const MAX_GROUP_DEPTH = 250;

const kindsWithWrittenCondition: readonly GroupKind[] = [
  "conditional",
  "define-structure",
  "version-checker",
];

/**
 * The span starts after "(?(", so an opener at offset 10 has its condition at 13. An opener
 * without its ")" gets no span.
 */
function getConditionPosition(
  kind: GroupKind,
  { string, position }: TokenContext,
): Span | undefined {
  const isWritten =
    kindsWithWrittenCondition.includes(kind) && string.startsWith("(?(") && string.endsWith(")");
  return isWritten ? { start: position.start + 3, end: position.end } : undefined;
}

/**
 * Has to wait until the pass is over, since the closer sets `closeGroup` much later than the
 * opener is built.
 */
function reportUnclosedGroup(opener: GroupToken): void {
  if (!opener.closeGroup) setTokenError(opener, ParserErrorCode.GROUP_INCOMPLETE);
}

/** Builds a group's opener and, when its own text is complete, opens its scope and first alternative. */
export function createGroupToken(
  kind: GroupKind,
  context: TokenContext,
  fields: ExtraFields<"group"> = {},
): TokenResult<GroupToken> {
  const { state } = context;
  const depth = state.context.groupDepth;
  const nestingError =
    depth >= MAX_GROUP_DEPTH ? ParserErrorCode.GROUP_NESTING_TOO_DEEP : undefined;
  // The spread lets a caller replace the defaults above it. A caller's error outranks the nesting
  // error, and neither keeps the group from opening.
  const result = makeKindedTokenResult("group", kind, context, {
    alternatives: 0,
    children: [],
    isClosing: false,
    conditionPosition: getConditionPosition(kind, context),
    depth,
    ...fields,
    error: fields.error ?? nestingError,
  });
  // An incomplete opener stays a lone token: it joins no stack and leaves the depth alone, so a
  // later ")" cannot close it.
  if (!context.isComplete) return result;

  // The group must be on top before its alternative is made, because `createGroupAlternatorToken`
  // looks there for its owner. The alternative then lies above it, and a close pops both.
  state.tables.parentStack.push(result.token);
  state.tables.allGroups.push(result.token);
  state.context.groupDepth += 1;
  // This context carries no text, which makes the first alternative invisible.
  createGroupAlternatorToken(createContext(state, context.position));
  return checkAfterPass(result, reportUnclosedGroup);
}

/** The form of a group that fixed text opens; its body and its ")" are tokens of their own. */
export function groupTemplate<K extends GroupKind>(
  kind: K,
  open: string,
  preflight?: (state: StateView) => SyntaxResult,
): SyntaxTemplate<"group"> & { kind: K } {
  // `preflight` is left out altogether when none is given, so the key is absent and not merely
  // undefined.
  return {
    type: "group",
    kind,
    template: [templateLiteral(open), templateCursor(), templateLiteral(")", { consume: false })],
    ...(preflight && { preflight }),
  };
}

/** Reads the opener of a group that one fixed text opens. */
export function fixedGroupTokenizer(
  kind: GroupKind,
  open: string,
  createToken: TokenFunction = (context) => createGroupToken(kind, context),
): TokenizerDefinition {
  return fixedFormsTokenizer(
    [{ syntax: groupTemplate(kind, open), createToken }],
    outsideCharClass,
  );
}

export function nonCapturingGroupTokenizer(): TokenizerDefinition {
  return fixedGroupTokenizer("non-capturing", "(?:");
}

/**
 * Without a `tokenFn`, undefined is passed on and the default of `fixedGroupTokenizer` steps in.
 */
export function atomicGroupTokenizer(
  options: { tokenFn?: TokenFunction } = {},
): TokenizerDefinition {
  return fixedGroupTokenizer("atomic", "(?>", options.tokenFn);
}
