import {
  characterRangeTokenizer,
  charClassOpenTokenizer,
  createCharacterRangeToken,
  createCharClassOpenToken,
  createPosixClassToken,
  isClassOpener,
} from "../../families/character-classes/index.ts";
import { checkWithNext } from "../../families/checks.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { TokenContext, TokenizerDefinition } from "../../frame/templates.ts";
import {
  type CharacterRangeToken,
  type CharClassToken,
  type PosixClassToken,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";
import { unicodeModeError } from "./unicode-mode.ts";

/** Reads "[" and "[^"; extended mode ignores blanks between the two. */
export function rustCharClassOpenTokenizer(): TokenizerDefinition {
  const definition = charClassOpenTokenizer({
    supportsNestedClasses: true,
    tokenFn: createRustCharClassOpenToken,
  });
  return {
    ...definition,
    tokenizer(scanner, state) {
      const match = definition.tokenizer(scanner, state);
      const isOpen = scanner.string.charAt(scanner.position - 1) === "[";
      if (match && isOpen && state.flags.current.includes("x")) scanner.match(/\s+\^/y);
      return match;
    },
  };
}

function createRustCharClassOpenToken(context: TokenContext): TokenResult<CharClassToken> {
  const result = createCharClassOpenToken(context);
  setTokenError(result.token, unicodeModeError(context.state, result.token.negated === true));
  return result;
}

/** Builds the token of a named class such as "[:alpha:]"; a negated one holds what is beyond ASCII. */
export function createRustPosixClassToken(context: TokenContext): TokenResult<PosixClassToken> {
  const result = createPosixClassToken(context);
  setTokenError(result.token, unicodeModeError(context.state, result.token.negated));
  return result;
}

/** Reads the "-" of a range; behind a named class or a leading "]" it is a hyphen, as in `[[:alpha:]-_]`. */
export function rustCharacterRangeTokenizer(): TokenizerDefinition {
  const { preflight, ...definition } = characterRangeTokenizer({
    rangeMatchingBehavior: "any",
    tokenFn: createRustRangeToken,
  });
  return {
    ...definition,
    preflight: (state) => {
      const { prevLogical } = state.context;
      const isHyphen = prevLogical?.type === "posix-class" || prevLogical?.string === "]";
      return !isHyphen && preflight?.(state) !== false;
    },
  };
}

/** Builds a range, which no class can end: the engine takes its "[" for the last character. */
function createRustRangeToken(context: TokenContext): TokenResult<CharacterRangeToken> {
  return checkWithNext(createCharacterRangeToken(context), (range, _, tokens) => {
    if (range.previousToken.logical?.type !== "char-class" && isClassOpener(tokens.at(-1))) {
      setTokenError(range, ParserErrorCode.CHAR_CLASS_RANGE_ENDPOINT_INVALID);
    }
  });
}
