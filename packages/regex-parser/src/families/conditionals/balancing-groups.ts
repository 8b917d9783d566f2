import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { ParserState } from "../../frame/state.ts";
import {
  getSlotText,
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
  const result = createGroupToken("balancing", context, {
    balancedSubpattern: toNumberIfInteger(getSlotText(context) ?? ""),
    error: context.isComplete
      ? backtrackingError(context.state)
      : ParserErrorCode.GROUP_NAME_CLOSING_DELIMITER_MISSING,
  });
  return checkAfterPass(result, validateBalancingTarget);
}

/** Opens a .NET balancing group that also captures under a name. */
function createNamedBalancingGroupToken(context: TokenContext): TokenResult<GroupToken> {
  const { state, isComplete } = context;
  const [name = "", target = ""] = (getSlotText(context) ?? "").split("-");
  const key = toNumberIfInteger(name);
  const result = createGroupToken("named-balancing", context, {
    subpattern: name,
    // A name's number is known only when the whole pattern has been read.
    groupNumber: typeof key === "number" ? key : state.status.captureGroupCount + 1,
    allowDuplicates: true,
    balancedSubpattern: toNumberIfInteger(target),
    error:
      groupNameError(name, isComplete) ?? backtrackingError(state) ?? validateDotnetGroupName(name),
  });
  registerDotnetGroup(result.token, state, key);
  return checkAfterPass(result, validateBalancingTarget);
}

/** After the pass, when named groups have their numbers: the balanced group must exist. */
function validateBalancingTarget(token: GroupToken, { tables }: ParserState): void {
  const target = token.balancedSubpattern;
  if (target === undefined || target === "") {
    setTokenError(token, ParserErrorCode.DOTNET_BALANCING_GROUP_TARGET_MISSING);
  } else if (typeof target === "number") {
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
  const isNamed = kind === "named-balancing";
  const forms = delimiterPairs.map(({ open, close }) => {
    const opening = isNamed
      ? [templateLiteral(open), templateSlot("name"), templateLiteral("-")]
      : [templateLiteral(`${open}-`)];
    const syntax: SyntaxTemplate<"group"> = {
      type: "group",
      kind,
      template: [
        ...opening,
        templateSlot("reference", { source: { type: "reference", kind: "all" } }),
        templateLiteral(close),
        templateCursor(),
        templateLiteral(")", { consume: false }),
      ],
    };
    return { open, close, syntax };
  });
  return {
    syntax: forms.map(({ syntax }) => syntax),
    preflight: outsideCharClass,
    tokenizer: (scanner) => {
      for (const { open, close, syntax } of forms) {
        if (!scanner.matchString(open)) continue;
        if (isNamed && scanner.eatIdentifierWord() === undefined) return undefined;
        if (!scanner.eatChar("-")) return undefined;
        const target = scanner.eatIdentifierWord();
        if (target === undefined && !scanner.eof()) return undefined;
        const isComplete = target !== undefined && scanner.eatChar(close) !== undefined;
        return { syntax, isComplete, createToken };
      }
      return undefined;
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
