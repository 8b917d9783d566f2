import type { ConversionGraph, ConversionNode } from "../graph/conversion-graph.ts";
import { type EmittedText, targetWriter } from "../graph/emit-target.ts";
import { type ConversionState, type Emission, emissionsEqual } from "./conversion-rule.ts";
import { orderNodes } from "./node-order.ts";
import { type PassResult, runRepairPass, type Work, type WorkMode } from "./repair-pass.ts";

/** Parses a written text, and says for which nodes the target has changed since the state before. */
export type Refresh = (
  written: EmittedText,
  previous: ConversionState | undefined,
) => { state: ConversionState; changed: ReadonlySet<ConversionNode> };

interface RepairResult {
  state: ConversionState;
  /** Where the loop stopped because it went round in circles. */
  stoppedAt: ConversionNode | undefined;
}

/**
 * Writes the target, reads it as the target's engine would, and has the rules mend what means something else, until
 * nothing is left to mend.
 *
 * Each change may alter how its neighbours are read, so these are judged again. The loop ends at the latest when the same
 * step, from one set of texts to another, comes a second time.
 */
export function runRepairLoop(graph: ConversionGraph, refresh: Refresh): RepairResult {
  const ordered = orderNodes(graph.nodes);
  const isOrdered = new Set(ordered);
  const write = targetWriter(graph);
  const steps = recordSteps(ordered);
  let stoppedAt = graph.nodes.find((node) => !isOrdered.has(node));
  let work: Work = new Map(ordered.map((node) => [node, "restart"]));
  let { state } = refresh(write(), undefined);

  while (work.size > 0) {
    const { results, pending, stalled } = runRepairPass(ordered, state, work);
    work = pending;
    const touched = applyResults(results, work);
    if (touched.size === 0) {
      if (!stalled) continue;
      stoppedAt = stalled;
      break;
    }
    const next = refresh(write(), state);
    state = next.state;
    scheduleAround(touched, next.changed, isOrdered, work);
    if (!steps.add()) {
      stoppedAt = [...touched][0];
      break;
    }
  }
  return { state, stoppedAt };
}

/** Stores what a pass decided; gives the nodes whose text changes, or that come into use or fall out of it. */
function applyResults(
  results: ReadonlyMap<ConversionNode, PassResult>,
  work: Work,
): Set<ConversionNode> {
  const touched = new Set<ConversionNode>();
  for (const [node, { output, rejected, isSettled, hasNewText }] of results) {
    const hadText = typeof node.output?.emission?.body === "string";
    node.output = output;
    node.rejected = rejected;
    node.isSettled = isSettled;
    if (!hasNewText) continue;
    touched.add(node);
    if (hadText !== (typeof output.emission?.body === "string")) updateInside(node, touched, work);
  }
  return touched;
}

/** What stands inside a node counts only while no text stands for all of that node. */
function updateInside(node: ConversionNode, touched: Set<ConversionNode>, work: Work): void {
  const open = [node];
  for (let outer = open.pop(); outer; outer = open.pop()) {
    const isActive = outer.isActive && typeof outer.output?.emission?.body !== "string";
    for (const child of outer.children) {
      open.push(child);
      if (child.isActive === isActive) continue;
      child.isActive = isActive;
      child.isSettled = false;
      touched.add(child);
      if (isActive) work.set(child, "restart");
      else work.delete(child);
    }
  }
}

/** Has everything judged again that a change may concern: what depends on it, and what it stands in. */
function scheduleAround(
  touched: ReadonlySet<ConversionNode>,
  changed: ReadonlySet<ConversionNode>,
  isOrdered: ReadonlySet<ConversionNode>,
  work: Work,
): void {
  const schedule = (node: ConversionNode, mode: WorkMode) => {
    if (isOrdered.has(node) && node.isActive) work.set(node, mode);
  };
  for (const node of changed) if (!touched.has(node)) schedule(node, "restart");
  // A set that grows while it is walked: what is added is visited too.
  const concerned = new Set([...touched, ...changed]);
  for (const node of concerned) {
    if (!isOrdered.has(node)) continue;
    node.isSettled = false;
    if (!work.has(node)) schedule(node, "continue");
    for (const dependent of node.dependents) {
      // What has just changed goes on: its own change would come back to it through what it stands in.
      if (!touched.has(dependent)) schedule(dependent, "restart");
      concerned.add(dependent);
    }
    const { parent } = node;
    if (!parent) continue;
    if (!touched.has(parent)) schedule(parent, "restart");
    concerned.add(parent);
  }
}

/** Notices when a step from one set of emissions to another is taken again. */
function recordSteps(nodes: readonly ConversionNode[]) {
  const emissions = new Map<ConversionNode, (Emission | undefined)[]>();
  const seen = new Set<string>();
  const describe = () => {
    let text = "";
    for (const node of nodes) {
      const emission = node.output?.emission;
      if (!emission) continue;
      const known = emissions.get(node) ?? [];
      emissions.set(node, known);
      let index = known.findIndex((each) => emissionsEqual(each, emission));
      if (index < 0) index = known.push(emission) - 1;
      text += `${node.order}:${index} `;
    }
    return text;
  };
  let last = describe();
  return {
    /** False when the step was seen before. */
    add(): boolean {
      const next = describe();
      const step = `${last}>${next}`;
      last = next;
      if (seen.has(step)) return false;
      seen.add(step);
      return true;
    },
  };
}
