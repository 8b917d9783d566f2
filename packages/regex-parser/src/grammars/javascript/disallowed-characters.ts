import { createDisallowedCharacterToken } from "../../families/escapes/index.ts";
import { fixedTextsTokenizer } from "../../families/fixed-texts.ts";
import { characterTableRegistry } from "../../frame/character-tables.ts";
import type { TokenizerDefinition } from "../../frame/templates.ts";
import { insideClassSet, outsideClassWithUnicodeSyntax } from "./modes.ts";

const singlePunctuators = "javascript-unicode-char-class-disallowed-single-characters";
const doublePunctuators = "javascript-unicode-char-class-disallowed-double-characters";

/** Reports brackets and braces that the strict rules want escaped; comes after their valid uses. */
export function javascriptLoneBracketTokenizer(): TokenizerDefinition {
  const brackets = ["]", "{", "}"];
  return fixedTextsTokenizer(
    brackets,
    createDisallowedCharacterToken,
    outsideClassWithUnicodeSyntax,
  );
}

/** Reports the punctuation that classes under flag "v" reserve, part of it only when doubled. */
export function javascriptClassSetReservedTokenizer(): TokenizerDefinition {
  const match = {
    syntax: undefined,
    isComplete: true,
    createToken: createDisallowedCharacterToken,
  };
  return {
    syntax: [],
    preflight: insideClassSet,
    tokenizer(scanner) {
      if (scanner.eatOneOf(characterTableRegistry.get(singlePunctuators))) return match;
      const first = scanner.eatOneOf(characterTableRegistry.get(doublePunctuators));
      return first !== undefined && scanner.peek() === first ? match : undefined;
    },
  };
}
