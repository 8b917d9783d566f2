import {
  formReader,
  getSlots,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { TextToken, TokenResult } from "../../frame/tokens.ts";
import { createTextToken } from "./plain-text.ts";

/** Reads two Unicode escapes, such as `\uD83D\uDE00`, that are the halves of one character. */
export function surrogatePairTokenizer(): TokenizerDefinition {
  const half = [templateLiteral("\\u"), templateSlot("hex", (scanner) => scanner.eatHex(4, 4))];
  const syntax: SyntaxTemplate[] = [
    { type: "text", kind: "surrogate-pair", template: [...half, ...half] },
  ];
  const readForm = formReader(syntax, createSurrogatePairToken);
  return {
    syntax,
    preflight: ({ unicode }) => unicode.syntaxEnabled,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form?.isComplete) return undefined;
      // A missing half defaults to 0, which lies in neither surrogate range.
      const [high = 0, low = 0] = scanner.textOf(form.slots).map((hex) => Number.parseInt(hex, 16));
      const isPair = high >= 0xd800 && high <= 0xdbff && low >= 0xdc00 && low <= 0xdfff;
      return isPair ? form : undefined;
    },
  };
}

function createSurrogatePairToken(context: TokenContext): TokenResult<TextToken> {
  const [highBits = "", lowBits = ""] = getSlots(context, "hex");
  const codePoint = String.fromCharCode(
    Number.parseInt(highBits, 16),
    Number.parseInt(lowBits, 16),
  ).codePointAt(0);
  // Here charCode holds the full code point, not one UTF-16 unit: D83D and DE00 decode to 128512.
  return createTextToken("surrogate-pair", context, {
    highBits,
    lowBits,
    charCode: codePoint,
    codePoint,
  });
}
