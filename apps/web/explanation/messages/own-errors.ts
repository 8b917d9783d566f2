import { ParserErrorCode, type Token } from "@sievelab/regex-parser";

/** The erroneous tokens, without those that only share the fault of another one. */
export function listOwnErrors(
  tokens: readonly Token[],
): (readonly [token: Token, error: ParserErrorCode])[] {
  // Openers that were not read as such leave their closing parentheses alone.
  let brokenOpeners = 0;
  return tokens.flatMap((token, index) => {
    const { error } = token;
    if (!error || listCauses(tokens, index).some((cause) => cause?.error)) return [];
    if (token.type === "group") {
      if (error === ParserErrorCode.GROUP_CLOSING_PARENTHESIS_UNMATCHED && brokenOpeners > 0) {
        brokenOpeners--;
        return [];
      }
      if (!token.isClosing && !token.closeGroup) brokenOpeners++;
    }
    return [[token, error] as const];
  });
}

/** The tokens with which a token is in error: its opening parenthesis, what it repeats, joins or steps over. */
function listCauses(tokens: readonly Token[], index: number): readonly (Token | undefined)[] {
  const token = tokens[index]!;
  if (token.type === "character-range") return [tokens[index - 1], tokens[index + 1]];
  if (token.type === "quantifier") {
    // Right behind the opening of a lookbehind it is the cause: that has no width because of it.
    const isFirst = token.error === ParserErrorCode.QUANTIFIER_AFTER_GROUP_OPEN;
    const previous = token.previousToken.logical;
    const isCause = isFirst && previous?.error === ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH;
    return isCause ? [] : [previous];
  }
  if (token.type !== "group") return [];
  // What could not be read has no width.
  return token.error === ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH && token.closeGroup
    ? tokens.slice(index + 1, tokens.indexOf(token.closeGroup, index))
    : [token.openGroup];
}
