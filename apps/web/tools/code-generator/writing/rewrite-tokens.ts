import type { Token } from "@sievelab/regex-parser";
import type { PatternSource } from "../code-language.ts";

/** The pattern with some of its tokens written anew; `write` gives nothing for those that stay. */
export function rewriteTokens<Source extends PatternSource>(
  source: Source,
  tokens: readonly Token[],
  write: (token: Token) => string | undefined,
): Source {
  const regex = tokens.reduceRight((text, token) => {
    const { start, end } = token.position;
    const written = write(token);
    return written === undefined ? text : text.slice(0, start) + written + text.slice(end);
  }, source.regex);
  return { ...source, regex };
}
