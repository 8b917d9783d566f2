import type { ParserOptions, ParserState } from "./state.ts";
import type { Token } from "./tokens.ts";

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

export declare function parseRegex(source: string, options: ParserOptions): ParseResult;
export declare function parseSubstitution(source: string, options: ParserOptions): ParseResult;
