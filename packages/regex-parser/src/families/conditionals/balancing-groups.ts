/*
 * Reads the openers of .NET balancing groups, with or without a capture name of their own, and
 * builds their group tokens. One tokenizer factory serves both kinds, which differ in the name
 * slot and the token builder. Building a token stores the group it refers to, and a check queued
 * for the end of the pass looks that group up in the parser's tables.
 */
import { ParserErrorCode } from "../../frame/error-codes.ts";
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
import { type GroupToken, setTokenError, type TokenResult } from "../../frame/tokens.ts";
import { backtrackingError } from "../backtracking.ts";
import { checkAfterPass } from "../checks.ts";
import { createGroupToken, type DelimiterPair, groupNameError } from "../groups/index.ts";
import {
  registerDotnetGroup,
  toNumberIfInteger,
  validateDotnetGroupName,
} from "./dotnet-numbering.ts";

/** Opens a .NET group that takes back the last capture of another one. */
function createBalancingGroupToken(context: TokenContext): TokenResult<GroupToken> {
  // An incomplete opener reports its missing delimiter; the backtracking error is considered only
  // for a complete one.
  const result = createGroupToken("balancing", context, {
    balancedSubpattern: toNumberIfInteger(getSlot(context, "reference") ?? ""),
    error: context.isComplete
      ? backtrackingError(context.state)
      : ParserErrorCode.GROUP_NAME_CLOSING_DELIMITER_MISSING,
  });
  // The lookup waits for the end because the target may be opened later in the pattern, as in
  // `(?<-b>x)(?<b>y)`.
  return checkAfterPass(result, validateBalancingTarget);
}

/** Opens a .NET balancing group that also captures under a name. */
function createNamedBalancingGroupToken(context: TokenContext): TokenResult<GroupToken> {
  const { state, isComplete } = context;
  const name = getSlot(context, "name") ?? "";
  // A name that is an integer becomes a number and serves directly as the group number; any other
  // name stays a string and gets a provisional number.
  const key = toNumberIfInteger(name);
  const result = createGroupToken("named-balancing", context, {
    subpattern: name,
    // A name's number is known only when the whole pattern has been read.
    groupNumber: typeof key === "number" ? key : state.status.captureGroupCount + 1,
    allowDuplicates: true,
    balancedSubpattern: toNumberIfInteger(getSlot(context, "reference") ?? ""),
    error:
      groupNameError(name, isComplete) ?? backtrackingError(state) ?? validateDotnetGroupName(name),
  });
  // Registration needs the finished token, and it must precede the end of the pass, when balancing
  // targets are looked up.
  registerDotnetGroup(result.token, state, key);
  return checkAfterPass(result, validateBalancingTarget);
}

/** After the pass, when named groups have their numbers: the balanced group must exist. */
function validateBalancingTarget(token: GroupToken, { tables }: ParserState): void {
  const target = token.balancedSubpattern;
  if (target === undefined || target === "") {
    setTokenError(token, ParserErrorCode.DOTNET_BALANCING_GROUP_TARGET_MISSING);
  } else if (typeof target === "number") {
    // Numeric targets are looked up by group number and textual ones by name, so `(?<-2>` needs an
    // entry at 2, while `(?<-b>` needs "b" among the names.
    if (tables.subpatternByNumber[target] === undefined) {
      setTokenError(token, ParserErrorCode.DOTNET_BALANCING_GROUP_TARGET_NUMBER_OUT_OF_RANGE);
    }
  } else if (!tables.subpatternNames.includes(target)) {
    setTokenError(token, ParserErrorCode.DOTNET_BALANCING_GROUP_TARGET_NAME_UNKNOWN);
  }
}

const delimiterPairs: readonly DelimiterPair[] = [
  { open: "(?<", close: ">" },
  { open: "(?'", close: "'" },
];

function balancingTokenizer(
  kind: "balancing" | "named-balancing",
  createToken: TokenFunction,
): TokenizerDefinition {
  // Two templates result, one for each delimiter pair. The final ")" is not consumed, so reading
  // the opener leaves the group's content and its end to be read separately.
  const syntax = delimiterPairs.map(
    ({ open, close }): SyntaxTemplate<"group"> => ({
      type: "group",
      kind,
      template: [
        templateLiteral(open),
        ...(kind === "named-balancing" ? [templateSlot("name", identifier)] : []),
        templateLiteral("-"),
        templateSlot("reference", identifier, { source: { type: "reference", kind: "all" } }),
        templateLiteral(close),
        templateCursor(),
        templateLiteral(")", { consume: false }),
      ],
    }),
  );
  const readForm = formReader(syntax, createToken);
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer: (scanner, state) => {
      const form = readForm(scanner, state);
      // A form that stopped before its reference slot is no balancing group, so `(?<name>` is left
      // to other tokenizers.
      const hasTarget = form?.slots.some(({ name }) => name === "reference");
      if (!form || !hasTarget) return undefined;
      // A slot may be empty only where the pattern ends before it.
      const isRead = !hasEmptySlot(form) || form.slots.at(-1)?.start === scanner.stringLength;
      // `(?<->` is refused, since its empty reference starts at 4 and the text goes on. In `(?<-`
      // the empty slot sits at the very end, so the unfinished opener is kept and can be reported.
      return isRead ? form : undefined;
    },
  };
}

/** Reads `(?<-name>` and `(?'-name'`. */
export function balancingGroupTokenizer(): TokenizerDefinition {
  return balancingTokenizer("balancing", createBalancingGroupToken);
}

/** Reads `(?<name-other>` and `(?'name-other'`. */
export function namedBalancingGroupTokenizer(): TokenizerDefinition {
  return balancingTokenizer("named-balancing", createNamedBalancingGroupToken);
}
