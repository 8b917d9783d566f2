import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isSurrogate } from "../../frame/scanner.ts";
import type { ParserState } from "../../frame/state.ts";
import {
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import {
  type CharacterRangeToken,
  makeTokenResult,
  setTokenError,
  type TextEscapeToken,
  type TextToken,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";
import { checkWithNext } from "../checks.ts";
import { isClassOpener } from "./brackets.ts";

/** A flavour's rules for the two ends of a range. */
interface RangeOptions {
  /** Whether an endpoint may stand for no single code point. */
  allowsMissingCharCode(token: Token | undefined): boolean;
  isValidEndpoint(token: Token | undefined): boolean;
  /** What becomes of a "-" behind the end of another range: a hyphen, or a range with an error. */
  impossibleRangeBehavior: "plain-text" | "error";
}

const defaultRangeOptions: RangeOptions = {
  // Only the engine knows which character a name stands for.
  allowsMissingCharCode: (token) => token?.kind === "named-character",
  isValidEndpoint: isTextLike,
  impossibleRangeBehavior: "plain-text",
};

export function isTextLike(token: Token | undefined): token is TextToken | TextEscapeToken {
  return token?.type === "text" || token?.type === "text-escape";
}

/** The code point that a token gives a range that starts or ends with it. */
export function getRangeEndpointCodePoint(
  token: Token | undefined,
  side: "start" | "end",
): number | undefined {
  if (token?.type === "text-escape") return token.charCode;
  if (token?.type !== "text") return undefined;
  if (token.kind !== "quoted-literals") return token.codePoint ?? token.charCode;
  return side === "start"
    ? (token.startCodePoint ?? token.startCharCode)
    : (token.endCodePoint ?? token.endCharCode);
}

function isRangeEndpoint(token: Token | undefined): boolean {
  return isTextLike(token) && token.partOfRange;
}

/** Builds the "-" of a range; what it is shows when the next token has been read. */
export function createCharacterRangeToken(
  context: TokenContext,
  options: RangeOptions = defaultRangeOptions,
): TokenResult<CharacterRangeToken> {
  const result = makeTokenResult("character-range", context, {
    leftToken: undefined,
    rightToken: undefined,
    matchLength: 0,
  });
  const resolve = (range: Token, state: ParserState, tokens: readonly Token[]) =>
    resolveCharacterRange(range, state, tokens, options);
  return checkWithNext(result, resolve);
}

/** Joins a range to its ends, or turns its "-" into a hyphen, or says what is wrong with it. */
function resolveCharacterRange(
  range: Token,
  state: ParserState,
  tokens: readonly Token[],
  options: RangeOptions,
): void {
  if (range.type !== "character-range") return;
  const left = range.previousToken.logical;
  const right = tokens.at(-1);
  const touchesClass = left?.type === "char-class" || right?.type === "char-class";
  const leftIsTaken = isRangeEndpoint(left);
  if (leftIsTaken && !touchesClass && options.impossibleRangeBehavior === "error") {
    setTokenError(range, ParserErrorCode.CHAR_CLASS_RANGE_ENDPOINT_INVALID);
    return;
  }
  const { flavor } = state.env;
  const needsLeftValue = flavor === "dotnet" || flavor === "golang";
  const isHyphen =
    touchesClass ||
    left?.type === "character-range" ||
    leftIsTaken ||
    isRangeEndpoint(right) ||
    (needsLeftValue && getRangeEndpointCodePoint(left, "end") === undefined);
  if (isHyphen) {
    demoteRangeToHyphen(range, left, right);
    return;
  }
  const isValid = options.isValidEndpoint(left) && options.isValidEndpoint(right);
  setTokenError(
    range,
    isValid
      ? findRangeError(state, left, right, options)
      : ParserErrorCode.CHAR_CLASS_RANGE_ENDPOINT_INVALID,
  );
  if (isValid && isTextLike(left) && isTextLike(right)) {
    for (const endpoint of [left, right]) {
      endpoint.rangeToken = range;
      endpoint.partOfRange = true;
    }
    range.leftToken = left;
    range.rightToken = right;
  } else if (range.error === undefined) {
    throw new Error("Failed to parse character range");
  }
}

function findRangeError(
  state: ParserState,
  left: Token | undefined,
  right: Token | undefined,
  { allowsMissingCharCode }: RangeOptions,
): ParserErrorCode | undefined {
  const start = getRangeEndpointCodePoint(left, "end");
  const end = getRangeEndpointCodePoint(right, "start");
  if (
    (start === undefined && !allowsMissingCharCode(left)) ||
    (end === undefined && !allowsMissingCharCode(right))
  ) {
    return ParserErrorCode.CHAR_CLASS_RANGE_ENDPOINT_INVALID;
  }
  if (start !== undefined && end !== undefined && start > end) {
    return ParserErrorCode.CHAR_CLASS_RANGE_OUT_OF_ORDER;
  }
  const isPlainSurrogate = (token: Token | undefined, value: number | undefined) =>
    token?.kind === "plain" && isSurrogate(value);
  if (
    state.env.flavor !== "javascript" &&
    !state.unicode.matchingEnabled &&
    (isPlainSurrogate(left, start) || isPlainSurrogate(right, end))
  ) {
    return ParserErrorCode.CHAR_CLASS_RANGE_SURROGATE_AMBIGUOUS;
  }
  return left?.error !== undefined || right?.error !== undefined
    ? ParserErrorCode.CHAR_CLASS_RANGE_ENDPOINT_INVALID
    : undefined;
}

/** Turns a range that cannot be one into the text token of its "-"; other tokens may already refer to it. */
export function demoteRangeToHyphen(
  range: CharacterRangeToken,
  left: Token | undefined,
  right: Token | undefined,
): void {
  const hyphen: Partial<TextToken> = {
    type: "text",
    kind: "plain",
    string: "-",
    charCode: 45,
    codePoint: 45,
    matchLength: 1,
    isSplitSurrogate: false,
    partOfRange: false,
    rangeToken: undefined,
    isPoorlyPlaced: left?.type !== "char-class" && right?.type !== "char-class",
  };
  Reflect.deleteProperty(range, "leftToken");
  Reflect.deleteProperty(range, "rightToken");
  Object.assign(range, hyphen);
}

/** Reads a "-" that may join the token before it to the one that follows. */
export function characterRangeTokenizer({
  rangeMatchingBehavior,
  impossibleRangeBehavior,
  tokenFn = createCharacterRangeToken,
}: {
  /** "only-text" leaves a "-" behind a token that is no single character to plain text. */
  rangeMatchingBehavior: "any" | "only-text";
  /** "parse" reads a "-" behind the end of another range as a range too, for `tokenFn` to judge. */
  impossibleRangeBehavior?: "parse";
  tokenFn?: TokenFunction;
}): TokenizerDefinition {
  const syntax: SyntaxTemplate = {
    type: "character-range",
    template: [templateLiteral("-"), templateSlot("end")],
  };
  return {
    syntax: [syntax],
    preflight({ context: { charClassDepth, prevLogical } }) {
      return (
        charClassDepth > 0 &&
        prevLogical !== undefined &&
        prevLogical.type !== "character-range" &&
        !isClassOpener(prevLogical) &&
        (impossibleRangeBehavior === "parse" || !isRangeEndpoint(prevLogical)) &&
        (rangeMatchingBehavior === "any" ||
          prevLogical.kind === "named-character" ||
          getRangeEndpointCodePoint(prevLogical, "end") !== undefined)
      );
    },
    tokenizer(scanner) {
      if (scanner.eatChar("-") === undefined) return undefined;
      return { syntax, isComplete: true, createToken: tokenFn };
    },
  };
}
