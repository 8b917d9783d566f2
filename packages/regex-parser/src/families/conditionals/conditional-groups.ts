import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isIntegerString } from "../../frame/scanner.ts";
import type { ParserState } from "../../frame/state.ts";
import {
  formReader,
  getSlot,
  hasEmptySlot,
  identifier,
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateCursor,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import {
  type ExtraFields,
  type GroupToken,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";
import { checkAfterPass, checkWithNext } from "../checks.ts";
import { createGroupToken } from "../groups/index.ts";

/**
 * The form of every conditional.
 *
 * The token of a reference condition goes up to the first ")"; that of a lookaround condition is "(?" alone, because the
 * lookaround is a token of its own.
 */
export const conditionalSyntax: SyntaxTemplate<"group"> = {
  type: "group",
  kind: "conditional",
  template: [
    templateLiteral("(?"),
    templateLiteral("("),
    templateSlot("condition", identifier, { source: { type: "reference", kind: "all" } }),
    templateLiteral(")"),
    templateCursor(),
    templateLiteral(")", { consume: false }),
  ],
};

/** Opens a conditional that asks whether a group has matched or is being called. */
export function createReferenceConditionalToken(
  context: TokenContext,
  fields: ExtraFields<"group"> & { conditionType: "backreference" | "subroutine" },
): TokenResult<GroupToken> {
  const originalReference = getSlot(context, "condition") ?? "";
  const isNumber = isIntegerString(originalReference);
  if (context.isComplete) context.state.context.conditionalDepth += 1;
  return createGroupToken("conditional", context, {
    ...fields,
    originalReference,
    reference: fields.reference ?? (isNumber ? Number(originalReference) : originalReference),
    referenceType: fields.referenceType ?? (isNumber ? "numeric" : "name"),
    error: context.isComplete
      ? fields.error
      : ParserErrorCode.CONDITIONAL_CONDITION_CLOSING_PARENTHESIS_MISSING,
  });
}

/**
 * Opens a conditional whose condition is the lookaround that follows.
 *
 * The caller sets `expectingCondition` first; the lookaround then links itself to the conditional.
 */
export function createLookaroundConditionalToken(
  context: TokenContext,
  fields: ExtraFields<"group"> & { conditionType: "lookaround" },
): TokenResult<GroupToken> {
  const { context: progress } = context.state;
  progress.conditionalDepth += 1;
  progress.conditionDepth += 1;
  const result = createGroupToken("conditional", context, fields);
  return checkWithNext(result, stopExpectingCondition);
}

function stopExpectingCondition(_conditional: GroupToken, { context }: ParserState): void {
  context.expectingCondition = false;
}

export function createBackreferenceConditionalToken(
  context: TokenContext,
): TokenResult<GroupToken> {
  return checkAfterPass(
    createReferenceConditionalToken(context, { conditionType: "backreference" }),
    validateReferenceCondition,
  );
}

/** After the pass: the group that a condition refers to must exist. */
export function validateReferenceCondition(token: GroupToken, state: ParserState): void {
  const { reference, referenceType } = token;
  if (reference === undefined || reference === "") {
    setTokenError(token, ParserErrorCode.CONDITIONAL_CONDITION_MISSING);
  } else if (referenceType === "name") {
    if (!state.tables.subpatternNames.includes(String(reference))) {
      setTokenError(token, ParserErrorCode.CONDITIONAL_REFERENCE_TARGET_MISSING);
    }
  } else if (referenceType === "numeric") {
    const groupNumber = Number(reference);
    if (groupNumber < 1 || groupNumber > state.status.captureGroupCount) {
      setTokenError(token, ParserErrorCode.CONDITIONAL_REFERENCE_NUMBER_OUT_OF_RANGE);
    }
  }
}

/** Reads a conditional whose condition is a group's number or name. */
export function referenceConditionalTokenizer(
  options: { tokenFn?: TokenFunction } = {},
): TokenizerDefinition {
  const createToken = options.tokenFn ?? createBackreferenceConditionalToken;
  const syntax = [conditionalSyntax];
  const readForm = formReader(syntax, createToken);
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer: (scanner, state) => {
      const form = readForm(scanner, state);
      if (!form || (hasEmptySlot(form) && !form.isComplete)) return undefined;
      return form;
    },
  };
}
