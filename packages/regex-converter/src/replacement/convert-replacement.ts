/*
 * Turns the replacement that goes with a converted pattern into text for the target flavour and
 * reports how well that went. The replacement is parsed against the source pattern, its top-level
 * tokens get the meaning they must keep, and from these come the rules that the repair loop asks.
 * The loop sees the target through a refresh function, which parses the written text anew against
 * the target pattern.
 */
import { type ParseResult, parseReplacement } from "@sievelab/regex-parser";
import { differIn } from "../analysis/engine-habits.ts";
import { createCycleIssue } from "../convert-pattern.ts";
import { buildConversionGraph, type ConversionNode, observe } from "../graph/conversion-graph.ts";
import { listChanges } from "../graph/list-changes.ts";
import { listChangedNodes, mapTargetRegions } from "../graph/target-regions.ts";
import { createIssue, message } from "../messages.ts";
import type { ConversionStatus, PatternConversion, ReplacementConversion } from "../records.ts";
import type { ConversionRule, ConversionState } from "../repair/conversion-rule.ts";
import { type Refresh, runRepairLoop } from "../repair/repair-loop.ts";
import { carryOver, getMeaning } from "./replacement-meaning.ts";
import { type ReplacementItem, replacementRule } from "./replacement-rule.ts";

/** Translates a replacement for a pattern that has been converted already. */
export function convertReplacement(
  replacement: string,
  { sourceParse, targetParse, captures }: PatternConversion,
): ReplacementConversion {
  const parse = parseReplacement(replacement, sourceParse);
  const [from, to] = [sourceParse.state.env.flavor, targetParse.state.env.flavor];
  const result: ReplacementConversion = {
    status: "compatible",
    source: replacement,
    target: replacement,
    targetTokens: parse.tokens,
    changes: [],
    issues: [],
  };
  if (replacement === "" || (from === to && !parse.patternError)) return result;

  const graph = buildConversionGraph(parse);
  const items: ReplacementItem[] = [];
  // What stands in quotations and conditionals keeps its text.
  for (const node of graph.nodes) {
    const { token } = node;
    if (!token || token.parent) continue;
    if (token.ignoreToken) {
      node.rule = quotationRule(node);
      continue;
    }
    // The halves of a character stay what they are.
    if (token.type === "text" && token.isSplitSurrogate) continue;
    const isAdjacent = token.type === "case-modifier" && items.at(-1)?.token.type === token.type;
    // Without a meaning a part fails validation as "unsupported" and ends in an issue. That
    // happens to a case modifier behind another one where the flavours differ in this habit, and
    // to a reference whose group is gone in the target.
    const meaning =
      isAdjacent && differIn("dropsFirstCaseChange", from, to)
        ? undefined
        : carryOver(getMeaning(token, sourceParse), sourceParse, captures);
    const before = items.at(-1);
    const item: ReplacementItem = { token, node, meaning, next: undefined };
    if (before) before.next = meaning;
    observe(node, before?.node);
    items.push(item);
  }
  // This needs a loop of its own: replacementRule reads next at once, and next is filled in when
  // the following token comes up.
  for (const item of items) item.node.rule = replacementRule(item, targetParse);

  const refresh = replacementRefresh(targetParse);
  const { state, stoppedAt } = runRepairLoop(graph, refresh);
  const issues = graph.nodes.flatMap(({ isActive, isSettled, output }) =>
    isActive && isSettled ? (output?.issues ?? []) : [],
  );
  if (state.parse.patternError && issues.length === 0) {
    issues.push(
      createIssue("target-replacement-invalid", message("The target replacement is invalid.")),
    );
  }
  const target = state.parse.source;
  // Issues outweigh a stopped loop, so "best-effort" means that it stopped with none. The cycle
  // issue joins the list below, after the status is decided, and does not make it "incompatible".
  let status: ConversionStatus = target === replacement ? "compatible" : "converted";
  if (issues.length > 0) status = "incompatible";
  else if (stoppedAt) status = "best-effort";
  return {
    status,
    source: replacement,
    target,
    targetTokens: state.parse.tokens,
    changes: listChanges(graph, state),
    issues: stoppedAt ? [...issues, createCycleIssue(stoppedAt)] : issues,
  };
}

function replacementRefresh(pattern: ParseResult): Refresh {
  return (written, previous) => {
    const parse = parseReplacement(written.text, pattern);
    const regions = mapTargetRegions(written, parse.tokens);
    // Captures stay empty, as carryOver has already put the target's group numbers into the
    // meanings.
    const state: ConversionState = { parse, regions, captures: new Map() };
    return { state, changed: previous ? listChangedNodes(previous.regions, regions) : new Set() };
  };
}

/** Takes away the marks of a quotation, whose characters then stand alone. */
function quotationRule(node: ConversionNode): ConversionRule {
  const reason = message("The quoted literal is expanded for the target replacement.");
  return {
    // Settled once the quotation has no text of its own left in the target; a node without a
    // region does not pass. The marks stay in the first proposal and are blanked after a
    // rejection.
    validate: ({ regions }) =>
      regions.get(node)?.ownSpans.length === 0 ? undefined : "unsupported",
    rewrite: (_state, present, rejected) =>
      rejected.length === 0
        ? present
        : {
            emission: { body: new Map(node.fragments.map((fragment) => [fragment, ""])), reason },
          },
  };
}
