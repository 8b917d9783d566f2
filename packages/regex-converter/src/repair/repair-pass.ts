import type { ConversionNode } from "../graph/conversion-graph.ts";
import {
  type ConversionState,
  emissionsEqual,
  type Rejection,
  type RuleOutput,
} from "./conversion-rule.ts";

/** "restart": the rule begins anew. "continue": its last output is checked, or replaced after a rejection. */
export type WorkMode = "restart" | "continue";

/** The nodes that still have to be decided. */
export type Work = Map<ConversionNode, WorkMode>;

/** What a pass made of a node. */
export interface PassResult {
  output: RuleOutput;
  rejected: readonly Rejection[];
  isSettled: boolean;
  hasNewText: boolean;
}

interface Pass {
  results: ReadonlyMap<ConversionNode, PassResult>;
  pending: Work;
  /** The first node whose rule proposed again what had failed, when no other node came any further. */
  stalled: ConversionNode | undefined;
}

const sourceForm: RuleOutput = {};

/** Asks the rules of the open nodes, each once, over one state of the target. */
export function runRepairPass(
  ordered: readonly ConversionNode[],
  state: ConversionState,
  work: Work,
): Pass {
  const results = new Map<ConversionNode, PassResult>();
  const pending: Work = new Map();
  let stalled: ConversionNode | undefined;
  let hasProgress = false;
  const walked = new Set<ConversionNode>();
  const giveBack = (node: ConversionNode) => resetRequirers(node, results, pending, walked);

  for (const node of ordered) {
    if (!work.has(node) && node.isSettled && node.output?.issues?.length) giveBack(node);
  }
  for (const node of ordered) {
    const mode = work.get(node);
    const { rule } = node;
    if (!mode || !rule || !node.isActive || results.has(node)) continue;
    if (waitsForOthers(node, pending, state)) {
      pending.set(node, mode);
      continue;
    }
    const rejected = mode === "restart" ? [] : node.rejected;
    const present = mode === "restart" ? withoutIssues(node.output) : (node.output ?? sourceForm);
    const isRejected = rejected.at(-1)?.output === present;
    const output =
      mode === "restart" || !node.output || isRejected
        ? rule.rewrite(state, present, rejected)
        : present;
    if (!emissionsEqual(output.emission, present.emission)) {
      results.set(node, { output, rejected, isSettled: false, hasNewText: true });
      pending.set(node, "continue");
      continue;
    }
    const reason = output.isFinal ? undefined : rule.validate(state, output);
    const isSettled = reason === undefined;
    if (isSettled) {
      hasProgress = true;
      results.set(node, { output, rejected, isSettled, hasNewText: false });
      if (output.issues?.length) giveBack(node);
      continue;
    }
    if (rejected.some((each) => emissionsEqual(each.output.emission, output.emission))) {
      stalled ??= node;
    } else {
      hasProgress = true;
    }
    const list = [...rejected, { output, reason }];
    results.set(node, { output, rejected: list, isSettled, hasNewText: false });
    pending.set(node, "continue");
  }
  return { results, pending, stalled: hasProgress ? undefined : stalled };
}

/** What a rule starts anew with: its surroundings have changed, so that what failed may work now. */
function withoutIssues(output: RuleOutput = sourceForm): RuleOutput {
  return output.isFinal ? { ...output, issues: undefined, isFinal: false } : output;
}

/**
 * Whether something that a node depends on, or something around it, was left open earlier in this pass.
 *
 * What merely still has to be done does not count: a quantifier waits for its atom and stands around it, and the two
 * would wait for each other for ever.
 */
function waitsForOthers(node: ConversionNode, pending: Work, state: ConversionState): boolean {
  if (pending.size === 0) return false;
  for (const other of node.requires) if (pending.has(other)) return true;
  if (node.rule?.isIndependent) return false;
  for (let around = node.parent; around; around = around.parent) {
    if (pending.has(around)) return true;
  }
  for (const other of node.observes) {
    if (pending.has(other)) return node.rule?.mustWait?.(state) !== false;
  }
  return false;
}

/** Gives the source's text back to what requires a node that could not be converted, or something around that node. */
function resetRequirers(
  start: ConversionNode,
  results: Map<ConversionNode, PassResult>,
  pending: Work,
  walked: Set<ConversionNode>,
): void {
  const open = [start];
  for (let node = open.pop(); node; node = open.pop()) {
    if (walked.has(node)) continue;
    walked.add(node);
    if (node.parent) open.push(node.parent);
    if (!node.isActive) continue;
    for (const requirer of node.dependents) {
      if (requirer === start || !requirer.requires.has(node) || !requirer.isActive) continue;
      const hasNewText = requirer.output?.emission !== undefined;
      results.set(requirer, { output: sourceForm, rejected: [], isSettled: false, hasNewText });
      pending.delete(requirer);
      open.push(requirer);
    }
  }
}
