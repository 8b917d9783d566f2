import { type Node, UNBOUNDED } from "./node.ts";

/**
 * How much text a node can take, by Java's own estimate. Java counts in 32 bits and lets the counts
 * wrap around; which look-behinds it accepts, and where they find something, depends on that.
 */
export interface LengthRange {
  readonly shortest: number;
  readonly longest: number;
  /** False when Java sees no maximum; a look-behind is then an error. */
  readonly hasLongest: boolean;
  /** Whether there is only one way to match, as far as Java can tell. */
  readonly deterministic: boolean;
}

/** A range under measurement. Java measures what stands behind alternatives anew and adds it at the end. */
interface Measurement extends LengthRange {
  /** The part of `longest` that was measured before the last alternatives. */
  readonly settled: number;
}

const NOTHING: Measurement = {
  shortest: 0,
  longest: 0,
  settled: 0,
  hasLongest: true,
  deterministic: true,
};

export function lengthRange(node: Node): LengthRange {
  return extend(NOTHING, node);
}

/** What was measured before, followed by a node. */
function extend(before: Measurement, node: Node): Measurement {
  switch (node.kind) {
    case "set":
      return add(before, 1, 1);
    case "lineBreak":
      return add(before, 1, 2);
    case "cluster":
    case "composedSet":
      // Java forgets to count the longest one, so by itself neither finds anything in a look-behind.
      return { ...add(before, 1, 0), deterministic: false };
    case "sequence":
      return node.items.reduce(extend, before);
    case "alternatives":
      return extendByAlternatives(before, node.branches.map(lengthRange));
    case "group":
      return extend(before, node.body);
    case "atomic":
      return { ...extend(before, node.body), settled: before.settled };
    case "repeat":
      return extendByRepeat(before, node);
    case "backReference":
      return { ...before, hasLongest: false };
    case "assertion":
    case "lookahead":
    case "lookbehind":
      return before;
  }
}

function add(before: Measurement, shortest: number, longest: number): Measurement {
  return {
    ...before,
    shortest: (before.shortest + shortest) | 0,
    longest: (before.longest + longest) | 0,
  };
}

function extendByAlternatives(before: Measurement, branches: readonly LengthRange[]): Measurement {
  // A length that has wrapped around below -1 counts as -1.
  const longest = (before.longest + Math.max(-1, ...branches.map((branch) => branch.longest))) | 0;
  return {
    shortest: (before.shortest + Math.min(...branches.map((branch) => branch.shortest))) | 0,
    longest,
    settled: longest,
    hasLongest: before.hasLongest && branches.every((branch) => branch.hasLongest),
    deterministic: false,
  };
}

function extendByRepeat(before: Measurement, node: Extract<Node, { kind: "repeat" }>): Measurement {
  const { body, min, max, mode } = node;
  const round = lengthRange(body);
  if (min === 0 && max === 1) {
    if (body.kind === "group" && mode !== "possessive")
      return extendByAlternatives(before, [round, NOTHING]);
    return {
      ...extend(before, body),
      shortest: before.shortest,
      settled: before.settled,
      deterministic: false,
    };
  }
  if (body.kind === "set" && mode === "greedy" && max === UNBOUNDED) {
    return { ...add(before, min, UNBOUNDED), deterministic: false };
  }
  const unsettled = (before.longest - before.settled) | 0;
  const longest = (Math.imul(round.longest, max) + unsettled) | 0;
  const countsRounds = body.kind === "group" && mode !== "possessive" && !round.deterministic;
  return {
    shortest: (Math.imul(round.shortest, min) + before.shortest) | 0,
    longest: (longest + before.settled) | 0,
    settled: before.settled,
    hasLongest: before.hasLongest && round.hasLongest && longest >= unsettled && !countsRounds,
    deterministic: before.deterministic && round.deterministic && min === max,
  };
}
