import { createPatternAlternatorToken } from "./families/groups/index.ts";
import { runTokenizers } from "./frame/driver.ts";
import { createParserState, type ParserOptions, type ParserState } from "./frame/state.ts";
import { createContext } from "./frame/templates.ts";
import type { Token } from "./frame/tokens.ts";
import { getRegexGrammar, getSubstitutionGrammar } from "./grammars/index.ts";

/** A parsed text. Results are remembered and shared: nobody may change one. */
export interface ParseResult {
  source: string;
  /** Every token in source order, children after their parent. */
  tokens: readonly Token[];
  /** At least one token carries an error. */
  patternError: boolean;
  /** The state as the parse left it. */
  state: ParserState;
}

type Parse = (source: string, options: ParserOptions) => ParseResult;

/**
 * Parses a pattern.
 *
 * The same text with the very same options record gives the result of the last call, so callers keep one record.
 */
export const parseRegex = rememberLast((source, options) => {
  const state = createParserState("regex", options, source);
  const { token } = createPatternAlternatorToken(createContext(state, { start: 0, end: 0 }));
  const tokens = runTokenizers(getRegexGrammar(options.flavor), source, state, token);
  return { source, tokens, patternError: state.status.patternError, state };
});

/** Parses a replacement string; it remembers its last result as `parseRegex` does. */
export const parseSubstitution = rememberLast((source, options) => {
  const state = createParserState("substitution", options, source);
  const tokens = runTokenizers(getSubstitutionGrammar(options.flavor), source, state);
  return { source, tokens, patternError: state.status.patternError, state };
});

function rememberLast(parse: Parse): Parse {
  let last: { source: string; options: ParserOptions; result: ParseResult } | undefined;
  return (source, options) => {
    if (last?.source !== source || last.options !== options) {
      last = { source, options, result: parse(source, options) };
    }
    return last.result;
  };
}
