import { ParserErrorCode, type Token } from "@sievelab/regex-parser";

/** The erroneous tokens, without those that only share the fault of another one. */
export function listOwnErrors(
  tokens: readonly Token[],
): (readonly [token: Token, error: ParserErrorCode])[] {
  // Openers that were not read as such leave their closing parentheses alone.
  let brokenOpeners = 0;
  return tokens.flatMap((token, index) => {
    const { error } = token;
    if (!error || findCause(token, tokens[index + 1])) return [];
    if (isLeftAlone(token) && brokenOpeners > 0) {
      brokenOpeners--;
      return [];
    }
    if (isBrokenOpener(token)) brokenOpeners++;
    return [[token, error] as const];
  });
}

/** Gives the token whose fault an erroneous one shares, or that one itself. */
export function findFaultyToken(token: Token): Token {
  const siblings = token.parent?.children ?? [];
  const cause = isLeftAlone(token)
    ? findBrokenOpener(token)
    : findCause(token, siblings[siblings.indexOf(token) + 1]);
  return cause ? findFaultyToken(cause) : token;
}

const isLeftAlone = ({ error }: Token) =>
  error === ParserErrorCode.GROUP_CLOSING_PARENTHESIS_UNMATCHED;

const isBrokenOpener = (token: Token) =>
  token.type === "group" && token.error !== undefined && !token.isClosing && !token.closeGroup;

function findBrokenOpener(closer: Token): Token | undefined {
  let closers = 0;
  for (const token of listBefore(closer)) {
    if (isLeftAlone(token)) closers++;
    if (isBrokenOpener(token) && closers-- === 0) return token;
  }
  return undefined;
}

function* listBefore(token: Token, end?: Token): Generator<Token> {
  let before = token.previousToken.physical;
  for (; before && before !== end; before = before.previousToken.physical) yield before;
}

/** The erroneous token that a token opens with, repeats, joins, steps over or refers to. */
function findCause(token: Token, next: Token | undefined): Token | undefined {
  const { error, previousToken } = token;
  switch (token.type) {
    case "character-range":
      return [previousToken.physical, next].find((end) => end?.error);
    case "quantifier": {
      // Right behind the opening of a lookbehind it is the cause: that has no width because of it.
      const isFirst = error === ParserErrorCode.QUANTIFIER_AFTER_GROUP_OPEN;
      const previous = previousToken.logical;
      const isCause = isFirst && previous?.error === ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH;
      return previous?.error && !isCause ? previous : undefined;
    }
    case "group": {
      if (!error || !widthErrors.has(error) || !token.closeGroup) {
        return token.openGroup?.error ? token.openGroup : undefined;
      }
      // What could not be read has no width.
      return [...listBefore(token.closeGroup, token)].findLast((inside) => inside.error);
    }
    case "error-token": {
      // The braces of an escape that was not read, or the second half of "$$".
      const before = previousToken.physical;
      const isRest =
        (token.string === "{" && before?.string.startsWith("\\")) ||
        (token.string === "$" && before?.string === "$");
      return isRest && before?.error ? before : undefined;
    }
    default:
      return undefined;
  }
}

const widthErrors = new Set<ParserErrorCode>([
  ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH,
  ParserErrorCode.PCRE2_LOOKBEHIND_MAX_LENGTH_EXCEEDED,
]);
