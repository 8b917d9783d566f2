import type { ParseResult, Token } from "@sievelab/regex-parser";

/** What a token says; a character says the same whether it is escaped or not. */
function describeToken(token: Token): string {
  const { type, string } = token;
  // Spaces may part it from its quantifier.
  if (type === "quantifier-modifier") return string;
  if (type !== "text" && type !== "text-escape") return `\n${type} ${string}`;
  const codePoint = (type === "text" ? token.codePoint : undefined) ?? token.charCode;
  return `\n${codePoint === undefined ? string : String.fromCodePoint(codePoint)}`;
}

/** Whether two patterns are read alike, but for what takes no part in matching. */
export function hasSameMeaning(...patterns: [ParseResult, ParseResult]): boolean {
  const [first, second] = patterns.map(({ tokens }) =>
    tokens
      .filter(({ type, ignoreToken }) => type !== "comment" && !ignoreToken)
      .map(describeToken)
      .join(""),
  );
  return first === second;
}
