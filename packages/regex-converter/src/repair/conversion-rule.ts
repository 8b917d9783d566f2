import type { AnchorInfo, KindOf, ParseResult, Token } from "@sievelab/regex-parser";
import type { ConversionRequirements } from "../flags.ts";
import type { SourceFragment } from "../graph/conversion-graph.ts";
import type { TargetRegions } from "../graph/target-regions.ts";
import type { CaptureMapping, ConversionIssue, ConversionMessage } from "../records.ts";

/** What a node writes in place of its source text. */
export interface Emission {
  /** A text for the node's whole extent, or texts for some of its own fragments. */
  body: string | ReadonlyMap<SourceFragment, string>;
  wrapper?: { opening: string; closing: string };
  reason: ConversionMessage;
}

/** What a rule proposes for its node. */
export interface RuleOutput {
  /** None leaves the source text. */
  emission?: Emission;
  issues?: readonly ConversionIssue[];
  warnings?: readonly ConversionIssue[];
  /** The output means nearly, but not quite, what the source does. */
  isApproximate?: boolean;
  /** There is no better form than this one, which only the flavour's own engine takes. */
  isLastResort?: boolean;
  /** The rule gives up: there is nothing to check. */
  isFinal?: boolean;
  /** Each alternative of the lookbehind is one of its own. */
  isSplit?: boolean;
  /** The output is built of lookarounds. */
  isAssertion?: boolean;
  /** The anchor that was chosen. */
  anchor?: AnchorInfo;
  /** The kind of group that was chosen, where that is not the source's. */
  groupKind?: KindOf<"group">;
  /** The group's name in the target; null when it has none there. */
  groupName?: string | null;
  /** The POSIX class that was chosen. */
  posixClass?: string;
}

/** Why an output failed its check. */
export type RejectionReason =
  /** The target has no such thing. */
  | "unsupported"
  /** The target reads something else. */
  | "meaning"
  /** It stands for nearly the same. */
  | "approximable"
  /** The target's engine takes it, but the tools that the flavour is named for don't. */
  | "not-portable"
  /** The target's delimiter ends inside it. */
  | "delimiter-collision"
  /** What stands before it takes a part of it. */
  | "overlap";

export interface Rejection {
  output: RuleOutput;
  reason: RejectionReason;
}

/** A target text and what its parser makes of it. */
export interface ConversionState {
  parse: ParseResult;
  regions: TargetRegions;
  /** Of a pattern: where its groups went. */
  captures: ReadonlyMap<Token, CaptureMapping>;
}

/**
 * Decides what stands for a construct in the target.
 *
 * `rewrite` is asked first, with nothing rejected, and again after each rejection. Then `validate` looks at what the
 * target's parser made of the output. A rule never proposes again what was rejected: it gives up instead.
 */
export interface ConversionRule {
  /** What the target's flags must offer. */
  requirements?: Partial<ConversionRequirements>;
  /** Nothing when the target means what the source does. */
  validate(state: ConversionState, output: RuleOutput): RejectionReason | undefined;
  rewrite(state: ConversionState, present: RuleOutput, rejected: readonly Rejection[]): RuleOutput;
  /** What stands around the node has no say in how it is written, so that deep nesting is mended at once. */
  isIndependent?: boolean;
  /** False while the node may be judged although what it observes is still open. */
  mustWait?(state: ConversionState): boolean;
}

export function emissionsEqual(a: Emission | undefined, b: Emission | undefined): boolean {
  if (a === b) return true;
  if (!a || !b) return false;
  return (
    (a.wrapper?.opening ?? "") === (b.wrapper?.opening ?? "") &&
    (a.wrapper?.closing ?? "") === (b.wrapper?.closing ?? "") &&
    bodiesEqual(a.body, b.body)
  );
}

function bodiesEqual(a: Emission["body"], b: Emission["body"]): boolean {
  if (typeof a === "string" || typeof b === "string") return a === b;
  return a.size === b.size && [...a].every(([fragment, text]) => b.get(fragment) === text);
}
