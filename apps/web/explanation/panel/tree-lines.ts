import type { Span } from "@sievelab/regex-parser";
import type { ExplanationNode } from "../pattern/explanation-node.ts";

/** How many items stand open at first. */
const FIRST_OPEN_ITEMS = 25;

export const hasInside = ({ details, children }: ExplanationNode): boolean =>
  details.length > 0 || children.length > 0;

/** The items that stand open from the start: the first in reading order, and those about it all. */
export function getDefaultExpandedNodes(
  nodes: readonly ExplanationNode[],
): ReadonlySet<ExplanationNode> {
  const expanded = new Set<ExplanationNode>();
  const expand = (level: readonly ExplanationNode[]): void => {
    for (const node of level) {
      if (expanded.size >= FIRST_OPEN_ITEMS) return;
      if (!hasInside(node)) continue;
      expanded.add(node);
      expand(node.children);
    }
  };
  expand(nodes.filter(({ token }) => token));
  for (const node of nodes) if (!node.token) expanded.add(node);
  return expanded;
}

export interface TreeSelection {
  /** The line about the selected part of the pattern. */
  selected: ExplanationNode | null;
  /** The items that hide it while they are closed. */
  around: ReadonlySet<ExplanationNode>;
}

export function findSelection(
  nodes: readonly ExplanationNode[],
  tokenId: number | null,
): TreeSelection {
  let selected: ExplanationNode | null = null;
  const around = new Set<ExplanationNode>();
  const holdsToken = (level: readonly ExplanationNode[], id: number): boolean =>
    level.some((node) => {
      if (node.tokenIds.includes(id)) selected = node;
      else if (holdsToken(node.children, id)) around.add(node);
      else return false;
      return true;
    });
  if (tokenId !== null) holdsToken(nodes, tokenId);
  return { selected, around };
}

/** The innermost line about a stretch of the pattern. */
export function findNodeAt(
  nodes: readonly ExplanationNode[],
  { start, end }: Span,
): ExplanationNode | null {
  let found: ExplanationNode | null = null;
  let length = Number.POSITIVE_INFINITY;
  const visit = (level: readonly ExplanationNode[]): void => {
    for (const node of level) {
      const { primary } = node.source.marker;
      const holdsIt = primary && primary.start <= start && primary.end >= end;
      if (holdsIt && primary.end - primary.start <= length) {
        found = node;
        length = primary.end - primary.start;
      }
      visit(node.children);
    }
  };
  visit(nodes);
  return found;
}
