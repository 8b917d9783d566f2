import {
  characterRangeTokenizer,
  charClassOpenTokenizer,
  createCharClassOpenToken,
  createPosixClassToken,
} from "../../families/character-classes/index.ts";
import type { TokenContext, TokenizerDefinition } from "../../frame/templates.ts";
import {
  type CharClassToken,
  type PosixClassToken,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";
import { unicodeModeError } from "./unicode-mode.ts";

export function rustCharClassOpenTokenizer(): TokenizerDefinition {
  return charClassOpenTokenizer({
    supportsNestedClasses: true,
    tokenFn: createRustCharClassOpenToken,
  });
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

/** Reads the "-" of a range; behind a named class it is a hyphen, as in `[[:alpha:]-_]`. */
export function rustCharacterRangeTokenizer(): TokenizerDefinition {
  const { preflight, ...definition } = characterRangeTokenizer({ rangeMatchingBehavior: "any" });
  return {
    ...definition,
    preflight: (state) =>
      state.context.prevLogical?.type !== "posix-class" && preflight?.(state) !== false,
  };
}
