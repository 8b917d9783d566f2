/*
 * Turns a parsed pattern into one for another flavor and collects what tells how far the result
 * can be relied on. The source becomes a graph whose nodes get rules, and the repair loop writes
 * the pattern and has it parsed again by the function from patternRefresh. Flags come between the
 * two: they depend on what the rules require, and the loop's parser needs them. Issues and
 * warnings are read at the end from the nodes' outputs, the last parse and the source.
 */
import {
  isCapturingGroupOpener,
  type ParseResult,
  type ParserOptions,
  parseRegex,
  type RegexFlavor,
  type Token,
} from "@sievelab/regex-parser";
import { hasCaseBeyond } from "./analysis/case-folding.ts";
import { type Choices, findChoices } from "./analysis/choices.ts";
import { convertGlobalFlags } from "./flags.ts";
import {
  buildConversionGraph,
  type ConversionGraph,
  type ConversionNode,
} from "./graph/conversion-graph.ts";
import { listChanges } from "./graph/list-changes.ts";
import { listChangedNodes, mapTargetRegions } from "./graph/target-regions.ts";
import {
  createIssue,
  message,
  mismatchIssue,
  unreadWarning,
  unsupportedIssue,
  youngWarning,
} from "./messages.ts";
import type {
  CaptureMapping,
  ConversionChange,
  ConversionIssue,
  ConversionMode,
  ConversionTarget,
} from "./records.ts";
import type { ConversionState } from "./repair/conversion-rule.ts";
import { type Refresh, runRepairLoop } from "./repair/repair-loop.ts";
import { assignRules } from "./rules/assign-rules.ts";
import { chainGroupNames } from "./rules/groups.ts";
import type { RuleContext } from "./rules/rule-context.ts";
import { startWrapperRule } from "./rules/start-wrapper.ts";
import { hasTools, isPortable } from "./target/portable-forms.ts";

export interface ConvertedPattern {
  flags: string;
  parse: ParseResult;
  /**
   * From the groups of the source to their names and numbers in the converted pattern.
   */
  captures: ReadonlyMap<Token, CaptureMapping>;
  changes: ConversionChange[];
  issues: ConversionIssue[];
  warnings: ConversionIssue[];
  isApproximate: boolean;
  /** Of the source. */
  choices: Choices;
}

/** Converts a parsed pattern; the target's flags are found on the way. */
export function convertPattern(
  source: ParseResult,
  target: ParserOptions,
  mode: ConversionMode,
  { targetFlag = "", knownFlags, hasPlainEnds = false, isRead: isReadByTarget }: ConversionTarget,
): ConvertedPattern {
  const graph = buildConversionGraph(source);
  const choices = findChoices(source.tokens);
  const isOwnFlavor = source.state.env.flavor === target.flavor;
  // What the caller says comes first. Otherwise a flavor is taken to read all of its own
  // constructs, and another one only what is portable.
  const isRead = isReadByTarget ?? (isOwnFlavor ? () => true : isPortable);
  const context: RuleContext = {
    graph,
    source,
    target,
    mode,
    isRead,
    isForTools: hasTools(target.flavor) && (isReadByTarget !== undefined || !isOwnFlavor),
    hasPlainEnds,
    choices,
    namesakes: chainGroupNames(graph),
    previous: listPrevious(graph),
  };
  // Must come before the flags, which are converted by what the rules require.
  const requirements = assignRules(context);
  const { env, flags: sourceFlags } = source.state;
  const converted = convertGlobalFlags(
    sourceFlags.initial,
    env.flavor,
    target.flavor,
    requirements,
    knownFlags,
  );
  // The target's flag is taken out before it is put at the end, so that it does not stand there
  // twice: "vg" with the flag "v" becomes "gv".
  const flags = converted.replace(targetFlag, "") + targetFlag;
  // Can only be decided once the flags are known, and must be before the loop runs, as the root
  // takes part in it with this rule.
  if (!flags.includes("A")) graph.root.rule = startWrapperRule(graph.root, context);
  const { state, stoppedAt } = runRepairLoop(graph, patternRefresh(graph, { ...target, flags }));

  // A node that is inactive or not settled has no say in the result, even if it still holds an
  // output.
  const outputs = graph.nodes.flatMap(({ isActive, isSettled, output }) =>
    isActive && isSettled && output ? [output] : [],
  );
  const issues = outputs.flatMap((output) => output.issues ?? []);
  const unread = listUnread(graph, state, isRead);
  // Unread constructs are issues if the caller has told what the target reads, and mere warnings
  // below if not. They are added before the faulty tokens are listed, so that a place reported
  // here is not doubted once more.
  if (isReadByTarget) issues.push(...unread.map((token) => unsupportedIssue(token)));
  const doubtful = isOwnFlavor
    ? []
    : [
        ...listFaulty(source, issues),
        ...(mode === "exact" ? listLostCases(source, target.flavor) : []),
      ];
  return {
    flags,
    parse: state.parse,
    captures: state.captures,
    changes: listChanges(graph, state).map((change) => ({ kind: "regex", ...change })),
    issues: stoppedAt ? [...issues, createCycleIssue(stoppedAt)] : issues,
    warnings: [
      ...outputs.flatMap((output) => output.warnings ?? []),
      ...(isReadByTarget ? [] : unread.map(context.isForTools ? unreadWarning : youngWarning)),
      ...doubtful.map(mismatchIssue),
    ],
    isApproximate:
      unread.length + doubtful.length > 0 || outputs.some((output) => output.isApproximate),
    choices,
  };
}

