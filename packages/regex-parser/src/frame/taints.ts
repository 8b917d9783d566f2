import { lazyField } from "./lazy-field.ts";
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

interface PendingTaint {
  /** What the token has been given so far. */
  own: ReadonlySet<TaintKind>;
  state: ParserState;
}

/** The references and containers whose taints nobody has read yet. */
const pending = new WeakMap<Token, PendingTaint>();

/** The references that take over a token's taints. */
const dependents = new WeakMap<Token, Token[]>();

const lazyTaint = lazyField("taint", resolveTaint);

/** Leaves the taints that reach a token through references open until its taint is read. */
export function deferTaint(token: Token, state: ParserState): void {
  pending.set(token, { own: token.taint, state });
  Object.defineProperty(token, "taint", lazyTaint);
}

/** Gives a token a taint, which spreads to its containers and to the references to it. */
export function addTaint(token: Token, kind: TaintKind): void {
  const worklist = [token];
  for (let next = worklist.pop(); next; next = worklist.pop()) {
    if (!addOwnTaint(next, kind)) continue;
    if (!unstoppable.has(kind) && isBarrier(next)) continue;
    if (next.parent) worklist.push(next.parent);
    for (const dependent of dependents.get(next) ?? []) worklist.push(dependent);
  }
}

/** Makes a reference take over its target's taints, those of today and those to come. */
export function linkTaintDependent(reference: Token, target: Token): void {
  const linked = dependents.get(target);
  if (linked) linked.push(reference);
  else dependents.set(target, [reference]);
  for (const kind of ownTaint(target)) addTaint(reference, kind);
}

/** Settles the taints that reach a token, or anything inside it, through references. */
export function resolveTaint(token: Token): void {
  const worklist = [token];
  for (let next = worklist.pop(); next; next = worklist.pop()) {
    const entry = pending.get(next);
    if (!entry) continue;
    pending.delete(next);
    next.taint = entry.own;
    if ("children" in next) for (const child of next.children ?? []) worklist.push(child);
    if (next.type === "backreference") addBackreferenceTaints(next, entry.state);
    for (const target of listTargets(next, entry.state)) {
      linkTaintDependent(next, target);
      worklist.push(target);
    }
  }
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
  const extended = new Set(own).add(kind);
  const entry = pending.get(token);
  if (entry) entry.own = extended;
  else token.taint = extended;
  return true;
}

function ownTaint(token: Token): ReadonlySet<TaintKind> {
  return pending.get(token)?.own ?? token.taint;
}

function isBarrier(token: Token): boolean {
  return token.type === "group" && barrierKinds.has(token.kind);
}
