/*
 * Finds out where a target lets an inline flag switch stand, and wraps what such a switch governs
 * in groups when it cannot stay where it is. The place is learned by parsing small samples. For
 * the wrapping, the governed spans are listed first, a node is inserted into the graph for each,
 * and the rule of that node later writes the group and checks it in the target. Nodes without a
 * token are searched when the next parent is looked up, so that switches nest.
 */
import {
  type ParserOptions,
  parseRegex,
  type RegexFlavor,
  type Span,
  type Token,
  type TokenOf,
} from "@sievelab/regex-parser";
import { type ConversionNode, insertNode } from "../graph/conversion-graph.ts";
import { message } from "../messages.ts";
import { getGroupTexts } from "../target/target-syntax.ts";
import { getStateAt, giveUp, type RuleContext } from "./rule-context.ts";

/** How a flavour switches flags for what follows. */
type ModifierPlace = "anywhere" | "start" | "nowhere";

/**
 * Filled on first use, so that the sample patterns are not parsed again for a flavour that is
 * already known.
 */
const knownPlaces = new Map<RegexFlavor, ModifierPlace>();

export function getModifierPlace({ flavor, featureFlags }: ParserOptions): ModifierPlace {
  let place = knownPlaces.get(flavor);
  if (!place) {
    // A sample counts only if the parser finds a modifier in it without an error; text that is
    // read as something else does not.
    const accepts = (regex: string) =>
      parseRegex(regex, { flavor, featureFlags, flags: "" }).tokens.some(
        ({ type, error }) => type === "inline-modifier" && !error,
      );
    place = "nowhere";
    // The wider place has to be tried first: a flavour that takes "a(?i)b" would also pass the
    // second sample and be reported as "start".
    if (accepts("a(?i)b")) place = "anywhere";
    else if (accepts("(?i)b")) place = "start";
    knownPlaces.set(flavor, place);
  }
  return place;
}

/** Whether a modifier governs the whole pattern: nothing but other modifiers stands before it. */
export function isLeading(token: TokenOf<"inline-modifier">, { source }: RuleContext): boolean {
  // The direct parent is the alternative. If that has a parent too, the modifier stands in a group
  // and governs no more than the rest of it.
  if (token.parent?.parent) return false;
  const before = source.tokens.slice(0, source.tokens.indexOf(token));
  return before.every(
    ({ ignoreToken, type }) => ignoreToken || type === "inline-modifier" || type === "comment",
  );
}

/** Puts what a modifier governs into groups that switch the flags: the rest of its alternative, and those behind. */
export function groupGovernedParts(
  token: TokenOf<"inline-modifier">,
  flags: { slots: Record<string, string | undefined>; isSwitched(group: Token): boolean },
  context: RuleContext,
): void {
  for (const part of listGovernedParts(token, context)) {
    const group = insertNode(context.graph, findParent(part, token, context), part);
    group.cause = token;
    group.rule = {
      isIndependent: true,
      validate({ regions }) {
        const region = regions.get(group);
        const { first } = region ?? {};
        // The group has to cover the whole region: for the part "ab", "(?i:a)b" is refused since
        // it closes too early.
        const isGrouped =
          first?.type === "group" &&
          first.closeGroup?.position.end === region?.end &&
          flags.isSwitched(first);
        return isGrouped ? undefined : "meaning";
      },
      rewrite(state, present, rejected) {
        const texts = getGroupTexts(getStateAt(group, state), "modifier", flags.slots);
        // The group is written even when nothing has been rejected yet, and once more after one
        // rejection. With two, or without a group form, the rule gives up.
        if (!texts || rejected.length > 1) return giveUp(token, present);
        const reason = message("The target flavor requires different inline modifier syntax.");
        // The body stays empty because the governed text belongs to the nodes inside; only the
        // opening and the closing are added.
        return { emission: { body: new Map(), wrapper: texts, reason } };
      },
    };
  }
}

function listGovernedParts(
  token: TokenOf<"inline-modifier">,
  { source, graph }: RuleContext,
): Span[] {
  const alternative = token.parent;
  const group = alternative?.parent;
  const alternatives =
    group?.children ?? source.tokens.filter(({ type, parent }) => type === "alternator" && !parent);
  // In "a(?i)b|c" this yields the spans of "b" and "c". Alternatives before the modifier have no
  // parts left and yield nothing.
  return alternatives.flatMap((each) => {
    const parts = (each.children ?? []).filter(
      (part) =>
        part.position.start > token.position.start && !part.ignoreToken && part.type !== "comment",
    );
    const [first] = parts;
    const last = parts.at(-1);
    if (!first || !last) return [];
    const node = graph.nodeByToken.get(last);
    // The node of the last part may end behind its token. The larger end keeps the new group from
    // closing inside that node.
    return { start: first.position.start, end: Math.max(node?.end ?? 0, last.position.end) };
  });
}

/** The innermost node around a part that is no part of the pattern itself, or the group that the modifier stands in. */
function findParent(part: Span, { parent }: Token, { graph }: RuleContext): ConversionNode {
  const group = parent?.parent;
  let node = (group && graph.nodeByToken.get(group)) ?? graph.root;
  // Goes down one layer at a time. Equal bounds count as containing, so a second switch over the
  // same span lands inside the first one's group.
  for (;;) {
    const inner: ConversionNode | undefined = node.children.find(
      (child) => !child.token && child.start <= part.start && child.end >= part.end,
    );
    if (!inner) return node;
    node = inner;
  }
}
