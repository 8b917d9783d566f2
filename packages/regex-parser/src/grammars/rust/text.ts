import { createErrorToken, createPlainTextToken } from "../../families/escapes/index.ts";
import { getClosingDelimiter } from "../../frame/delimiters.ts";
import { isExtendedWhitespace } from "../../frame/scanner.ts";
import type { TokenContext, TokenizerDefinition } from "../../frame/templates.ts";
import type { TextToken, TokenResult } from "../../frame/tokens.ts";
import { unicodeModeError } from "./unicode-mode.ts";

/** Reports the text that ends the raw string around the pattern; no backslash can hide it. */
export function rustRawDelimiterTokenizer(): TokenizerDefinition {
  return {
    syntax: [],
    tokenizer(scanner, { env }) {
      const sequence = getClosingDelimiter(env.flavor, env.delimiter);
      if (!scanner.matchOneOf([sequence, `\\${sequence}`])) return undefined;
      return {
        syntax: undefined,
        isComplete: true,
        createToken: (context) => createErrorToken("unescaped-delimiter", context),
      };
    },
  };
}

/** Builds the token of a plain character; extended mode ignores blanks inside classes too. */
export function createRustPlainTextToken(context: TokenContext): TokenResult<TextToken> {
  const { string, state } = context;
  return createPlainTextToken(context, {
    ignoreToken:
      state.flags.current.includes("x") && isExtendedWhitespace(string, state.env.flavor),
    error: unicodeModeError(state, (string.codePointAt(0) ?? 0) > 127),
  });
}
