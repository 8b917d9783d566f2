import type { ParserOptions } from "../frame/state.ts";
import { type ParseResult, parseRegex, parseSubstitution } from "../parse.ts";

/** The parser knows a repeated call by its options record, so every earlier result keeps one. */
const optionsOfResults = new WeakMap<ParseResult, ParserOptions>();

/** Parses a text under the settings of an earlier parse. */
export function reparseLike(text: string, earlier: ParseResult): ParseResult {
  const { env, flags } = earlier.state;
  let options = optionsOfResults.get(earlier);
  if (!options) {
    options = {
      flavor: env.flavor,
      delimiter: env.delimiter,
      featureFlags: { [env.flavor]: env.featureFlags },
      flags: flags.initial.join(""),
      decomposeQuotedLiterals: env.decomposeQuotedLiterals,
    };
    optionsOfResults.set(earlier, options);
  }
  return env.mode === "regex" ? parseRegex(text, options) : parseSubstitution(text, options);
}
