import { createPatternAlternatorToken } from "./families/groups/index.ts";
import { type FlavorGrammar, runTokenizers } from "./frame/driver.ts";
import { ParserErrorCode } from "./frame/error-codes.ts";
import { createParserState, type ParserOptions } from "./frame/state.ts";
import { createContext } from "./frame/templates.ts";
import type { Token } from "./frame/tokens.ts";
import type {} from "./grammars/index.ts";
import { parseRegex } from "./parse.ts";

/** Reads a pattern with a grammar made for a test, the way a flavour's own grammar is run. */
export function parseWith(
  grammar: FlavorGrammar,
  source: string,
  options: Partial<ParserOptions> = {},
) {
  const state = createParserState("regex", { flavor: "pcre2", flags: "", ...options });
  const { token } = createPatternAlternatorToken(createContext(state, { start: 0, end: 0 }));
  const tokens = runTokenizers(grammar, source, state, token);
  return { state, tokens, errors: listErrors(tokens) };
}

/** Parses a pattern, of PCRE2 unless the options say otherwise. */
export function parsePattern(pattern: string, options: Partial<ParserOptions> = {}) {
  const { state, tokens } = parseRegex(pattern, { flavor: "pcre2", flags: "", ...options });
  return { state, tokens, errors: listErrors(tokens) };
}

const errorNames = new Map<number, string>(
  Object.entries(ParserErrorCode).map(([name, code]) => [code, name]),
);

/** Each token with an error, as its text and the error's name. */
export function listErrors(tokens: readonly Token[]): string[] {
  return tokens.flatMap(({ string, error }) =>
    error ? [`${string} ${errorNames.get(error)}`] : [],
  );
}

/** The token that starts at a place and stands for text. */
export function tokenAt(tokens: readonly Token[], start: number): Token {
  const token = tokens.find(({ string, position }) => string !== "" && position.start === start);
  if (!token) throw new Error(`No token at ${start}`);
  return token;
}
