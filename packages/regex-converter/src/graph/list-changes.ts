/*
 * Compares, for each node with an emission, its stretch of the source with its region in the
 * parsed target, and records a change where the two texts differ. Source positions come from the
 * node and target positions from the region, so the graph must still hold the outputs that the
 * given state was written from.
 */
import type { ConversionChange } from "../records.ts";
import type { ConversionState } from "../repair/conversion-rule.ts";
import type { ConversionGraph } from "./conversion-graph.ts";

/** What the nodes wrote in place of the source's text. */
export function listChanges(
  { nodes, source, tokens }: ConversionGraph,
  { parse, regions }: ConversionState,
): ConversionChange[] {
  return nodes.flatMap((node): ConversionChange[] => {
    const emission = node.output?.emission;
    const region = regions.get(node);
    if (!emission || !region) return [];
    const { start, end, fragments } = node;
    const before = source.slice(start, end);
    const after = parse.source.slice(region.start, region.end);
    // An emission can spell out the very text it stands for, which is no change to show.
    if (before === after) return [];
    const position = { start, end };
    const targetPosition = { start: region.start, end: region.end };
    // A string body replaces the whole stretch, nested nodes included. Otherwise the node owns
    // just its own fragments and spans, and what lies between them is left to the nodes inside.
    const isWhole = typeof emission.body === "string";
    return [
      {
        source: before,
        target: after,
        reason: emission.reason,
        position,
        targetPosition,
        tokens: {
          before: tokens.filter(
            (token) =>
              token.string !== "" && token.position.start >= start && token.position.start < end,
          ),
          after: region.rawTokens,
        },
        owned: isWhole
          ? { before: [position], after: [targetPosition] }
          : {
              before: fragments.map((fragment) => ({ start: fragment.start, end: fragment.end })),
              after: region.ownSpans.map((span) => ({ start: span.start, end: span.end })),
            },
      },
    ];
  });
}
