/*
 * Converts inline flag switches and comments. The flags of a switch are first reduced to those
 * that still matter in the target, and the result decides its way: it is kept or respelled in
 * place, handed on as leading flags of the whole pattern, or replaced by groups around what it
 * governs. In the last two cases, and when no flag is left, its own text has to vanish. Writing
 * and validating use the same reduced flags, so the two cannot disagree about what is wanted. A
 * comment stays only while the target reads the same comment at the same place.
 */
import { getClosingDelimiter, type Token, type TokenOf } from "@sievelab/regex-parser";
import { listDroppedModifiers } from "../flags.ts";
import { type ConversionNode, observe } from "../graph/conversion-graph.ts";
import { code, createIssue, message } from "../messages.ts";
import type { ConversionIssue } from "../records.ts";
import { type ConversionRule, emissionsEqual, type RuleOutput } from "../repair/conversion-rule.ts";
import { isFlagShared } from "../shared-flags.ts";
import { listFormsAt, listSyntax, pickSyntax } from "../target/target-syntax.ts";
import { getModifierPlace, groupGovernedParts, isLeading } from "./modifier-scope.ts";
import {
  checkRegion,
  getStateAt,
  giveUp,
  giveUpWith,
  isTextRead,
  type RuleContext,
} from "./rule-context.ts";

/** The flags that a modifier still has to switch in the target. */
interface ModifierFlags {
  on: readonly string[];
  off: readonly string[];
  /** A flag that the target cannot switch. */
  issue: ConversionIssue | undefined;
}

/**
 * Flags that the target drops are taken out before the check for an equivalent, so they raise no
 * issue. If none is dropped, "(?im-i)" gives "m" as on and "i" as off.
 */
export function convertModifierFlags(
  token: Token & { onFlags?: readonly string[]; offFlags?: readonly string[] },
  { source, target }: RuleContext,
): ModifierFlags {
  const { flavor } = source.state.env;
  const dropped = listDroppedModifiers(flavor, target.flavor);
  const keep = (flags: readonly string[] = []) => flags.filter((flag) => !dropped.has(flag));
  const off = keep(token.offFlags);
  // A flag that is turned on and off at once is off.
  const on = keep(token.onFlags).filter((flag) => !off.includes(flag));
  // The first flag without an equivalent is enough: the issue names just that one, and the rule
  // then gives up on the whole modifier.
  const lacking = [...on, ...off].find((flag) => !isFlagShared(flag, flavor, target.flavor));
  const issue =
    lacking === undefined
      ? undefined
      : createIssue(
          "target-syntax-unsupported",
          message("The target flavor has no equivalent inline {1} modifier.", code(lacking)),
          token.position,
        );
  return { on, off, issue };
}

/** The slots of a modifier's form. */
export function toModifierSlots({ on, off }: ModifierFlags) {
  // Without flags to turn off, the slot is undefined and not an empty string, so that it counts as
  // unfilled.
  return {
    modifiers: on.join(""),
    "disabled modifiers": off.length > 0 ? off.join("") : undefined,
  };
}

/** Whether a target token switches just these flags. */
export function switchesFlags(token: Token | undefined, { on, off }: ModifierFlags): boolean {
  if (!token || !("onFlags" in token)) return false;
  const { onFlags = [], offFlags = [] } = token;
  // Treats a flag that is both on and off as off, just as the conversion does; otherwise a
  // modifier kept as written could fail its own check.
  const turnedOn = onFlags.filter((flag) => !offFlags.includes(flag));
  // The lists are compared in order, so a token with "m" before "i" does not match flags that list
  // "i" first.
  return turnedOn.join() === on.join() && offFlags.join() === off.join();
}

