import { createErrorToken } from "../../families/escapes/index.ts";
import { characterTableRegistry } from "../../frame/character-tables.ts";
import {
  outsideCharClass,
  type TokenContext,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import type { ErrorToken, TokenResult } from "../../frame/tokens.ts";
import { insideClassSet, outsideClassWithUnicodeSyntax } from "./modes.ts";

const singlePunctuators = "javascript-unicode-char-class-disallowed-single-characters";
const doublePunctuators = "javascript-unicode-char-class-disallowed-double-characters";

/** Builds the error token of a character that needs a backslash where it stands. */
export function createDisallowedCharacterToken(context: TokenContext): TokenResult<ErrorToken> {
  return createErrorToken("disallowed-character", context);
}

const disallowedCharacter = {
  syntax: undefined,
  isComplete: true,
  createToken: createDisallowedCharacterToken,
};

/** Reports the "{" that begins no quantifier; comes after the quantifiers. */
export function loneBraceTokenizer(): TokenizerDefinition {
  return {
    syntax: [],
    firstCharacters: "{",
    preflight: outsideCharClass,
    tokenizer: (scanner) => (scanner.eatChar("{") ? disallowedCharacter : undefined),
  };
}

/** Reports brackets and braces that the strict rules want escaped; comes after their valid uses. */
export function javascriptLoneBracketTokenizer(): TokenizerDefinition {
  const brackets = new Set("]{}");
  return {
    syntax: [],
    firstCharacters: "]{}",
    preflight: outsideClassWithUnicodeSyntax,
    tokenizer: (scanner) => (scanner.eatOneOf(brackets) ? disallowedCharacter : undefined),
  };
}

/** Reports the punctuation that classes under flag "v" reserve, part of it only when doubled. */
export function javascriptClassSetReservedTokenizer(): TokenizerDefinition {
  return {
    syntax: [],
    preflight: insideClassSet,
    tokenizer(scanner) {
      if (scanner.eatOneOf(characterTableRegistry.get(singlePunctuators))) {
        return disallowedCharacter;
      }
      const first = scanner.eatOneOf(characterTableRegistry.get(doublePunctuators));
      return first !== undefined && scanner.peek() === first ? disallowedCharacter : undefined;
    },
  };
}
