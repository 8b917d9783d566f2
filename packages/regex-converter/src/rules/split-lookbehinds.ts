/*
 * Splits a lookbehind with several alternatives into one lookbehind for each. "(?<=a|bc)" becomes
 * "(?:(?<=a)|(?<=bc))", and "(?<!a|bc)" becomes "(?<!a)(?<!bc)". splittingRule writes the two ends
 * of the group and alternatorRule the text at each "|" between them. The group decides: its
 * output's isSplit tells the alternators which form to take, and they must agree with it.
 */
import { isLookbehind, type Token, type TokenOf } from "@sievelab/regex-parser";
import { type ConversionNode, observe } from "../graph/conversion-graph.ts";
import { isCleanRegion } from "../graph/target-regions.ts";
import { message } from "../messages.ts";
import type { ConversionRule, RuleOutput } from "../repair/conversion-rule.ts";
import { getGroupTexts } from "../target/target-syntax.ts";
import { getStateAt, keepOrReport, type RuleContext } from "./rule-context.ts";

type GroupToken = TokenOf<"group">;

const reason = message("The target flavor needs a lookbehind for each alternative.");

export function hasLookbehindAlternatives(token: Token | undefined): token is GroupToken {
  // A group without a list of children counts as having one alternative, so it is left whole.
  return token?.type === "group" && isLookbehind(token) && (token.children?.length ?? 1) > 1;
}

/** Gives each alternative a lookbehind of its own where the target wants all of one length, and the group's rule fails. */
export function splittingRule(
  token: GroupToken,
  node: ConversionNode,
  rule: ConversionRule,
): ConversionRule {
  return {
    ...rule,
    validate(state, output) {
      // The group's own rule judges the unsplit form only; after a split, a clean region is
      // enough.
      if (!output.isSplit) return rule.validate(state, output);
      const region = state.regions.get(node);
      return region && isCleanRegion(region) ? undefined : "unsupported";
    },
    rewrite(state, present, rejected) {
      if (present.isSplit && rejected.length === 0) return present;
      const output = rule.rewrite(state, present, rejected);
      const [opener, closer] = node.fragments;
      const place = getStateAt(node, state);
      const own = getGroupTexts(place, token.kind);
      // Negative lookbehinds must all hold, so they simply follow one another. Of the positive
      // ones a single one is enough, so they are joined by "|" and need a group to keep that "|"
      // from dividing the pattern around them.
      const around = isNegative(token)
        ? { opening: "", closing: "" }
        : getGroupTexts(place, "non-capturing");
      const hasFailed = rejected.some(({ output: { isSplit } }) => isSplit);
      // The split is a last resort: it waits until the group's own rule has given up, and is not
      // tried again after a rejection.
      if (!output.isFinal || hasFailed || !own || !around || !opener || !closer) return output;
      const body = new Map([
        [opener, around.opening + own.opening],
        [closer, own.closing + around.closing],
      ]);
      return { isSplit: true, emission: { body, reason } };
    },
  };
}

/** A "|", which closes one lookbehind and opens another where their group is split. */
export function alternatorRule(
  token: Token,
  node: ConversionNode,
  { graph }: RuleContext,
): ConversionRule {
  const rule = keepOrReport(token, node, ({ first }) => first?.type === token.type);
  const group = token.parent;
  const groupNode = group && graph.nodeByToken.get(group);
  if (!groupNode || !hasLookbehindAlternatives(group)) return rule;
  observe(node, groupNode);
  return {
    validate(state, output) {
      // The group may have changed its form since this "|" was written; the mismatch gets it
      // rejected, as the pieces would not fit together.
      if (output.isSplit !== groupNode.output?.isSplit) return "meaning";
      return output.isSplit ? undefined : rule.validate(state, output);
    },
    rewrite(state, present, rejected): RuleOutput {
      // The empty output drops a separator that was written for a split which no longer holds.
      if (!groupNode.output?.isSplit) return rule.rewrite(state, {}, rejected);
      const own = getGroupTexts(getStateAt(node, state), group.kind);
      if (!own) return rule.rewrite(state, present, rejected);
      const separator = isNegative(group) ? "" : "|";
      return {
        isSplit: true,
        emission: { body: own.closing + separator + own.opening, reason },
      };
    },
  };
}

function isNegative({ kind }: GroupToken): boolean {
  return kind === "negative-lookbehind";
}
