import { isOpenField } from "./open-fields.ts";
import type { ParserState } from "./state.ts";
import type { BackreferenceToken, GroupToken, SubroutineToken, Token } from "./tokens.ts";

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

/** The parses of the references, whose targets can be anywhere in the pattern. */
const parsesOfReferences = new WeakMap<Token, ParserState>();

/** What tokens have been given while their taint was open. */
const earlyTaints = new WeakMap<Token, ReadonlySet<TaintKind>>();

/** The references that take over a token's taints. */
const dependents = new WeakMap<Token, Token[]>();

export const noTaint: ReadonlySet<TaintKind> = new Set();

/** Lets a reference find its targets when its taint is first read. */
export function rememberParse(
  reference: BackreferenceToken | SubroutineToken,
  state: ParserState,
): void {
  parsesOfReferences.set(reference, state);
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
    if (!isOpenField(next, "taint")) continue;
    next.taint = ownTaint(next);
    if ("children" in next) for (const child of next.children ?? []) worklist.push(child);
    const state = parsesOfReferences.get(next);
    if (!state) continue;
    if (next.type === "backreference") addBackreferenceTaints(next, state);
    for (const target of listTargets(next, state)) {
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
  if (isOpenField(token, "taint")) earlyTaints.set(token, extended);
  else token.taint = extended;
  return true;
}

function ownTaint(token: Token): ReadonlySet<TaintKind> {
  return isOpenField(token, "taint") ? (earlyTaints.get(token) ?? noTaint) : token.taint;
}

function isBarrier(token: Token): boolean {
  return token.type === "group" && barrierKinds.has(token.kind);
}