/** What is wrong in the source already, so that nobody can say what it should match, unless an issue speaks of it. */
function listFaulty({ tokens }: ParseResult, issues: readonly ConversionIssue[]): Token[] {
  // Compared by start alone. An issue without a position adds undefined, which no token's start
  // equals.
  const reported = new Set(issues.map(({ position }) => position?.start));
  return tokens.filter(
    ({ error, position }) => error !== undefined && !reported.has(position.start),
  );
}

/** A letter whose case beyond ASCII, the long s, flag u asks for in vain, as .NET does not know it; one stands for all. */
function listLostCases({ tokens }: ParseResult, target: RegexFlavor): Token[] {
  const asksForIt = ({ stateData: { flags } }: Token) =>
    flags.current.includes("i") && flags.current.includes("u") && !flags.current.includes("r");
  const letter =
    target === "dotnet"
      ? tokens.find((token) => asksForIt(token) && hasCaseBeyond(token, "Ss"))
      : undefined;
  return letter ? [letter] : [];
}

/** The constructs for which there is no form that those read for whom the target is written. */
function listUnread(
  { nodes }: ConversionGraph,
  { regions, parse }: ConversionState,
  isRead: (token: Token) => boolean,
): Token[] {
  // Spares the way through the nodes where all that was written can be read.
  if (parse.tokens.every(isRead)) return [];
  // The answer names tokens of the source, not of the target: a node's own one, or its cause if it
  // has none. Inactive nodes and those with issues of their own count as if they had written
  // nothing, and so are left out.
  return nodes.flatMap((node) => {
    const isReported = !node.isActive || node.output?.issues?.length;
    const written = isReported ? [] : (regions.get(node)?.ownTokens ?? []);
    const token = node.token ?? node.cause;
    return token && !written.every(isRead) ? [token] : [];
  });
}

export function createCycleIssue({ start, end }: ConversionNode): ConversionIssue {
  return createIssue(
    "conversion-cycle",
    message(
      "Conversion stopped because repeated repairs could not resolve a conflict. Review this best-effort result.",
    ),
    { start, end },
  );
}

/** The node whose text ends where another one's begins; none at the beginning of what the other one stands in. */
function listPrevious({ fragments, root }: ConversionGraph): Map<ConversionNode, ConversionNode> {
  // With "a(b)c" in the fragments "a", "(", "b", ")" and "c", the group follows "a" and "c"
  // follows the group. "a" begins inside the root and "b" inside the group, so they get none. The
  // fragment ")" gets none either, as the group's token does not start there.
  const previous = new Map<ConversionNode, ConversionNode>();
  let before = root;
  for (const { owner, start } of fragments) {
    const isInside = start >= before.start && start < before.end;
    if (start === owner.token?.position.start && !isInside) previous.set(owner, before);
    // Needed after each fragment, also one that set nothing: ")" makes the group, and not "b", the
    // node before "c".
    before = owner;
  }
  return previous;
}

function patternRefresh(graph: ConversionGraph, target: ParserOptions): Refresh {
  // Set last, so that the target's own options cannot turn it off.
  const options: ParserOptions = { ...target, decomposeQuotedLiterals: true };
  return (written, previous) => {
    const parse = parseRegex(written.text, options);
    const regions = mapTargetRegions(written, parse.tokens);
    const captures = new Map<Token, CaptureMapping>();
    // Links a group of the source to the first token written for it. A group that is no longer
    // written as a capturing one gets no entry.
    for (const { token } of graph.nodes) {
      const node = token?.type === "group" && graph.nodeByToken.get(token);
      const first = node ? regions.get(node)?.first : undefined;
      if (!token || !first || first.error || !isCapturingGroupOpener(first)) continue;
      if (first.type !== "group" || first.groupNumber === undefined) continue;
      // Only a group with a name has one here; a plain one is known by its number alone.
      const name = first.kind === "capturing" ? undefined : first.subpattern;
      captures.set(token, { name, number: first.groupNumber });
    }
    const state: ConversionState = { parse, regions, captures };
    // The first time there is nothing to compare with, so no node counts as changed.
    if (!previous) return { state, changed: new Set() };
    const changed = listChangedNodes(previous.regions, regions);
    // A group may get another number although its own text stays the same, as when a new capturing
    // group before it turns 1 into 2. Comparing the regions alone might not show that, so names
    // and numbers are compared as well.
    for (const [token, { name, number }] of captures) {
      const before = previous.captures.get(token);
      const node = graph.nodeByToken.get(token);
      if (node && (before?.name !== name || before?.number !== number)) changed.add(node);
    }
    return { state, changed };
  };
}
