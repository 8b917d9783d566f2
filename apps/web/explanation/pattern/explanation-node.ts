import { isLookaround, type Token } from "@sievelab/regex-parser";
import { type ExplanationContent, messageContent } from "../content/explanation-content.ts";
import { explainToken } from "../wording/explain-token.ts";
import { describeQuantifiedContent, explainQuantifier } from "../wording/repetition.ts";
import type { ExplanationNodeSource } from "./node-source.ts";
import type { ExplanationToken } from "./token-tree.ts";

/** A line of the explanation with what stands beneath it. */
export interface ExplanationNode {
  /** Null for a line about the whole pattern. */
  token: Token | null;
  source: ExplanationNodeSource;
  /** All parts of the tree that the line speaks of, its own first. */
  tokenIds: number[];
  content: ExplanationContent;
  /** The words are a heading before the piece of pattern, not an explanation behind it. */
  isHeading: boolean;
  /** What the line adds where nothing stands beneath it. */
  continuation: ExplanationContent;
  /** Further lines, before what is inside. */
  details: ExplanationContent[];
  /** What is inside, in the order of the pattern. */
  children: ExplanationNode[];
}

/** Puts parts of a pattern into words. Those that say nothing themselves give what is inside them. */
export function explainNodes(
  tokens: readonly ExplanationToken[],
  patternAlternatives: number,
): ExplanationNode[] {
  return tokens.flatMap((token) => explainNode(token, patternAlternatives));
}

function explainNode(node: ExplanationToken, patternAlternatives: number): ExplanationNode[] {
  const { source, token, condition } = node;
  const { explanation, ...more } = explainToken(node, { mode: "full", patternAlternatives });
  // The characters of a row are told together.
  const isRow = token.type === "text" && token.kind === "plain";
  const parts = isRow ? [] : condition ? [condition, ...node.children] : node.children;
  const children = explainNodes(parts, patternAlternatives);
  if (!explanation) return children;

  const isEmptyGroup = token.type === "group" && !isLookaround(token) && children.length === 0;
  const continuation = isEmptyGroup
    ? messageContent("matches an empty string")
    : (more.continuation ?? null);
  const hasChildren = children.length > 0;
  const result: ExplanationNode = {
    token,
    source,
    tokenIds: [source.id, ...(isRow ? node.children.map((child) => child.source.id) : [])],
    content: explanation,
    isHeading: token.type === "group" || token.type === "alternator",
    continuation: hasChildren ? null : continuation,
    details: [...(hasChildren && continuation ? [continuation] : []), ...(more.details ?? [])],
    children,
  };
  if (node.quantifier) addQuantifier(result, node.quantifier, patternAlternatives);
  return [result];
}

/** What has other lines beneath it is repeated in a line of its own, anything else in its words. */
function addQuantifier(
  node: ExplanationNode,
  quantifier: ExplanationToken,
  patternAlternatives: number,
): void {
  if (quantifier.token.type !== "quantifier") return;
  const { marker } = node.source;
  const end = quantifier.source.marker.primary?.end;
  if (marker.primary && end !== undefined) {
    node.source = { ...node.source, marker: { ...marker, primary: { ...marker.primary, end } } };
  }
  if (quantifier.children.length > 0) {
    node.children.unshift(...explainNodes([quantifier], patternAlternatives));
    return;
  }
  node.tokenIds.push(quantifier.source.id);
  if (node.isHeading || node.children.length > 0) {
    node.details.unshift(explainQuantifier(quantifier.token, true));
  } else {
    node.content = describeQuantifiedContent(node.content, quantifier.token);
  }
}
