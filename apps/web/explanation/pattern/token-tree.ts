import type { Span, Token, TokenOf } from "@sievelab/regex-parser";
import { repeatsOnlyEnd } from "../wording/literals.ts";
import { appendToLabel, type LabelList, type LabelParts } from "./label-parts.ts";
import { createNodeSource, type ExplanationNodeSource } from "./node-source.ts";

interface TreeNode<Node> {
  /** What the parser knows of it; of several characters in a row the first one. */
  token: Token;
  /** As written in the pattern. */
  string: string;
  /** The text that it stands for. */
  value: string;
  /**
   * What is inside it. Several characters in a row have one child each, a quoted literal of which a
   * quantifier repeats only the end has its two parts, and a chain of quantifiers has its links.
   */
  children: Node[];
  /** Of a conditional: the lookaround that decides. */
  condition: Node | null;
  /** What repeats it. */
  quantifier: Node | null;
}

/** A token with all that belongs to it. */
export interface TokenTreeNode extends TreeNode<TokenTreeNode> {
  position: Span;
  label: LabelList;
}

/** A part of a pattern as the explanation and the diagram show it. */
export interface ExplanationToken extends TreeNode<ExplanationToken> {
  source: ExplanationNodeSource;
}

/** The tree of a parsed pattern: its alternatives, each with what it matches in order. */
export function buildTokenTree(tokens: readonly Token[], labelParts: LabelParts): TokenTreeNode[] {
  const topLevel = tokens.filter(({ parent }) => parent === tokens[0]?.parent);
  return createNodes(topLevel, labelParts);
}

/** Numbers the nodes in the order of the pattern: the explanation and the diagram agree on them. */
export function finalizeTokenTree(
  nodes: readonly TokenTreeNode[],
  counter = { nextId: 0 },
): ExplanationToken[] {
  const finalize = (node: TokenTreeNode): ExplanationToken => {
    const { token, string, value, label, position, condition, children, quantifier } = node;
    return {
      source: createNodeSource(counter.nextId++, token, label, position),
      token,
      string,
      value,
      condition: condition && finalize(condition),
      children: children.map(finalize),
      quantifier: quantifier && finalize(quantifier),
    };
  };
  return nodes.map(finalize);
}

function createNodes(tokens: readonly Token[], labelParts: LabelParts): TokenTreeNode[] {
  const nodes: TokenTreeNode[] = [];
  // The characters of a class that stand side by side: one that comes again says nothing new.
  const seenMembers = new Set<string>();
  let previous: Token | undefined;
  for (const token of tokens) {
    if (isFolded(token)) continue;
    const isInRow = isPlainCharacter(token) && isPlainCharacter(previous);
    previous = token;
    if (token.parent?.type === "char-class") {
      if (!isInRow) seenMembers.clear();
      if (seenMembers.has(token.string)) continue;
      seenMembers.add(token.string);
      nodes.push(...createClassMembers(token, labelParts));
      continue;
    }
    const node = createNode(token, labelParts);
    const row = nodes.at(-1);
    if (isInRow && row) addToRow(row, node);
    else nodes.push(node);
  }
  return nodes;
}

/** Whether a token is told together with another one, or stands for nothing. */
function isFolded(token: Token): boolean {
  switch (token.type) {
    case "quantifier":
    case "quantifier-modifier":
    case "quantifier-multiplier":
      return true;
    case "group":
      return token.isClosing === true || isCondition(token);
    case "char-class":
      return token.kind === "right-bracket";
    case "js-char-class-quote":
      return token.kind === "close";
    case "text":
      return token.partOfRange || (token.kind === "plain" && token.ignoreToken);
    case "text-escape":
      return token.partOfRange;
    default:
      return false;
  }
}

/** Whether a token opens or closes the lookaround that a conditional asks. */
function isCondition(token: Token): boolean {
  return token.type === "group" && (token.openGroup ?? token).isCondition === true;
}

/** Whether a character makes one text with its like beside it. */
function isPlainCharacter(token: Token | undefined): boolean {
  return (
    token?.type === "text" && token.kind === "plain" && !token.quantifier && !token.isPoorlyPlaced
  );
}

function addToRow(row: TokenTreeNode, node: TokenTreeNode): void {
  if (row.children.length === 0) row.children.push({ ...row, children: [] });
  row.children.push(node);
  row.string += node.string;
  row.value += node.value;
  row.position = { start: row.position.start, end: node.position.end };
  // Between them can stand blanks that count for nothing.
  row.label = [...row.label.slice(0, 1), ...node.label.slice(1)];
}

