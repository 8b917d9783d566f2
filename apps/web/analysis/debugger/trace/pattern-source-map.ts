import { getTokenHighlight, isLookaround, parseRegex, type Token } from "@sievelab/regex-parser";
import { PARSER_FEATURE_FLAGS, type PatternSpan } from "../../../engines/index.ts";

/** One node of the pattern as the debugger sees it. */
export interface PatternNode {
  /** With the quantifier that follows. */
  source: PatternSpan;
  parent: PatternNode | null;
  kind: "group" | "assertion" | "sequence" | "call" | "item";
  isAssertion: boolean;
  /** Of a call: the stretch of the called group, or the whole pattern. */
  target: PatternSpan | null;
}

type Alternator = Extract<Token, { type: "alternator" }>;
type Subroutine = Extract<Token, { type: "subroutine" }>;

/** What the engine comes to at a place of the pattern. */
export interface PatternSourceEntry {
  node: PatternNode;
  /** Coming here ends the node. */
  boundary: boolean;
}

/** By the offset in the pattern. */
export type PatternSourceMap = (PatternSourceEntry | undefined)[];

export function buildPatternSourceMap(
  pattern: string,
  flags: string,
  delimiter: string,
): PatternSourceMap {
  const { tokens } = parseRegex(pattern, {
    flavor: "pcre2",
    flags,
    delimiter,
    featureFlags: PARSER_FEATURE_FLAGS,
    invalidFlagsBehavior: "sanitize",
    decomposeQuotedLiterals: true,
  });
  const nodes = new Map<Token, PatternNode | null>();
  // Parents come before their children, so no call goes deeper than one level.
  const getNode = (token: Token | undefined): PatternNode | null => {
    if (!token) return null;
    if (token.type === "group" && token.openGroup) return getNode(token.openGroup);
    let node = nodes.get(token);
    if (node === undefined) {
      node = createNode(token, getNode(token.parent), pattern.length);
      nodes.set(token, node);
    }
    return node;
  };
  for (const token of tokens) getNode(token);
  joinLiterals(tokens, nodes);

  const map: PatternSourceMap = [];
  const topLevel = tokens.filter((token) => token.type === "alternator" && !token.parent);
  for (const token of tokens) {
    if (token.ignoreToken) continue;
    const isClosing = token.type === "group" && token.isClosing === true;
    const node = getNode(
      token.type === "alternator" ? getPreviousAlternative(token, topLevel) : token,
    );
    const boundary = isClosing || token.type === "alternator";
    if (node) map[token.position.start] = { node, boundary };
  }
  return map;
}

function createNode(
  token: Token,
  parent: PatternNode | null,
  patternLength: number,
): PatternNode | null {
  if (token.type === "group" && token.kind === "define-structure") return parent;
  if (token.type === "alternator" && !isRealAlternative(token)) return parent;
  const { primary, secondary } = getTokenHighlight(token);
  const extent = token.type === "alternator" ? secondary : primary;
  if (!extent) return parent;
  const { quantifier } = (token.type === "group" && token.closeGroup) || token;
  const end = (quantifier?.modifierToken ?? quantifier)?.position.end ?? extent.end;
  const isWordEdge = token.type === "meta" && token.kind === "word-boundary";
  const isAnchor = token.type === "meta" && token.kind === "anchor";
  return {
    source: { offset: extent.start, length: end - extent.start },
    parent,
    kind: getKind(token),
    isAssertion:
      isLookaround(token) || isAnchor || isWordEdge || token.type === "posix-word-boundary",
    target: token.type === "subroutine" ? getTarget(token, patternLength) : null,
  };
}

/** The group that is called; a recursion of the whole pattern refers to none. */
function getTarget({ referencedToken }: Subroutine, patternLength: number): PatternSpan {
  const group = referencedToken && getTokenHighlight(referencedToken).primary;
  if (!group) return { offset: 0, length: patternLength };
  return { offset: group.start, length: group.end - group.start };
}

function getKind(token: Token): PatternNode["kind"] {
  if (token.type === "group") return isLookaround(token) ? "assertion" : "group";
  if (token.type === "alternator") return "sequence";
  return token.type === "subroutine" ? "call" : "item";
}

/** One of several in a group, with more than one token. */
function isRealAlternative({ parent, children }: Alternator): boolean {
  return parent !== undefined && children.length > 1 && (parent.children?.length ?? 0) > 1;
}

/** Coming to a "|" ends the alternative before it. */
function getPreviousAlternative(token: Alternator, topLevel: Token[]): Token | undefined {
  const siblings = token.parent?.children ?? topLevel;
  return siblings[siblings.indexOf(token) - 1];
}

/** Gives each run of plain characters one parent. */
function joinLiterals(tokens: readonly Token[], nodes: Map<Token, PatternNode | null>): void {
  let run: Token[] = [];
  const endRun = () => {
    const [first, last] = [run[0], run.at(-1)];
    if (first && last && run.length > 1) {
      const source = {
        offset: first.position.start,
        length: last.position.end - first.position.start,
      };
      const parent = nodes.get(first)?.parent ?? null;
      const isParent =
        parent?.source.offset === source.offset && parent.source.length === source.length;
      const sequence: PatternNode = isParent
        ? parent
        : { source, parent, kind: "sequence", isAssertion: false, target: null };
      for (const token of run) Object.assign(nodes.get(token)!, { parent: sequence });
    }
    run = [];
  };
  for (const token of tokens) {
    const isPlain = token.type === "text" && !token.ignoreToken && !token.quantifier;
    const previous = run.at(-1);
    const isNext =
      previous?.parent === token.parent && previous?.position.end === token.position.start;
    if (!isPlain || !isNext) endRun();
    if (isPlain) run.push(token);
  }
  endRun();
}
