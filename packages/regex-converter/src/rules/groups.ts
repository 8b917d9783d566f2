/*
 * Builds the rules for groups, which rewrite the parentheses and leave the contents to other
 * nodes. A rewrite lists its candidate outputs from best to worst, and pickNew takes the first
 * whose emission has not been rejected; when none is left, the rule gives up. The output carries
 * the chosen kind or name along, and validation checks the target's group against that instead of
 * the source's. Groups whose names are equal, or become equal when simplified, are linked
 * beforehand by chainGroupNames, so that a later one is decided after the earlier.
 */
import { type KindOf, ParserErrorCode, type StateView, type TokenOf } from "@sievelab/regex-parser";
import { canReenter } from "../analysis/engine-differences.ts";
import {
  type ConversionGraph,
  type ConversionNode,
  observe,
  type SourceFragment,
} from "../graph/conversion-graph.ts";
import type { TargetRegion } from "../graph/target-regions.ts";
import { code, createIssue, message, warning } from "../messages.ts";
import type { ConversionMessage } from "../records.ts";
import {
  type ConversionRule,
  type Emission,
  emissionsEqual,
  type Rejection,
  type RuleOutput,
} from "../repair/conversion-rule.ts";
import {
  emulateAtomicGroup,
  getGroupTexts,
  listGroupTexts,
  type SlotValues,
} from "../target/target-syntax.ts";
import { conditionalRule } from "./conditionals.ts";
import { convertModifierFlags, switchesFlags, toModifierSlots } from "./modifiers.ts";
import {
  checkRegion,
  getStateAt,
  giveUp,
  giveUpWith,
  isTextRead,
  type RuleContext,
} from "./rule-context.ts";
import { hasLookbehindAlternatives, splittingRule } from "./split-lookbehinds.ts";

type GroupToken = TokenOf<"group">;
type GroupKind = KindOf<"group">;

const otherSyntax = message("The target flavor uses different group syntax.");

