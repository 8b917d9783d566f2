import { getTokenHighlight, type ParseResult, type Span, type Token } from "@sievelab/regex-parser";
import type { ConversionRule, Rejection, RuleOutput } from "../repair/conversion-rule.ts";
import { getCharacter } from "../sets/token-sets.ts";

/** A stretch of the source that spells a part of a construct. */
export interface SourceFragment extends Span {
  owner: ConversionNode;
}

/** A construct of the source. Its extent reaches over everything inside it, as from "(" to ")". */
export interface ConversionNode extends Span {
  /** Absent for the root and for nodes that rules add. */
  token: Token | undefined;
  /** Why a rule added this node. */
  cause?: Token;
  /** Of a character that the source's flavour reads as two. */
  secondHalf?: Token;
  /** The place in the graph's list. */
  order: number;
  parent: ConversionNode | undefined;
  children: ConversionNode[];
  /** In source order. */
  fragments: SourceFragment[];
  /** These are decided before this one. */
  observes: Set<ConversionNode>;
  /** Without these this one stays as the source has it; they are decided before it too. */
  requires: Set<ConversionNode>;
  /** Those that observe or require this one. */
  dependents: Set<ConversionNode>;
  rule: ConversionRule | undefined;
  /** What failed since the rule last started anew, oldest first. */
  rejected: readonly Rejection[];
  output: RuleOutput | undefined;
  /** The output passed its check, or the rule gave up. */
  isSettled: boolean;
  /** False while a text stands for the whole of something around it. */
  isActive: boolean;
}

export interface ConversionGraph {
  source: string;
  tokens: readonly Token[];
  root: ConversionNode;
  nodes: ConversionNode[];
  /** Of all nodes, in source order. */
  fragments: SourceFragment[];
  nodeByToken: ReadonlyMap<Token, ConversionNode>;
}

function createNode(token: Token | undefined, { start, end }: Span, order: number): ConversionNode {
  return {
    token,
    start,
    end,
    order,
    parent: undefined,
    children: [],
    fragments: [],
    observes: new Set(),
    requires: new Set(),
    dependents: new Set(),
    rule: undefined,
    rejected: [],
    output: undefined,
    isSettled: false,
    isActive: true,
  };
}

/** Makes a node for each construct of a parsed text. */
export function buildConversionGraph({ source, tokens }: ParseResult): ConversionGraph {
  const root = createNode(undefined, { start: 0, end: source.length }, 0);
  const nodes = [root];
  const nodeByToken = new Map<Token, ConversionNode>();
  const firstHalves = mayHoldHalves.test(source) ? pairHalves(tokens) : new Map<Token, Token>();
  const getOwner = (token: Token) => firstHalves.get(token) ?? getSpeller(token);
  for (const token of tokens) {
    const first = firstHalves.get(token);
    const whole = first && nodeByToken.get(first);
    if (whole) Object.assign(whole, { secondHalf: token, end: token.position.end });
    if (getOwner(token) !== token) continue;
    const node = createNode(token, getExtent(token), nodes.length);
    nodes.push(node);
    nodeByToken.set(token, node);
  }
  const quotedBy = listQuotedCharacters(tokens);
  for (const node of nodes) {
    if (!node.token) continue;
    const container = quotedBy.get(node.token) ?? getContainer(node.token);
    node.parent = (container && nodeByToken.get(container)) ?? root;
  }
  for (const node of nodes) {
    const atom = node.token?.type === "quantifier" ? node.token.quantifiedToken : undefined;
    const atomNode = atom && nodeByToken.get(atom);
    if (!atomNode) continue;
    node.parent = atomNode.parent;
    atomNode.parent = node;
    // The quantifier behind a quotation repeats its last character, whose node then reaches past the quotation.
    const quotation = quotedBy.get(atom);
    const quotationNode = quotation && nodeByToken.get(quotation);
    if (quotationNode) quotationNode.end = Math.max(quotationNode.end, node.end);
  }
  for (const node of nodes) node.parent?.children.push(node);
  const fragments = tokens.flatMap((token) => {
    const owner = getOwner(token);
    const node = owner && nodeByToken.get(owner);
    return node ? listOwnSpans(token).map((span) => addFragment(node, span)) : [];
  });
  fragments.sort((a, b) => a.start - b.start);
  return { source, tokens, root, nodes, fragments, nodeByToken };
}

