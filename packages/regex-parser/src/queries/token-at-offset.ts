import type { StateView } from "../frame/state.ts";
import type { Token } from "../frame/tokens.ts";
import type { ParseResult } from "../parse.ts";

/** What stands at an offset of the parsed text. */
export interface TokenAtOffset {
  /** The token that covers the character at the offset. */
  containingToken: Token | undefined;
  previousToken: Token | undefined;
}

export interface TokenContextAtOffset extends TokenAtOffset {
  /** The state where the containing token begins, or the parse's last state. */
  state: StateView;
}

/** Finds the token at an offset in a parse's list. */
export function getTokenAtOffset(tokens: readonly Token[], offset: number): TokenAtOffset {
  let containing: Token | undefined;
  let endingBefore: Token | undefined;
  for (let index = countTokensUpTo(tokens, offset) - 1; index >= 0; index--) {
    const token = tokens[index]!;
    // From here on, whatever covers the offset as well starts further away.
    if (containing && token.position.start < containing.position.start) break;
    if (token.position.end <= offset) endingBefore ??= token;
    else if (!containing || isCloserContainer(token, containing)) containing = token;
  }
  return {
    containingToken: containing,
    previousToken: containing?.previousToken.physical ?? endingBefore,
  };
}

/** Finds the token at an offset together with the state that holds there. */
export function getTokenContextAtOffset(result: ParseResult, offset: number): TokenContextAtOffset {
  const found = getTokenAtOffset(result.tokens, offset);
  return { ...found, state: found.containingToken?.stateData ?? result.state };
}

/** How many tokens start at or before the offset; starts never decrease along the list. */
function countTokensUpTo(tokens: readonly Token[], offset: number): number {
  let low = 0;
  let high = tokens.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (tokens[middle]!.position.start <= offset) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** Whether a token that covers an offset stands for it better than another one that does. */
function isCloserContainer(token: Token, other: Token): boolean {
  const { start, end } = token.position;
  if (start !== other.position.start) return start > other.position.start;
  if (token.ignoreToken !== other.ignoreToken) return !token.ignoreToken;
  return end < other.position.end;
}
