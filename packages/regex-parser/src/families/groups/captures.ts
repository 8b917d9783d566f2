import { ParserErrorCode } from "../../frame/error-codes.ts";
import { startsWithDigit } from "../../frame/scanner.ts";
import { type ParserState, type StateView, updateStatus } from "../../frame/state.ts";
import {
  formReader,
  getSlot,
  identifier,
  namedGroupsAllowed,
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateCursor,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { ExtraFields, GroupToken, TokenResult } from "../../frame/tokens.ts";
import { createGroupToken, fixedGroupTokenizer, groupTemplate } from "./opener.ts";

/** Makes an opener findable by its group number or name. */
export function recordGroup(state: ParserState, key: number | string, opener: GroupToken): void {
  const { firstTokenBySubpattern, tokenBySubpattern } = state.tables;
  if (!firstTokenBySubpattern.has(key)) firstTokenBySubpattern.set(key, opener);
  tokenBySubpattern.set(key, opener);
}

/** Opens an unnamed capture group under the next free number, or under the given one. */
export function createCapturingGroupToken(
  context: TokenContext,
  fields: ExtraFields<"group"> = {},
): TokenResult<GroupToken> {
  const { state } = context;
  const { status, tables } = state;
  const groupNumber = fields.groupNumber ?? status.captureGroupCount + 1;
  if (state.context.inDEFINE) tables.definedSubpatterns.push(groupNumber);
  if (groupNumber > status.captureGroupCount) {
    updateStatus(state, {
      captureGroupCount: status.captureGroupCount + 1,
      numericCaptureGroupCount: status.numericCaptureGroupCount + 1,
    });
    // In a branch reset an earlier alternative may have named the number.
    tables.subpatternByNumber[groupNumber] ??= groupNumber;
  }
  const result = createGroupToken("capturing", context, { ...fields, groupNumber });
  recordGroup(state, groupNumber, result.token);
  return result;
}

/** The name in a named group's opener, possibly empty. */
export function getGroupName(context: TokenContext): string {
  const name = getSlot(context, "name");
  if (name === undefined) {
    throw new Error(`Unable to extract group name from "${context.string}"`);
  }
  return name;
}

export function groupNameError(name: string, isComplete: boolean): ParserErrorCode | undefined {
  if (name === "") return ParserErrorCode.GROUP_NAME_MISSING;
  return isComplete ? undefined : ParserErrorCode.GROUP_NAME_CLOSING_DELIMITER_MISSING;
}

/**
 * Opens a named capture group.
 *
 * A caller's `error` ranks below a missing name or delimiter and above a leading digit or a repeated name.
 */
export function createNamedCapturingGroupToken(
  context: TokenContext,
  fields: ExtraFields<"group"> = {},
): TokenResult<GroupToken> {
  const { state, isComplete } = context;
  const { status, tables } = state;
  const subpattern = fields.subpattern ?? getGroupName(context);
  const groupNumber = fields.groupNumber ?? status.captureGroupCount + 1;
  const allowDuplicates = fields.allowDuplicates ?? false;

  let error = groupNameError(subpattern, isComplete) ?? fields.error;
  if (startsWithDigit(subpattern)) error ??= ParserErrorCode.GROUP_NAME_STARTS_WITH_DIGIT;
  if (!allowDuplicates && tables.subpatternNames.includes(subpattern)) {
    error ??= ParserErrorCode.GROUP_NAME_DUPLICATE;
  }

  if (isComplete) {
    if (state.context.inDEFINE) tables.definedSubpatterns.push(groupNumber);
    if (groupNumber > status.captureGroupCount) {
      updateStatus(state, {
        captureGroupCount: status.captureGroupCount + 1,
        namedCaptureGroupCount: status.namedCaptureGroupCount + 1,
      });
      tables.subpatternNames.push(subpattern);
      tables.subpatternByNumber[groupNumber] = subpattern;
      tables.subpatternByName.set(subpattern, groupNumber);
    }
  }
  const result = createGroupToken("named-capturing", context, {
    ...fields,
    groupNumber,
    subpattern,
    allowDuplicates,
    error,
  });
  if (isComplete) {
    recordGroup(state, groupNumber, result.token);
    recordGroup(state, subpattern, result.token);
  }
  return result;
}

function plainGroupCaptures({ flags, context }: StateView): boolean {
  return !flags.current.includes("n") && !context.suppressNextCapture;
}

/** Reads "(" where a flag or a conditional can keep it from capturing. */
export function groupOpenTokenizer(
  options: { tokenFn?: TokenFunction; nonCapturingTokenFn?: TokenFunction } = {},
): TokenizerDefinition {
  const capturing = {
    syntax: groupTemplate("capturing", "(", (state) =>
      plainGroupCaptures(state) ? "accept" : "skip",
    ),
    isComplete: true,
    createToken: options.tokenFn ?? createCapturingGroupToken,
  };
  const nonCapturing = {
    syntax: groupTemplate("non-capturing", "(", (state) =>
      plainGroupCaptures(state) ? "skip" : "accept",
    ),
    isComplete: true,
    createToken:
      options.nonCapturingTokenFn ??
      ((context: TokenContext) => createGroupToken("non-capturing", context)),
  };
  return {
    syntax: [capturing.syntax, nonCapturing.syntax],
    preflight: outsideCharClass,
    tokenizer: (scanner, state) => {
      if (!scanner.eatChar("(")) return undefined;
      return plainGroupCaptures(state) ? capturing : nonCapturing;
    },
  };
}

/** Reads "(" where it always captures. */
export function capturingGroupTokenizer(): TokenizerDefinition {
  return fixedGroupTokenizer("capturing", "(", createCapturingGroupToken);
}

/** The texts on both sides of a name. */
export interface DelimiterPair {
  open: string;
  close: string;
}

/** Reads a named group's opener. Once an opening text stands there, a missing name or closing text is an error. */
export function namedGroupTokenizer(options: {
  syntax: readonly DelimiterPair[];
  tokenFn?: TokenFunction;
}): TokenizerDefinition {
  const createToken = options.tokenFn ?? createNamedCapturingGroupToken;
  const syntax = options.syntax.map(
    ({ open, close }): SyntaxTemplate<"group"> => ({
      type: "group",
      kind: "named-capturing",
      template: [
        templateLiteral(open),
        templateSlot("name", identifier),
        templateLiteral(close),
        templateCursor(),
        templateLiteral(")", { consume: false }),
      ],
    }),
  );
  return {
    syntax,
    preflight: namedGroupsAllowed,
    tokenizer: formReader(syntax, createToken),
  };
}
