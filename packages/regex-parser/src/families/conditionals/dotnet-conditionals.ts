import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isAsciiDigit, isIntegerString, startsWithDigit } from "../../frame/scanner.ts";
import type { ParserState } from "../../frame/state.ts";
import {
  getSlot,
  outsideCharClass,
  type TokenContext,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import { type GroupToken, setTokenError, type TokenResult } from "../../frame/tokens.ts";
import { backtrackingError } from "../backtracking.ts";
import { checkAfterPass } from "../checks.ts";
import { createLookaroundToken } from "../groups/index.ts";
import {
  conditionalSyntax,
  createLookaroundConditionalToken,
  createReferenceConditionalToken,
} from "./conditional-groups.ts";

/** Opens a .NET conditional on a group number or on the name of an earlier group. */
function createDotnetReferenceConditionalToken(context: TokenContext): TokenResult<GroupToken> {
  const condition = getSlot(context, "condition") ?? "";
  const isMalformed = startsWithDigit(condition) && !isIntegerString(condition, false);
  const result = createReferenceConditionalToken(context, {
    conditionType: "backreference",
    error: isMalformed
      ? ParserErrorCode.DOTNET_CONDITIONAL_REFERENCE_MALFORMED
      : backtrackingError(context.state),
  });
  return checkAfterPass(result, validateDotnetCondition);
}

/** After the pass, when named groups have their numbers: the group that a condition refers to must exist. */
function validateDotnetCondition(token: GroupToken, { tables }: ParserState): void {
  const { conditionType, reference } = token;
  if (conditionType === "lookaround") return;
  if (reference === undefined) {
    setTokenError(token, ParserErrorCode.CONDITIONAL_CONDITION_MISSING);
  } else if (typeof reference === "number") {
    if (tables.subpatternByNumber[reference] === undefined) {
      setTokenError(token, ParserErrorCode.CONDITIONAL_REFERENCE_NUMBER_OUT_OF_RANGE);
    }
  } else if (!tables.subpatternNames.includes(reference)) {
    setTokenError(token, ParserErrorCode.CONDITIONAL_REFERENCE_TARGET_MISSING);
  }
}

/**
 * Opens a .NET conditional on the lookaround that follows.
 *
 * The engine then forgets to let the next plain "(" capture, wherever it stands; patterns depend on the numbers that
 * come of it.
 */
function createDotnetLookaroundConditionalToken(context: TokenContext): TokenResult<GroupToken> {
  const { state } = context;
  state.context.expectingCondition = true;
  state.context.suppressNextCapture = true;
  return createLookaroundConditionalToken(context, {
    conditionType: "lookaround",
    error: backtrackingError(state),
  });
}

/** Opens a .NET conditional on any other expression, whose "(" is then read as a positive lookahead. */
function createDotnetExpressionConditionalToken(context: TokenContext): TokenResult<GroupToken> {
  context.state.context.injectImplicitLookahead = true;
  return createDotnetLookaroundConditionalToken(context);
}

function createImplicitLookaheadToken(context: TokenContext): TokenResult<GroupToken> {
  const { context: progress } = context.state;
  progress.injectImplicitLookahead = false;
  // Another opener never captures, so the engine's forgetfulness still waits for a plain "(".
  if (context.string === "(") progress.suppressNextCapture = false;
  return createLookaroundToken("positive-lookahead", context);
}

/** The groups that can be a condition; an atomic one is no more than a lookahead is anyway. */
const expressionOpeners = ["(?:", "(?>", "("];

/** Reads the opener of an expression condition. Stands first in its grammar: nothing else may take that "(". */
export function implicitLookaheadTokenizer(): TokenizerDefinition {
  const match = {
    syntax: undefined,
    isComplete: true,
    createToken: createImplicitLookaheadToken,
  };
  return {
    syntax: [],
    preflight: ({ context }) => context.injectImplicitLookahead,
    tokenizer: (scanner) => {
      if (!scanner.matchOneOf(expressionOpeners)) {
        throw new Error("Attempted to inject implicit lookahead but failed to parse `(`");
      }
      return match;
    },
  };
}

/** The lookaround openers behind their "(". */
const lookaroundMarks = ["?=", "?!", "?<=", "?<!"];

export function dotnetConditionalTokenizer(): TokenizerDefinition {
  const syntax = conditionalSyntax;
  return {
    syntax: [syntax],
    preflight: outsideCharClass,
    tokenizer: (scanner, state) => {
      if (!scanner.matchString("(?")) return undefined;
      const conditionStart = scanner.mark();
      if (!scanner.eatChar("(")) return undefined;

      const start = scanner.mark();
      const reference = (isComplete: boolean) => ({
        syntax,
        slots: [{ name: "condition", start, end: scanner.mark() - (isComplete ? 1 : 0) }],
        isComplete,
        createToken: createDotnetReferenceConditionalToken,
      });
      if (isAsciiDigit(scanner.peek())) {
        return reference(scanner.eatUntil(")", { escape: null }).endsWith(")"));
      }

      const isLookaround = scanner.matchOneOf(lookaroundMarks, false);
      const name = scanner.eatIdentifierWord();
      if (name !== undefined) {
        const isComplete =
          state.tables.subpatternNames.includes(name) && scanner.eatChar(")") !== undefined;
        if (isComplete || scanner.eof()) return reference(isComplete);
      }

      // The condition's own "(" belongs to the lookaround, written or implicit.
      scanner.reset(conditionStart);
      const createToken = isLookaround
        ? createDotnetLookaroundConditionalToken
        : createDotnetExpressionConditionalToken;
      return { syntax, isComplete: true, createToken };
    },
  };
}
