import type { StateView, Token } from "@sievelab/regex-parser";
import type { ConversionRequirements } from "../flags.ts";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import { isCleanRegion, type TargetRegion } from "../graph/target-regions.ts";
import type { ConversionIssue, ConversionMode } from "../records.ts";
import {
  type ConversionRule,
  type ConversionState,
  emissionsEqual,
  type RejectionReason,
  type RuleOutput,
} from "../repair/conversion-rule.ts";
import { getStateAt, giveUp } from "./rule-context.ts";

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
  {
    mode,
    warning,
    requirements,
    compare,
    listCandidates,
  }: {
    mode: ConversionMode;
    /** Comes with a form that is only nearly right. */
    warning: ConversionIssue;
    requirements?: Partial<ConversionRequirements>;
    compare: (region: TargetRegion, output: RuleOutput) => Likeness;
    /** The spellings for a place in the target, the best first. */
    listCandidates: (state: StateView) => RuleOutput[];
  },
): ConversionRule {
  const compareRegion = ({ regions }: ConversionState, output: RuleOutput): Likeness => {
    const region = regions.get(node);
    return region && isCleanRegion(region) ? compare(region, output) : "none";
  };
  const approximate = (output: RuleOutput): RuleOutput => ({
    ...output,
    isApproximate: true,
    warnings: [warning],
  });
  return {
    requirements,
    validate(state, output): RejectionReason | undefined {
      const likeness = compareRegion(state, output);
      if (likeness === "exact" || (likeness === "approximate" && output.isApproximate)) {
        return undefined;
      }
      return likeness === "approximate" ? "approximable" : "unsupported";
    },
    rewrite(state, present, rejected) {
      if (!state.regions.has(node)) return giveUp(token, present);
      if (rejected.length === 0) {
        const { emission, isAssertion, posixClass } = present;
        const kept = { emission, isAssertion, posixClass };
        const likeness = compareRegion(state, kept);
        return likeness === "approximate" && mode === "loose" ? approximate(kept) : kept;
      }
      const next = listCandidates(getStateAt(node, state)).find(
        ({ emission }) => !rejected.some(({ output }) => emissionsEqual(output.emission, emission)),
      );
      if (next) return next;
      const nearest = rejected.find(({ reason }) => reason === "approximable");
      return nearest ? approximate(nearest.output) : giveUp(token, present);
    },
  };
}
