import { computed } from "./computed-fields.ts";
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

/** What an untainted token has; sets of taints are replaced, never edited. */
export const noTaint: ReadonlySet<TaintKind> = new Set();

/** Gives a token a taint, which spreads to its containers and to the references to it. */
export function addTaint(token: Token, kind: TaintKind): void {
  const worklist = [token];
  for (let next = worklist.pop(); next; next = worklist.pop()) {
    if (!addOwnTaint(next, kind)) continue;
    if (!unstoppable.has(kind) && isBarrier(next)) continue;
    if (next.parent) worklist.push(next.parent);
    for (const dependent of next[computed]?.dependents ?? []) worklist.push(dependent);
  }
}

/** Makes a reference take over its target's taints, those of today and those to come. */
export function linkTaintDependent(reference: Token, target: Token): void {
  const fields = target[computed];
  if (fields) {
    fields.dependents ??= [];
    fields.dependents.push(reference);
  }
  for (const kind of ownTaint(target)) addTaint(reference, kind);
}

/** Returns a token's taints, with those that reach it, or anything inside it, through references. */
export function resolveTaint(token: Token): ReadonlySet<TaintKind> {
  const worklist = [token];
  for (let next = worklist.pop(); next; next = worklist.pop()) {
    const fields = next[computed];
    if (!fields?.isTaintOpen) continue;
    fields.isTaintOpen = false;
    if ("children" in next) for (const child of next.children ?? []) worklist.push(child);
    if (next.type === "backreference") addBackreferenceTaints(next, fields.state);
    for (const target of listTargets(next, fields.state)) {
      linkTaintDependent(next, target);
      worklist.push(target);
    }
  }
  return ownTaint(token);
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
  const own = ownTaint(token);
  if (own.has(kind)) return false;
  const holder = token[computed] ?? token;
  holder.taint = new Set(own).add(kind);
  return true;
}

/** The taints that have reached the token so far. */
function ownTaint(token: Token): ReadonlySet<TaintKind> {
  return (token[computed] ?? token).taint;
}

function isBarrier(token: Token): boolean {
  return token.type === "group" && barrierKinds.has(token.kind);
}
