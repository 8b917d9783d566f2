import type { ParserState } from "../../frame/state.ts";
import {
  type BackreferenceToken,
  type GroupToken,
  isLookahead,
  type SubroutineToken,
  type Token,
} from "../../frame/tokens.ts";

/** Whether a reference inside a lookbehind leads back to that lookbehind. */
export function referenceReachesLookbehind(
  token: BackreferenceToken | SubroutineToken,
  lookbehind: GroupToken,
  state: ParserState,
): boolean {
  // A call of the whole pattern calls the lookbehind with it.
  if (token.kind === "pattern") return true;
  const { referencedToken } = token;
  return referencedToken !== undefined && reachesToken(referencedToken, lookbehind, state);
}

/** What can be entered from a token: itself, and every group that references from there lead to. */
type Entries = ReadonlySet<Token> | "whole-pattern";

/** What the searches of one parse share. */
interface Searches {
  known: Map<Token, Entries>;
  stepsLeft: number;
}

/**
 * How far all searches of a parse may go together.
 *
 * Thousands of groups that call each other would take minutes. What has not been found by then is left to the engine,
 * which gives up on such lookbehinds much earlier.
 */
const MAX_STEPS = 200_000;

const searchesByParse = new WeakMap<ParserState, Searches>();

/** Whether a token contains another one, or refers to something that does; for patterns read to their end. */
function reachesToken(start: Token, target: Token, state: ParserState): boolean {
  const searches = searchesByParse.get(state) ?? { known: new Map(), stepsLeft: MAX_STEPS };
  searchesByParse.set(state, searches);
  const entries = searches.known.get(start) ?? findEntries(start, searches);
  searches.known.set(start, entries);
  if (entries === "whole-pattern") return true;
  let container: Token | undefined = target;
  while (container && searches.stepsLeft-- > 0) {
    if (entries.has(container)) return true;
    container = container.parent;
  }
  return false;
}

function findEntries(start: Token, searches: Searches): Entries {
  const entries = new Set([start]);
  const visited = new Set<Token>();
  const stack = [start];
  for (let token = stack.pop(); token && searches.stepsLeft-- > 0; token = stack.pop()) {
    // The engine does not follow references inside lookaheads.
    if (visited.has(token) || isLookahead(token)) continue;
    visited.add(token);
    if (token.type === "subroutine" && token.kind === "pattern") return "whole-pattern";
    if ((token.type === "backreference" || token.type === "subroutine") && token.referencedToken) {
      entries.add(token.referencedToken);
      stack.push(token.referencedToken);
    }
    for (const child of token.children ?? []) stack.push(child);
  }
  return entries;
}