/** A modifier such as "(?i)"; one that has nothing left to switch goes. */
export function inlineModifierRule(
  token: TokenOf<"inline-modifier">,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule {
  const flags = convertModifierFlags(token, context);
  const hasFlags = flags.on.length > 0 || flags.off.length > 0;
  const reason = message("The target flavor requires different inline modifier syntax.");
  const leads = isLeading(token, context);
  // A target may take the sample "(?i)" and still refuse these flags. A leading modifier is
  // therefore tried with its exact text, and counts as having no place if that is not read.
  const isUnread = leads && !isTextRead(token.string, context);
  const place = isUnread ? "nowhere" : getModifierPlace(context.target);
  const hasGroups = listSyntax(context.target.flavor).some(({ kind }) => kind === "modifier");
  // A leading modifier can stay where the place is "start"; one further in cannot, and moves if
  // the flavour has modifier groups. With an issue or without flags there is nothing to move.
  const isMoved =
    hasFlags && !flags.issue && place !== "anywhere" && (leads ? place === "nowhere" : hasGroups);
  const isNeedless = isMoved || !hasFlags;
  // The groups enter the graph while this rule is being built, not in its rewrite, so their nodes
  // exist before this rule is validated.
  if (isMoved && !leads) {
    const slots = toModifierSlots(flags);
    groupGovernedParts(
      token,
      { slots, isSwitched: (group) => switchesFlags(group, flags) },
      context,
    );
  }
  // The text of a moved leading modifier disappears, so its flags have to be passed on here or
  // they would be lost.
  return {
    requirements: isMoved && leads ? { leadingFlags: [flags] } : {},
    validate(state) {
      if (flags.issue) return "unsupported";
      const region = state.regions.get(node);
      // A modifier that is moved or has nothing to switch is right only when its region is empty;
      // any text left there could still act in the target.
      if (isNeedless) return region && region.start === region.end ? undefined : "meaning";
      return checkRegion(
        node,
        state,
        ({ tokens: [first, ...others] }) =>
          first?.type === "inline-modifier" && others.length === 0 && switchesFlags(first, flags),
      );
    },
    rewrite(state, present, rejected) {
      if (flags.issue) return giveUpWith(present, flags.issue);
      const forms = listFormsAt(getStateAt(node, state), "inline-modifier", false);
      const text = isNeedless ? "" : pickSyntax(forms, toModifierSlots(flags), token.string)?.text;
      if (text === undefined) return giveUp(token, present);
      const output: RuleOutput = text === token.string ? {} : { emission: { body: text, reason } };
      // Writing an output that has already failed would only fail again. The rule gives up
      // instead, with the reason of that failure.
      const failed = rejected.find((each) => emissionsEqual(each.output.emission, output.emission));
      return failed ? giveUp(token, present, failed.reason) : output;
    },
  };
}

/** A comment, which goes where the target does not read it as one. */
export function commentRule(
  token: TokenOf<"comment">,
  node: ConversionNode,
  { previous, target }: RuleContext,
): ConversionRule {
  observe(node, previous.get(node));
  const closing = target.delimiter && getClosingDelimiter(target.flavor, target.delimiter);
  return {
    mustWait: () => false,
    validate({ regions, parse }) {
      const region = regions.get(node);
      // An empty region is fine: a comment matches nothing, so taking it out leaves the meaning as
      // it was.
      if (region && region.start === region.end) return undefined;
      const [first, ...others] = region?.tokens ?? [];
      // The start is compared too, since a comment that began earlier may reach into this region
      // and swallow it.
      const isSame =
        first?.type === "comment" &&
        others.length === 0 &&
        first.kind === token.kind &&
        first.comment === token.comment &&
        first.position.start === region?.start;
      if (!isSame) return "meaning";
      const text = parse.source.slice(region.start, region.end);
      // The search runs over the target's text, because a closing delimiter would end the pattern
      // even inside a comment.
      return closing && text.includes(closing) ? "delimiter-collision" : undefined;
    },
    rewrite(_state, present, rejected) {
      // Every rejection leads to removal, and an empty region passes the check above. The last
      // reason only selects the message.
      const last = rejected.at(-1);
      if (!last) return present;
      const reason =
        last.reason === "delimiter-collision"
          ? message("The target delimiter closes inside this zero-width comment.")
          : message("The target does not treat this text as a comment.");
      return { emission: { body: "", reason } };
    },
  };
}