function createNode(token: Token, labelParts: LabelParts): TokenTreeNode {
  const { quantifier } = token;
  const node: TokenTreeNode = {
    token,
    string: token.string,
    value: getTextValue(token),
    position: token.position,
    label: createLabel(token, labelParts),
    children: createNodes(token.children ?? [], labelParts),
    condition: null,
    quantifier: quantifier ? createQuantifierNode(quantifier, labelParts) : null,
  };
  if (token.type === "character-range") {
    node.string = `${token.leftToken?.string}${token.string}${token.rightToken?.string}`;
  } else if (token.type === "char-class") {
    node.children = groupOperands(node.children);
  } else if (token.type === "group" && token.condition) {
    node.condition = createNode(token.condition, labelParts);
  } else if (token.type === "text" && quantifier) {
    separateRepeatedEnd(node, token);
  }
  return node;
}

/** A quoted text within a class is as many members as it has characters. */
function createClassMembers(token: Token, labelParts: LabelParts): TokenTreeNode[] {
  const node = createNode(token, labelParts);
  return token.kind === "quoted-literals" ? splitQuotedText(node, Array.from(node.value)) : [node];
}

/** A quantifier after a quoted text repeats only its last character. */
function separateRepeatedEnd(node: TokenTreeNode, token: TokenOf<"text">): void {
  const { quantifier, value } = node;
  const { lastCharacter } = token;
  if (!quantifier || !lastCharacter || !repeatsOnlyEnd(token)) return;
  const [start, end] = splitQuotedText(node, [
    value.slice(0, -lastCharacter.length),
    lastCharacter,
  ]);
  if (!start || !end) return;
  node.children = [start, { ...end, quantifier, label: quantifier.label }];
  node.quantifier = null;
}

/** The pieces have no label: the quotes are around them all. */
function splitQuotedText(node: TokenTreeNode, texts: readonly string[]): TokenTreeNode[] {
  let end = node.position.start + "\\Q".length;
  return texts.map((text) => {
    const start = end;
    end += text.length;
    const position = { start, end };
    return { ...node, string: text, value: text, position, label: [], quantifier: null };
  });
}

/** Puts what follows an operator of a class under it. */
function groupOperands(members: readonly TokenTreeNode[]): TokenTreeNode[] {
  const grouped: TokenTreeNode[] = [];
  let operator: TokenTreeNode | undefined;
  for (const member of members) {
    if (member.token.type === "char-class-modifier") operator = member;
    else if (operator) {
      operator.children.push(member);
      continue;
    }
    grouped.push(member);
  }
  return grouped;
}

/** A chain such as `{2}{3}` has its links as children. */
function createQuantifierNode(token: TokenOf<"quantifier">, labelParts: LabelParts): TokenTreeNode {
  const node = createNode(token, labelParts);
  const links = token.multiplierTokens.length > 0 ? [token, ...token.multiplierTokens] : [];
  node.label = addQuantifierLabel([], token, labelParts);
  node.children = links.map((link) => createNode(link, labelParts));
  return node;
}

/** The text that a token stands for. */
export function getTextValue(token: Token): string {
  if (token.type !== "text") return token.string;
  if (token.content !== undefined) return token.content;
  if (token.kind === "plain") return token.ignoreToken ? "" : token.string;
  const code = token.codePoint ?? token.charCode;
  return code === undefined ? token.string : String.fromCodePoint(code);
}

/** What names a token in the explanation: all of it, with what repeats it. */
function createLabel(token: Token, labelParts: LabelParts): LabelList {
  const label: LabelList = [];
  const [first, last] = getEnds(token);
  if (first) appendToLabel(label, labelParts, first, last);
  return token.quantifier ? addQuantifierLabel(label, token.quantifier, labelParts) : label;
}

/** Comments can stand between a quantifier and its parts. */
function addQuantifierLabel(
  label: LabelList,
  quantifier: TokenOf<"quantifier">,
  labelParts: LabelParts,
): LabelList {
  const { modifierToken, multiplierTokens } = quantifier;
  appendToLabel(label, labelParts, quantifier);
  if (modifierToken) appendToLabel(label, labelParts, modifierToken);
  for (const multiplier of multiplierTokens) appendToLabel(label, labelParts, multiplier);
  return label;
}

/** The first and the last token of all that a token holds; an alternative is without its "|". */
function getEnds(token: Token): [first: Token | undefined, last: Token | undefined] {
  switch (token.type) {
    case "alternator": {
      const isShown = (child: Token) => !child.ignoreToken && !isCondition(child);
      return [token.children.find(isShown), token.children.findLast(isShown)];
    }
    case "character-range":
      return [token.leftToken, token.rightToken];
    case "group":
      return [token, token.closeGroup];
    case "char-class":
      return [token, token.closeClass];
    case "js-char-class-quote":
      return [token, token.closeQEscape];
    default:
      return [token, token];
  }
}
