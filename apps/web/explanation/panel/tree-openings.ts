import type { ExplanationNode } from "../pattern/explanation-node.ts";

/** How many items stand open at first. */
const FIRST_OPEN_ITEMS = 25;

export const hasInside = ({ details, children }: ExplanationNode): boolean =>
  details.length > 0 || children.length > 0;

/** The items that stand open from the start: the first in reading order. */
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
  expand(nodes);
  return expanded;
}

/** The items that hide the selected part of the pattern while they are closed. */
export function getRevealingNodes(
  nodes: readonly ExplanationNode[],
  tokenId: number | null,
): ReadonlySet<ExplanationNode> {
  const revealing = new Set<ExplanationNode>();
  const holdsToken = (level: readonly ExplanationNode[]): boolean => {
    let isFound = false;
    for (const node of level) {
      const isInside = holdsToken(node.children);
      if (isInside) revealing.add(node);
      if (isInside || (tokenId !== null && node.tokenIds.includes(tokenId))) isFound = true;
    }
    return isFound;
  };
  if (tokenId !== null) holdsToken(nodes);
  return revealing;
}
