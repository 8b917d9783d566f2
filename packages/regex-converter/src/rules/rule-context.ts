import {
  type ParseResult,
  type ParserOptions,
  parseRegex,
  type StateView,
  type Token,
} from "@sievelab/regex-parser";
import type { Choices } from "../analysis/choices.ts";
import type { ConversionGraph, ConversionNode } from "../graph/conversion-graph.ts";
import { isCleanRegion, type TargetRegion } from "../graph/target-regions.ts";
import { mismatchIssue, unsupportedIssue } from "../messages.ts";
import type { ConversionIssue, ConversionMode } from "../records.ts";
import type {
  ConversionRule,
  ConversionState,
  RejectionReason,
  RuleOutput,
} from "../repair/conversion-rule.ts";

/** What the rules know of the conversion. */
export interface RuleContext {
  graph: ConversionGraph;
  source: ParseResult;
  target: ParserOptions;
  mode: ConversionMode;
  /** Whether those for whom the target is written read a token of it as its flavour does. */
  isRead: (token: Token) => boolean;
  /** These are grep, sed and awk, and not only the flavour's own engine. */
  isForTools: boolean;
  /** No text ends with a line break. */
  hasPlainEnds: boolean;
  /** Of the source. */
  choices: Choices;
  /** The last group before a group that has the same name. */
  namesakes: ReadonlyMap<ConversionNode, ConversionNode>;
  /** The node that spells what stands right before a node. */
  previous: ReadonlyMap<ConversionNode, ConversionNode>;
}

/** What the target's parser knows in the place of a node. */
export function getStateAt(node: ConversionNode, { regions, parse }: ConversionState): StateView {
  return regions.get(node)?.first?.stateData ?? parse.state;
}

/** Whether those for whom the target is written read a text as its flavour does. */
export function isTextRead(text: string, { target, isRead }: RuleContext, flags = ""): boolean {
  return parseRegex(text, { ...target, flags }).tokens.every(isRead);
}

/** Checks that whole tokens stand for a node, and what they are. */
export function checkRegion(
  node: ConversionNode,
  { regions }: ConversionState,
  isRight: (region: TargetRegion) => boolean,
): RejectionReason | undefined {
  const region = regions.get(node);
  if (region && isCleanRegion(region) && isRight(region)) return undefined;
  const isOther =
    region?.first?.type !== node.token?.type || region?.ownTokens.some(({ error }) => error);
  return isOther ? "unsupported" : "meaning";
}

/** Leaves a construct as it is, and says that it could not be converted. */
export function giveUp(
  token: Token,
  present: RuleOutput,
  reason: RejectionReason = "unsupported",
): RuleOutput {
  const issue = reason === "unsupported" ? unsupportedIssue(token) : mismatchIssue(token);
  return giveUpWith(present, issue);
}

export function giveUpWith(present: RuleOutput, ...issues: ConversionIssue[]): RuleOutput {
  return { ...present, issues, isFinal: true };
}

/** A rule that can only keep its construct, and reports it where the target reads something else. */
export function keepOrReport(
  token: Token,
  node: ConversionNode,
  isRight: (region: TargetRegion, state: ConversionState) => boolean,
): ConversionRule {
  return {
    validate: (state) => checkRegion(node, state, (region) => isRight(region, state)),
    rewrite: (_state, present, rejected) =>
      rejected.length > 0 ? giveUp(token, present, rejected.at(-1)?.reason) : present,
  };
}
