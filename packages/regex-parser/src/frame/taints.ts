import type { ParserState } from "./state.ts";
import type { BackreferenceToken, GroupToken, Token } from "./tokens.ts";

/** What a token contains or refers to that some flavours restrict, mostly inside lookbehinds. */
export type TaintKind =
  | "backreference"
  | "code-unit"
  | "duplicate-name-backreference"
  | "grapheme"
  | "match-reset"
  | "returned-captures"
  | "string-member";

/** The taints that no barrier stops. */
const unstoppable: ReadonlySet<TaintKind> = new Set<TaintKind>(["match-reset", "string-member"]);

/** Groups that keep a stoppable taint to themselves; lookbehinds are not among them. */
const barrierKinds: ReadonlySet<GroupToken["kind"]> = new Set<GroupToken["kind"]>([
  "positive-lookahead",
  "negative-lookahead",
  "non-atomic-positive-lookahead",
  "define-structure",
  "scan-substring",
]);

export const noTaint: ReadonlySet<TaintKind> = new Set();

/** Where a token keeps the taints that have reached it so far; the set is replaced, never edited. */
export const ownTaint = Symbol("ownTaint");

/** Where a container or a reference keeps what it needs to find further taints. */
export const taintLinks = Symbol("taintLinks");

export interface TaintLinks {
  /** Taints can still arrive through references. */
  isOpen: boolean;
  /** The references that take over the token's taints. */
  dependents: Token[] | undefined;
  state: ParserState;
}

/** Gives a token a taint, which spreads to its containers and to the references to it. */
export function addTaint(token: Token, kind: TaintKind): void {
  const worklist = [token];
  for (let next = worklist.pop(); next; next = worklist.pop()) {
    if (!addOwnTaint(next, kind)) continue;
    if (!unstoppable.has(kind) && isBarrier(next)) continue;
    if (next.parent) worklist.push(next.parent);
    for (const dependent of next[taintLinks]?.dependents ?? []) worklist.push(dependent);
  }
}

/** Makes a reference take over its target's taints, those of today and those to come. */
function linkTaintDependent(reference: Token, target: Token): void {
  const links = target[taintLinks];
  if (links) {
    links.dependents ??= [];
    links.dependents.push(reference);
  }
  for (const kind of target[ownTaint]) addTaint(reference, kind);
}

/** Returns a token's taints, with those that reach it, or anything inside it, through references. */
export function resolveTaint(token: Token): ReadonlySet<TaintKind> {
  const worklist = [token];
  for (let next = worklist.pop(); next; next = worklist.pop()) {
    const links = next[taintLinks];
    if (!links?.isOpen) continue;
    links.isOpen = false;
    for (const child of next.children ?? []) worklist.push(child);
    if (next.type === "backreference") addBackreferenceTaints(next, links.state);
    for (const target of listTargets(next, links.state)) {
      linkTaintDependent(next, target);
      worklist.push(target);
    }
  }
  return token[ownTaint];
}

function addBackreferenceTaints(token: BackreferenceToken, state: ParserState): void {
  const { kind, reference } = token;
  if (token.referencedToken) addTaint(token, "backreference");
  if (kind !== "named" || reference === undefined) return;
  const { firstTokenBySubpattern, tokenBySubpattern } = state.tables;
  if (firstTokenBySubpattern.get(reference) !== tokenBySubpattern.get(reference)) {
    addTaint(token, "duplicate-name-backreference");
  }
}

/** What a reference refers to; the whole pattern for a recursion. */
function listTargets(token: Token, state: ParserState): readonly Token[] {
  if (token.type !== "backreference" && token.type !== "subroutine") return [];
  if (token.kind === "pattern") return state.tables.patternAlternators;
  return token.referencedToken ? [token.referencedToken] : [];
}

/** Returns whether the token did not have the taint yet. */
function addOwnTaint(token: Token, kind: TaintKind): boolean {
  if (token[ownTaint].has(kind)) return false;
  token[ownTaint] = new Set(token[ownTaint]).add(kind);
  return true;
}

function isBarrier(token: Token): boolean {
  return token.type === "group" && barrierKinds.has(token.kind);
}
