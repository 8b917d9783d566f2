import { createDisallowedCharacterToken } from "../../families/escapes/index.ts";
import { fixedTextsTokenizer } from "../../families/fixed-texts.ts";
import { classSetPunctuation } from "../../frame/character-tables.ts";
import type { TokenizerDefinition } from "../../frame/templates.ts";
import { insideClassSet, outsideClassWithUnicodeSyntax } from "./modes.ts";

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
      if (scanner.eatOneOf(classSetPunctuation.single)) return match;
      const first = scanner.eatOneOf(classSetPunctuation.double);
      return first !== undefined && scanner.peek() === first ? match : undefined;
    },
  };
}
