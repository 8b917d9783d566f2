import type { ConversionNode } from "../graph/conversion-graph.ts";

/** The nodes, each behind those that it observes; nodes that wait for each other are left out. */
export function orderNodes(nodes: readonly ConversionNode[]): ConversionNode[] {
  const open = new Map(nodes.map((node) => [node, node.observes.size]));
  const ordered: ConversionNode[] = [];
  // Nodes mostly observe earlier ones, so that a walk in their own order needs few returns.
  const waiting = new Set<ConversionNode>();
  const take = (node: ConversionNode) => {
    const ready = [node];
    for (let next = ready.pop(); next; next = ready.pop()) {
      ordered.push(next);
      waiting.delete(next);
      open.delete(next);
      for (const dependent of next.dependents) {
        if (!dependent.observes.has(next)) continue;
        const count = (open.get(dependent) ?? 0) - 1;
        open.set(dependent, count);
        if (count === 0 && waiting.has(dependent)) ready.push(dependent);
      }
    }
  };
  for (const node of nodes) {
    if (open.get(node) === 0) take(node);
    else if (open.has(node)) waiting.add(node);
  }
  return ordered;
}