export function groupRule(
  token: GroupToken,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule | undefined {
  // The opener's node also writes the closing parenthesis. One without an opener goes on and gets
  // a rule of its own.
  if (token.isClosing && token.openGroup) return undefined;
  switch (token.kind) {
    case "named-capturing":
      return namedGroupRule(token, node, context);
    case "conditional":
      return conditionalRule(token, node, context);
    default: {
      const rule = plainGroupRule(token, node, context);
      // The plain rule is handed over, so that splitting builds on it rather than replacing it.
      return hasLookbehindAlternatives(token) ? splittingRule(token, node, rule) : rule;
    }
  }
}

/** What fills the slots of a group's opener. */
function getSlotValues({ slots, string, position }: GroupToken): SlotValues {
  // Slots are given as offsets in the pattern, so the group's start is taken off. A "(?<name>" at
  // 5 has its slot from 8 to 12, and slice(3, 7) gives "name".
  return Object.fromEntries(
    slots.map(({ name, start, end }) => [
      name,
      string.slice(start - position.start, end - position.start),
    ]),
  );
}

/**
 * Writes a group's parentheses as the target does for a kind; "source" where they are the same. With a context it looks for a
 * form that is read.
 */
function emitGroup(
  token: GroupToken,
  node: ConversionNode,
  kind: GroupKind,
  state: StateView,
  values: SlotValues,
  reason: ConversionMessage,
  context?: RuleContext,
): Emission | "source" | undefined {
  const { subpattern, string } = token;
  // The source's opener with the new name in it. The replacement is a function because a "$" in a
  // name would otherwise have a special meaning to replace.
  const renamed = subpattern ? string.replace(subpattern, () => values.name ?? "") : string;
  const ways = listGroupTexts(state, kind, values);
  const readable = ways.filter(
    ({ opening, closing }) => !context || isTextRead(opening + closing, context),
  );
  // Keeps the source's style if the target has it: "(?P<a>" renamed to "b" looks for "(?P<b>".
  // Next comes the first form that is read, and then any form at all, which validation may still
  // turn down.
  const texts = readable.find(({ opening }) => opening === renamed) ?? readable[0] ?? ways[0];
  if (!texts) return undefined;
  const body = new Map<SourceFragment, string>();
  const [opener, closer] = node.fragments;
  if (opener && texts.opening !== token.string) body.set(opener, texts.opening);
  if (closer && texts.closing !== token.closeGroup?.string) body.set(closer, texts.closing);
  // An empty map means that both parentheses already fit. That is told apart from undefined, which
  // means that the target has no form for the kind.
  return body.size === 0 ? "source" : { body, reason };
}

/** Whether the region is one group of the kind. */
function isGroup({ first, end }: TargetRegion, kind: GroupKind): boolean {
  // The end has to agree too, or "(a)(b)" would pass for one group.
  return first?.type === "group" && first.kind === kind && first.closeGroup?.position.end === end;
}

/**
 * Compares emissions alone, so outputs that differ just in warnings or kind count as the same
 * attempt.
 */
function pickNew(
  outputs: readonly RuleOutput[],
  rejected: readonly Rejection[],
): RuleOutput | undefined {
  return outputs.find(
    ({ emission }) => !rejected.some(({ output }) => emissionsEqual(output.emission, emission)),
  );
}

function plainGroupRule(
  token: GroupToken,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule {
  const flags = token.kind === "modifier" ? convertModifierFlags(token, context) : undefined;
  // When converting leaves no flag to switch on or off, the group is still needed to hold its
  // contents together and is written as a non-capturing one.
  const isNeedless = flags !== undefined && flags.on.length + flags.off.length === 0;
  const kind = isNeedless ? "non-capturing" : token.kind;
  const values = flags ? toModifierSlots(flags) : getSlotValues(token);
  return {
    isIndependent: true,
    // An output that names no kind, such as the source's text, is checked against the kind worked
    // out above.
    validate(state, { groupKind = kind }) {
      if (flags?.issue) return "unsupported";
      return checkRegion(
        node,
        state,
        (region) =>
          isGroup(region, groupKind) &&
          (!flags || isNeedless || switchesFlags(region.first, flags)),
      );
    },
    rewrite(state, present, rejected) {
      if (flags?.issue) return giveUpWith(present, flags.issue);
      const place = getStateAt(node, state);
      const write = (groupKind: GroupKind, reason = otherSyntax): RuleOutput[] => {
        // The slot values belong to the group's own kind; the openers of the other kinds are
        // written without any.
        const isOwn = groupKind === kind;
        const emission = emitGroup(token, node, groupKind, place, isOwn ? values : {}, reason);
        return emission ? [{ ...toOutput(emission), groupKind }] : [];
      };
      const outputs = write(kind);
      // A non-capturing group lets the engine go back into it, which an atomic one forbids. It is
      // therefore offered only where canReenter allows it.
      const mayGoBack =
        kind === "atomic" && canReenter(node, context.choices, context.target.flavor);
      if (mayGoBack) outputs.push(...write("non-capturing"));
      if (mayGoBack || kind === "non-capturing") {
        // One more capturing group moves the numbers of those after it, so that group 2 becomes
        // group 3. This form comes with a warning and counts as approximate.
        const counted = warning("capture-numbering-semantics", token.position);
        const capturing = write("capturing", counted.message);
        outputs.push(
          ...capturing.map((each) => ({ ...each, isApproximate: true, warnings: [counted] })),
        );
      }
      // The emulation comes last, as it adds the most text and a capture besides.
      if (kind === "atomic") outputs.push(...writeLookahead(token, node, place));
      return pickNew(outputs, rejected) ?? giveUp(token, present, rejected.at(-1)?.reason);
    },
  };
}

function writeLookahead(token: GroupToken, node: ConversionNode, state: StateView): RuleOutput[] {
  // The node's order makes the name differ from one emulated group to the next: order 7 gives
  // "atomic7".
  const texts = emulateAtomicGroup(state, `atomic${node.order}`);
  const [opener, closer] = node.fragments;
  // Both parentheses have to be replaced together, so an unclosed group cannot be written this
  // way.
  if (!texts || !opener || !closer) return [];
  const counted = warning("capture-numbering-semantics", token.position);
  const body = new Map([
    [opener, texts.opening],
    [closer, texts.closing],
  ]);
  return [
    {
      emission: { body, reason: counted.message },
      groupKind: "non-capturing",
      isApproximate: true,
      warnings: [counted],
    },
  ];
}

/**
 * Keeping the source's text is expressed by an output without an emission.
 */
function toOutput(emission: Emission | "source"): RuleOutput {
  return emission === "source" ? {} : { emission };
}

/** A name that every flavour takes: without marks, and without digits in front. */
function simplifyName(name: string): string {
  // Underscores go as well: "my_id" becomes "myid" and "2nd-part" becomes "ndpart". A name without
  // any ASCII letter comes out empty, and the callers have to skip it.
  return name.replace(/[^A-Za-z0-9]/g, "").replace(/^[0-9]+/, "");
}

/**
 * Has groups that share a name, or may come to share one, decided one after the other. Gives the group before each that has
 * its name already.
 */
export function chainGroupNames(graph: ConversionGraph): Map<ConversionNode, ConversionNode> {
  const latest = new Map<string, ConversionNode>();
  const namesakes = new Map<ConversionNode, ConversionNode>();
  for (const node of graph.nodes) {
    const { token } = node;
    if (token?.type !== "group" || !token.subpattern) continue;
    // Both spellings are followed, because "my_id" and "myid" may meet once the first is
    // simplified. The Set matters: if both spellings were the same and came up twice, the second
    // turn would find the node itself and make it its own namesake.
    for (const name of new Set([token.subpattern, simplifyName(token.subpattern)])) {
      if (name === "") continue;
      const earlier = latest.get(name);
      observe(node, earlier);
      // A clash through simplified names orders the decisions but makes no namesake; for that the
      // source's names must be equal.
      if (earlier?.token?.type === "group" && earlier.token.subpattern === token.subpattern) {
        namesakes.set(node, earlier);
      }
      // The newest holder replaces the one before, so three groups of one name form a chain in
      // which each points to its nearest predecessor.
      latest.set(name, node);
    }
  }
  return namesakes;
}

function namedGroupRule(
  token: GroupToken,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule {
  const { namesakes, source, target, isRead } = context;
  const sourceName = token.subpattern ?? "";
  const earlier = namesakes.get(node);
  const isDuplicate = earlier !== undefined;
  const { flavor } = source.state.env;
  const meetsDotnet = flavor !== target.flavor && [flavor, target.flavor].includes("dotnet");
  // In .NET, groups of one name share a single capture. A repeated name that moves between .NET
  // and another flavour gets this warning even if its text stays.
  const baseWarnings =
    isDuplicate && meetsDotnet ? [warning("duplicate-capture-semantics", token.position)] : [];

  // A name of null stands for a group that is found by its number. The result is undefined where
  // the target has no form for it.
  const nameGroup = (name: string | null, place: StateView): RuleOutput | undefined => {
    let reason = otherSyntax;
    if (name === null) {
      reason = message(
        "The target cannot use this capture name. The group and its references use a number instead.",
      );
    } else if (name !== sourceName) {
      reason = message(
        "The group name {1} changes to {2} to fit the target flavor. References and replacements use the new name.",
        code(sourceName),
        code(name),
      );
    }
    const emission =
      name === null
        ? emitGroup(token, node, "capturing", place, {}, reason)
        : emitGroup(token, node, "named-capturing", place, { name }, reason, context);
    if (!emission) return undefined;
    // This is true for null as well, so losing the name is reported just like changing it.
    const hasOtherName = name !== sourceName;
    const renamed = createIssue("capture-name-semantics", reason, token.position);
    return {
      ...toOutput(emission),
      groupName: name,
      isApproximate: hasOtherName || baseWarnings.length > 0,
      warnings: hasOtherName ? [...baseWarnings, renamed] : baseWarnings,
    };
  };

  return {
    requirements: { duplicateNames: isDuplicate },
    // The default fills in for a missing name only. Null stays null and asks for a plain capturing
    // group.
    validate: (state, { groupName = sourceName }) =>
      checkRegion(
        node,
        state,
        (region) =>
          isGroup(region, groupName === null ? "capturing" : "named-capturing") &&
          region.first?.type === "group" &&
          isRead(region.first) &&
          (groupName === null || region.first.subpattern === groupName),
      ),
    rewrite(state, present, rejected) {
      const place = getStateAt(node, state);
      const region = state.regions.get(node);
      // Asks with a sample name whether the target has named groups at all in this place.
      const hasNames = getGroupTexts(place, "named-capturing", { name: "a" }) !== undefined;
      const isRefused = region?.first?.error === ParserErrorCode.GROUP_NAME_DUPLICATE;
      // Another name or a number would separate this group from its namesake, and references could
      // then mean the wrong one. So no candidates are tried for a duplicate that the target
      // refuses.
      if (isDuplicate && (!hasNames || isRefused)) {
        const issue = createIssue(
          "target-syntax-unsupported",
          message(
            "Several groups share this name. The converter cannot preserve which capture a reference uses in the target flavor.",
          ),
          token.position,
        );
        return giveUpWith({ ...present, warnings: baseWarnings }, issue);
      }
      const { tokenBySubpattern } = state.parse.state.tables;
      // A name may be used if nobody in the target's parse has it, or if its owner is this group
      // or the earlier namesake. The latter lets duplicates move to the same new name together.
      // The source's own name passes here and is left to validation.
      const isFree = (name: string) => {
        const owner = tokenBySubpattern.get(name);
        return (
          name === sourceName ||
          owner === undefined ||
          owner === region?.first ||
          (earlier !== undefined && owner === state.regions.get(earlier)?.first)
        );
      };
      // The name in use comes first, then the source's, then the simplified one, and last null for
      // a number. For "my_id" that makes "my_id", "myid" and null, as the Set drops the repeated
      // first name. In a target without named groups just null remains.
      const names = [present.groupName ?? sourceName, sourceName, simplifyName(sourceName)];
      const candidates = [
        ...new Set(hasNames ? names.filter((name) => name !== "" && isFree(name)) : []),
        null,
      ];
      const outputs = candidates.flatMap((name) => nameGroup(name, place) ?? []);
      return pickNew(outputs, rejected) ?? giveUp(token, present, rejected.at(-1)?.reason);
    },
  };
}
