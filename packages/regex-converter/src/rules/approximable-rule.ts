import type { StateView, Token } from "@sievelab/regex-parser";
import type { ConversionRequirements } from "../flags.ts";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import { isCleanRegion, type TargetRegion } from "../graph/target-regions.ts";
import type { ConversionIssue } from "../records.ts";
import {
  type ConversionRule,
  type ConversionState,
  emissionsEqual,
  type RejectionReason,
  type RuleOutput,
} from "../repair/conversion-rule.ts";
import { getStateAt, giveUp, type RuleContext } from "./rule-context.ts";

/** How near a target comes to what the source means. */
export type Likeness = "exact" | "approximate" | "none";

/**
 * The rule of a construct that may also be kept although the target means nearly, but not quite, the same.
 *
 * In "loose" mode such a form is kept at once; in "exact" mode only after every other spelling has failed.
 */
export function approximableRule(
  token: Token,
  node: ConversionNode,
  { mode, isRead }: RuleContext,
  {
    warning,
    requirements,
    compare,
    listCandidates,
  }: {
    /** Comes with a form that is only nearly right. */
    warning: ConversionIssue;
    requirements?: Partial<ConversionRequirements>;
    compare: (region: TargetRegion, output: RuleOutput) => Likeness;
    /** The spellings for a place in the target, the best first. */
    listCandidates: (state: StateView) => RuleOutput[];
  },
): ConversionRule {
  const inspect = (
    { regions }: ConversionState,
    output: RuleOutput,
  ): RejectionReason | undefined => {
    const region = regions.get(node);
    const likeness = region && isCleanRegion(region) ? compare(region, output) : "none";
    if (likeness === "none") return "unsupported";
    if (output.isLastResort) return undefined;
    if (!region?.tokens.every(isRead)) return "not-portable";
    return likeness === "exact" || output.isApproximate ? undefined : "approximable";
  };
  const approximate = (output: RuleOutput): RuleOutput => ({
    ...output,
    isApproximate: true,
    warnings: [warning],
  });
  return {
    requirements,
    validate: inspect,
    rewrite(state, present, rejected) {
      if (!state.regions.has(node)) return giveUp(token, present);
      if (rejected.length === 0) {
        const { emission, isAssertion, posixClass } = present;
        const kept = { emission, isAssertion, posixClass };
        return mode === "loose" && inspect(state, kept) === "approximable"
          ? approximate(kept)
          : kept;
      }
      const next = listCandidates(getStateAt(node, state)).find(
        ({ emission }) => !rejected.some(({ output }) => emissionsEqual(output.emission, emission)),
      );
      if (next) return next;
      const nearest = rejected.find(({ reason }) => reason === "approximable");
      if (nearest) return approximate(nearest.output);
      const last = rejected.find(({ reason }) => reason === "not-portable");
      return last ? { ...last.output, isLastResort: true } : giveUp(token, present);
    },
  };
}