/** Puts a node that no token stands for between a node and some of its children. */
export function insertNode(
  graph: ConversionGraph,
  parent: ConversionNode,
  extent: Span,
): ConversionNode {
  const node = createNode(undefined, extent, graph.nodes.length);
  graph.nodes.push(node);
  const isInside = ({ start, end }: Span) => start >= extent.start && end <= extent.end;
  node.parent = parent;
  node.children = parent.children.filter(isInside);
  for (const child of node.children) child.parent = node;
  parent.children = [...parent.children.filter((child) => !isInside(child)), node];
  return node;
}

export function observe(node: ConversionNode, other: ConversionNode | undefined): void {
  if (!other || other === node) return;
  node.observes.add(other);
  other.dependents.add(node);
}

export function require(node: ConversionNode, other: ConversionNode | undefined): void {
  if (!other || other === node) return;
  node.requires.add(other);
  other.dependents.add(node);
}

/** A first half, or an escape that may stand for one. */
const mayHoldHalves = /[\ud800-\udbff]|\\[ux]\{?d[89ab]/i;

/** The first half of each character that is read as two, by the second one; what is repeated or in a class is two. */
function pairHalves(tokens: readonly Token[]): Map<Token, Token> {
  const pairs = tokens.flatMap((token, index): [Token, Token][] => {
    const next = tokens[index + 1];
    return next && getCharacter([token, next]) !== undefined ? [[next, token]] : [];
  });
  return new Map(pairs);
}

/** The first token of the construct that a token helps to spell; none for an alternative without a "|". */
function getSpeller(token: Token): Token | undefined {
  switch (token.type) {
    case "group":
      return token.openGroup ?? token;
    case "char-class":
      return token.openClass ?? token;
    case "js-char-class-quote":
      return token.openQEscape ?? token;
    case "quantifier-modifier":
      return token.modifiedToken;
    case "char-class-modifier":
      return token.parent;
    case "alternator":
      return token.invisible ? undefined : token;
    default:
      return token;
  }
}

/** The token inside which another one stands: a range for its ends, a group for what its alternatives hold. */
function getContainer(token: Token): Token | undefined {
  if ("rangeToken" in token && token.rangeToken) return token.rangeToken;
  let { parent } = token;
  while (parent?.type === "alternator") parent = parent.parent;
  return parent;
}

function getExtent(token: Token): Span {
  const { start } = token.position;
  const closer = getCloser(token);
  if (closer) return { start, end: closer.position.end };
  if (token.type === "quantifier") {
    const atom = token.quantifiedToken;
    return {
      start: atom ? getExtent(atom).start : start,
      end: (token.modifierToken ?? token).position.end,
    };
  }
  return (token.type === "character-range" && getTokenHighlight(token).primary) || token.position;
}

/** Also of a construct with an error. */
function getCloser(token: Token): Token | undefined {
  switch (token.type) {
    case "group":
      return token.closeGroup;
    case "char-class":
      return token.closeClass;
    case "js-char-class-quote":
      return token.closeQEscape;
    default:
      return undefined;
  }
}

/** The quotation of each character that has a token of its own inside one. */
function listQuotedCharacters(tokens: readonly Token[]): Map<Token, Token> {
  return new Map(
    tokens.flatMap((token) =>
      token.kind === "decomposed-quoted-literal"
        ? (token.children ?? []).map((child): [Token, Token] => [child, token])
        : [],
    ),
  );
}

/** What a token spells itself: of a quotation, only its marks. */
function listOwnSpans(token: Token): Span[] {
  const { start, end } = token.position;
  const first = token.kind === "decomposed-quoted-literal" ? token.children?.[0] : undefined;
  const last = token.children?.at(-1);
  const spans =
    first && last
      ? [
          { start, end: first.position.start },
          { start: last.position.end, end },
        ]
      : [{ start, end }];
  return spans.filter((span) => span.end > span.start);
}

function addFragment(owner: ConversionNode, { start, end }: Span): SourceFragment {
  const fragment = { owner, start, end };
  owner.fragments.push(fragment);
  return fragment;
}
