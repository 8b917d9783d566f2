/*
 * Converts a conditional group by rewriting its opener and nothing else. The group that the
 * condition asks about is looked up in the source's table while the rule is built, and is passed
 * to requireGroup along with the node. Validation then compares the kind of condition and the
 * group it means with the target's parse. If the source's text fails, one other opener is tried,
 * spelled with the name or number that the group has in the target.
 */
import type { Token, TokenOf } from "@sievelab/regex-parser";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import { message } from "../messages.ts";
import type { ConversionRule, ConversionState } from "../repair/conversion-rule.ts";
import { listGroupTexts } from "../target/target-syntax.ts";
import { getTargetReference, requireGroup } from "./references.ts";
import { checkRegion, getStateAt, giveUp, isTextRead, type RuleContext } from "./rule-context.ts";

type GroupToken = TokenOf<"group">;

/** A group that matches one of two alternatives, as a condition says. */
export function conditionalRule(
  token: GroupToken,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule {
  const group = findConditionGroup(token, context.source.state.tables.tokenBySubpattern);
  requireGroup(node, group, context);
  return {
    validate: (state) =>
      checkRegion(
        node,
        state,
        ({ first }) =>
          hasSameCondition(token, group, first, state) &&
          first !== undefined &&
          context.isRead(first),
      ),
    rewrite(state, present, rejected) {
      if (rejected.length === 0) return present;
      const opening = spellOpening(token, group, node, state, context);
      const [opener] = node.fragments;
      // An emission that is already there was the single respelling, so it is not followed by
      // another. Lookaround conditions yield no opening and end here at once.
      if (opening === undefined || !opener || present.emission) {
        return giveUp(token, present, rejected.at(-1)?.reason);
      }
      const reason = message("The target flavor requires different conditional reference syntax.");
      return { emission: { body: new Map([[opener, opening]]), reason } };
    },
  };
}

/** The group that a condition asks about. */
function findConditionGroup(
  { reference }: GroupToken,
  groups: ReadonlyMap<number | string, GroupToken>,
): GroupToken | undefined {
  return reference === undefined ? undefined : groups.get(reference);
}

function hasSameCondition(
  source: GroupToken,
  group: GroupToken | undefined,
  target: Token | undefined,
  state: ConversionState,
): boolean {
  if (target?.type !== "group" || target.kind !== "conditional") return false;
  if (source.conditionType !== target.conditionType) return false;
  // Here the kind of lookaround has to agree; what it contains is not compared.
  if (source.conditionType === "lookaround")
    return source.condition?.kind === target.condition?.kind;
  const targetGroup = findConditionGroup(target, state.parse.state.tables.tokenBySubpattern);
  // Numbers may differ between source and target, so both sides are put in the target's terms
  // before they are compared. Without a known group, the reference as written in the target is
  // used.
  return (
    getTargetReference(group, source.reference, state) ===
    (targetGroup?.groupNumber ?? target.reference)
  );
}

/** Writes the condition as the target's conditionals want it. */
function spellOpening(
  token: GroupToken,
  group: GroupToken | undefined,
  node: ConversionNode,
  state: ConversionState,
  context: RuleContext,
): string | undefined {
  if (token.conditionType === "lookaround") return undefined;
  const mapping = group && state.captures.get(group);
  const isCall = token.conditionType === "subroutine";
  const place = getStateAt(node, state);
  const name = mapping?.name;
  // The order is the order of preference. A group named "n" with number 2 gives "n", "<n>" and
  // "2", and then the source's own reference; for a subroutine condition each gets an "R" in
  // front, as in "R2".
  const references = [name, name && `<${name}>`, mapping?.number, token.reference];
  const conditions = references.flatMap((reference) =>
    reference === undefined || reference === null ? [] : isCall ? `R${reference}` : `${reference}`,
  );
  // The source's own opener was rejected, so it is skipped. The ")" is added just to test whether
  // the target reads the opener, and is not part of the result.
  return conditions
    .flatMap((condition) => listGroupTexts(place, "conditional", { condition }))
    .map(({ opening }) => opening)
    .find((opening) => opening !== token.string && isTextRead(`${opening})`, context));
}
