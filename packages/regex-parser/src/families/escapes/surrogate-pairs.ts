import type { RegexScanner } from "../../frame/scanner.ts";
import {
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { TextToken, TokenResult } from "../../frame/tokens.ts";
import { createTextToken } from "./plain-text.ts";

const prefix = "\\u";

/** Reads two Unicode escapes, such as `\uD83D\uDE00`, that are the halves of one character. */
export function surrogatePairTokenizer(): TokenizerDefinition {
  const half = [templateLiteral(prefix), templateSlot("hex")];
  const syntax: SyntaxTemplate = {
    type: "text",
    kind: "surrogate-pair",
    template: [...half, ...half],
  };
  return {
    syntax: [syntax],
    preflight: ({ unicode }) => unicode.syntaxEnabled,
    tokenizer(scanner) {
      const high = readHalf(scanner);
      if (high === undefined || high < 0xd800 || high > 0xdbff) return undefined;
      const low = readHalf(scanner);
      if (low === undefined || low < 0xdc00 || low > 0xdfff) return undefined;
      return { syntax, isComplete: true, createToken: createSurrogatePairToken };
    },
  };
}

function readHalf(scanner: RegexScanner): number | undefined {
  const digits = scanner.matchString(prefix) ? scanner.eatHex(4, 4) : undefined;
  return digits === undefined ? undefined : Number.parseInt(digits, 16);
}

function createSurrogatePairToken(context: TokenContext): TokenResult<TextToken> {
  const [, highBits = "", lowBits = ""] = context.string.split(prefix);
  const codePoint = String.fromCharCode(
    Number.parseInt(highBits, 16),
    Number.parseInt(lowBits, 16),
  ).codePointAt(0);
  return createTextToken("surrogate-pair", context, {
    highBits,
    lowBits,
    charCode: codePoint,
    codePoint,
  });
}
