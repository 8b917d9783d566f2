/*
 * Builds the brackets, empty classes and range hyphens of JavaScript classes on top of the shared
 * character class family. Ordinary brackets go to the family's builders, while brackets inside
 * `\q{...}` become tokens that carry an error and have no partner. Ranges get an extra check that
 * runs once the token after the hyphen exists, since only then are both endpoints known.
 */
import {
  charClassOpenTokenizer,
  createCharacterRangeToken,
  createCharClassCloseToken,
  createCharClassOpenToken,
  createCharClassToken,
  demoteRangeToHyphen,
  getRangeEndpointCodePoint,
} from "../../families/character-classes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { ParserState } from "../../frame/state.ts";
import {
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateOptional,
} from "../../frame/templates.ts";
import {
  type CharacterRangeToken,
  type CharClassToken,
  setTokenError,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";
import { insideStringDisjunction, usesClassSets, usesUnicodeSyntax } from "./modes.ts";

/** Reads "[" and "[^", and the classes "[]" and "[^]" that hold nothing; only flag "v" nests classes. */
export function javascriptCharClassOpenTokenizer(): TokenizerDefinition {
  const opener = charClassOpenTokenizer({ tokenFn: createJavaScriptCharClassOpenToken });
  const empty: SyntaxTemplate = {
    type: "char-class",
    kind: "empty",
    template: [templateLiteral("["), templateOptional(templateLiteral("^")), templateLiteral("]")],
  };
  return {
    syntax: [...opener.syntax, empty],
    // Without flag "v" a "[" inside a class is left to the other tokenizers, so in `[[]` only the
    // first bracket opens a class.
    preflight: (state) => outsideCharClass(state) || usesClassSets(state),
    tokenizer(scanner, state) {
      // The opener is read first, and a "]" directly after it turns the match into an empty class.
      // So `[]a]` is an empty class followed by "a" and "]", not a class that holds a bracket.
      const match = opener.tokenizer(scanner, state);
      return match && scanner.eatChar("]")
        ? { syntax: empty, isComplete: true, createToken: createJavaScriptEmptyClassToken }
        : match;
    },
  };
}

const notAllowedInStrings = {
  error: ParserErrorCode.JAVASCRIPT_Q_ESCAPE_TOKEN_NOT_ALLOWED,
};

function createJavaScriptCharClassOpenToken(context: TokenContext): TokenResult<CharClassToken> {
  if (!insideStringDisjunction(context.state)) return createCharClassOpenToken(context);
  // Has no closer and no children, and shares the error that the closing and empty forms use in
  // strings.
  return createCharClassToken("left-bracket", context, {
    closeClass: undefined,
    children: [],
    matchLength: 0,
    negated: context.string.startsWith("[^"),
    ...notAllowedInStrings,
  });
}

export function createJavaScriptCharClassCloseToken(
  context: TokenContext,
): TokenResult<CharClassToken> {
  // In `[\q{]}]` the first "]" lies within the string, so it gets an error here and does not end
  // the class around it.
  if (!insideStringDisjunction(context.state)) return createCharClassCloseToken(context);
  return createCharClassToken("right-bracket", context, {
    openClass: undefined,
    matchLength: 0,
    ...notAllowedInStrings,
  });
}

function createJavaScriptEmptyClassToken(context: TokenContext): TokenResult<CharClassToken> {
  return createCharClassToken("empty", context, {
    negated: context.string.startsWith("[^"),
    ...(insideStringDisjunction(context.state) && notAllowedInStrings),
  });
}

/** Builds the "-" of a range, which is a hyphen beside a class such as "\d" where the rules are lenient. */
export function createJavaScriptRangeToken(
  context: TokenContext,
): TokenResult<CharacterRangeToken> {
  const result = createCharacterRangeToken(context);
  return {
    ...result,
    revalidateNextFn: [checkJavaScriptRangeEndpoints, ...result.revalidateNextFn],
  };
}

function checkJavaScriptRangeEndpoints(
  range: CharacterRangeToken,
  state: ParserState,
  tokens: readonly Token[],
): void {
  const left = range.previousToken.logical;
  // The newest token is the right endpoint, which may also be the "]" that ends the class.
  const right = tokens.at(-1);
  if (
    getRangeEndpointCodePoint(left, "end") !== undefined &&
    getRangeEndpointCodePoint(right, "start") !== undefined
  ) {
    return;
  }
  // Flag "v" is tested first because it is the strictest: even a "-" before the closing bracket
  // fails. Under "u", `[\d-z]` is an error but `[\d-]` is not, and without either flag both
  // hyphens are literal.
  if (usesClassSets(state)) {
    setTokenError(range, ParserErrorCode.TOKEN_CHARACTER_NOT_ALLOWED);
  } else if (usesUnicodeSyntax(state) && right?.kind !== "right-bracket") {
    setTokenError(range, ParserErrorCode.CHAR_CLASS_RANGE_ENDPOINT_INVALID);
  }
  // A range no more, so the checks that follow leave it alone.
  demoteRangeToHyphen(range, left, right);
}
