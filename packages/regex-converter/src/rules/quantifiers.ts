/*
 * Keeps how often an atom is repeated and how it gives back. The check finds the target's
 * quantifier of the same atom and compares count and behaviour. If it fails, the rewrite tries the
 * quantifier's own spelling, an atomic group around a greedy one, a plain greedy one where that is
 * as good, and last an emulated atomic group. The rejected outputs and the present wrapper tell
 * how far this has come. Endless counts in some Java lookbehinds are capped beforehand, so that
 * checking and writing use the same limit.
 */
import {
  getLiteralPrefix,
  isLookbehind,
  type Span,
  type StateView,
  type TokenOf,
  type TokenType,
} from "@sievelab/regex-parser";
import { canReenter } from "../analysis/engine-differences.ts";
import { type ConversionNode, require, type SourceFragment } from "../graph/conversion-graph.ts";
import type { TargetRegion } from "../graph/target-regions.ts";
import { message, mismatchIssue, unsupportedIssue, warning } from "../messages.ts";
import type { ConversionRule, ConversionState, RuleOutput } from "../repair/conversion-rule.ts";
import {
  emulateAtomicGroup,
  getGroupTexts,
  listFormsAt,
  listQuantifierModifiers,
  renderTemplate,
} from "../target/target-syntax.ts";
import { giveUp, giveUpWith, type RuleContext } from "./rule-context.ts";

type QuantifierToken = TokenOf<"quantifier">;

/** What a quantifier is written with, and the group around it. */
const ownTypes: ReadonlySet<TokenType> = new Set<TokenType>([
  "quantifier",
  "quantifier-modifier",
  "group",
  "backreference",
]);

/** As many rounds as people write who need a bound. */
const ENOUGH_ROUNDS = 255;

/** Java adds up how far a lookbehind can reach: it refuses groups without a bound, and finds nothing behind two parts without. */
function needsBound(
  { to, position, quantifiedToken }: QuantifierToken,
  { source, target }: RuleContext,
): boolean {
  // Only an endless count that comes to Java from another flavour can need a cap; a pattern that
  // was written for Java keeps its own.
  if (to !== Infinity || target.flavor !== "java" || source.state.env.flavor === "java")
    return false;
  const isInside = (inner: Span, outer: Span) =>
    inner.start >= outer.start && inner.end <= outer.end;
  return source.tokens.some((group) => {
    if (group.type !== "group" || !isLookbehind(group) || !group.closeGroup) return false;
    const span = { start: group.position.start, end: group.closeGroup.position.end };
    // Collects the quantifiers of varying length in this lookbehind. A fixed count such as "{3}"
    // has equal ends and is left out.
    const parts = source.tokens.filter(
      (each) =>
        each.type === "quantifier" && each.from !== each.to && isInside(each.position, span),
    );
    // In "(?<=a+b*)" two parts vary, so both are capped. In "(?<=a+)" the only one repeats a
    // letter and stays, while "(?<=(ab)+)" repeats a group and is capped.
    return isInside(position, span) && (parts.length > 1 || quantifiedToken?.type === "group");
  });
}

/** A quantifier with its count and behaviour, whatever the target's own behaviour is. */
export function quantifierRule(
  typed: QuantifierToken,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule {
  const { graph, choices, target } = context;
  const isBounded = needsBound(typed, context);
  // The cap goes into a copy, so the parsed source token stays as it was. A capped "+" then asks
  // for 1 to 255 rounds, and the unchanged "+" fails the check.
  const token = isBounded ? { ...typed, to: ENOUGH_ROUNDS } : typed;
  const atom = token.quantifiedToken && graph.nodeByToken.get(token.quantifiedToken);
  // The quantifier depends on its atom, since its counterpart in the target is found by where the
  // atom's region starts.
  require(node, atom);
  const text = token.string + (token.modifierToken?.string ?? "");
  // Where this holds, a greedy quantifier may stand for the lazy or possessive one, in the check
  // as well as in the rewrite. For a normal quantifier it is false and not needed.
  const canBeGreedy =
    token.behavior === "lazy"
      ? choices.isForced(typed)
      : token.behavior === "possessive" && canReenter(node, choices, target.flavor);
  /** The target's quantifier of the same atom. */
  const find = ({ regions }: ConversionState): QuantifierToken | undefined => {
    const start = atom && regions.get(atom)?.start;
    // Comparing the atom's start keeps out a quantifier that has taken hold of something else in
    // the target.
    return regions
      .get(node)
      ?.ownTokens.find(
        (each): each is QuantifierToken =>
          each.type === "quantifier" && each.quantifiedToken?.position.start === start,
      );
  };
  return {
    validate(state, { isAssertion = false }) {
      const found = find(state);
      // Each token must be free of errors and of a type that belongs to a quantifier or its group.
      // Braces that the target reads as plain text fail here.
      const isWhole = state.regions
        .get(node)
        ?.ownTokens.every(({ type, error }) => !error && ownTypes.has(type));
      if (!found || !isWhole) return "unsupported";
      const isSame = found.from === token.from && found.to === token.to;
      // Some engines take a mark that stands apart for a quantifier of its own.
      const mark = found.modifierToken;
      const isApart = mark !== undefined && mark.position.start > found.position.end;
      // A gap before the mark is refused only between different flavours; within one flavour it is
      // read the same way on both sides.
      if (isApart && found.stateData.env.flavor !== token.stateData.env.flavor) return "meaning";
      // A greedy quantifier also passes if the choice makes no difference, if the output emulates
      // an atomic group, or if a real atomic group holds just the atom and a quantifier that was
      // possessive.
      const behavesAlike =
        found.behavior === token.behavior ||
        (found.behavior === "normal" &&
          (canBeGreedy ||
            isAssertion ||
            (token.behavior === "possessive" && isAtomic(found, state.regions.get(node)))));
      return isSame && behavesAlike ? undefined : "meaning";
    },
    rewrite(state, present, rejected) {
      if (rejected.length === 0) return present;
      const found = find(state);
      // The state at the quantifier itself is the better guide to flags; that of the whole pattern
      // serves where no quantifier was found.
      const place = found?.stateData ?? state.parse.state;
      const lazyByDefault = found?.defaultLazy ?? false;
      const written = rejected.map(({ output }) => writtenText(output, text));
      const { wrapper } = present.emission ?? {};
      const own = spellQuantifier(token, token.behavior, place, lazyByDefault);
      // A wrapper in the present output means that a group has already been tried. This and all
      // later attempts are then skipped, and the rule gives up.
      if (own !== undefined && !wrapper && !written.includes(own)) return emit(own);
      const atomic = getGroupTexts(place, "atomic");
      const greedy = spellQuantifier(token, "normal", place, lazyByDefault);
      // Turns "a++" into "(?>a+)": the group discards the ways back into the atom, as the
      // possessive mark did.
      if (token.behavior === "possessive" && atomic && greedy !== undefined && !wrapper) {
        return emit(greedy, atomic);
      }
      if (canBeGreedy && greedy !== undefined && !wrapper && !written.includes(greedy)) {
        return emit(greedy);
      }
      // The node's order is part of the name, so that emulated groups of different nodes do not
      // share one.
      const emulated =
        token.behavior === "possessive" && !wrapper
          ? emulateAtomicGroup(place, `atomic${node.order}`)
          : undefined;
      // The emulation adds a capture, hence the warning about numbering. The assertion mark makes
      // the check accept the greedy quantifier inside, which would otherwise count as a change of
      // meaning.
      if (emulated && greedy !== undefined) {
        const warnings = [warning("capture-numbering-semantics", token.position)];
        return { ...emit(greedy, emulated), isAssertion: true, isApproximate: true, warnings };
      }
      const reason = rejected.at(-1)?.reason;
      // If the target has no such spelling or could not read it, the issue names the quantifier as
      // unsupported; otherwise the last rejection gives the reason.
      return own === undefined || reason === "unsupported"
        ? giveUpWith(present, unsupportedIssue(token, text))
        : giveUp(token, present, reason);
    },
  };

  function emit(spelled: string, atomic?: { opening: string; closing: string }): RuleOutput {
    // The first fragment takes the whole spelling and the others are emptied, so that a mark
    // written apart from its count is not left behind.
    const body = new Map<SourceFragment, string>(
      node.fragments.map((fragment, index) => [fragment, index === 0 ? spelled : ""]),
    );
    const reason = atomic
      ? message("An atomic group preserves possessive quantifier behavior in the target flavor.")
      : message("The target flavor requires different quantifier syntax or behavior.");
    // A capped count matches less than an endless one, so each output that carries it is marked as
    // approximate and warns.
    return {
      emission: { body, ...(atomic && { wrapper: atomic }), reason },
      ...(isBounded && { isApproximate: true, warnings: [mismatchIssue(typed)] }),
    };
  }
}

/** The quantifier that an output wrote. */
function writtenText({ emission }: RuleOutput, source: string): string {
  // The outputs of this rule hold their text in a map; one without a map left the quantifier as it
  // stood in the source.
  return typeof emission?.body === "object" ? [...emission.body.values()].join("") : source;
}

/** Whether the quantifier and its atom fill an atomic group. */
function isAtomic(
  { position, parent }: QuantifierToken,
  region: TargetRegion | undefined,
): boolean {
  const group = parent?.type === "alternator" ? parent.parent : parent;
  // Both ends must fit: the group opens where the region starts and closes right behind the
  // quantifier. "(?>a+b)" fails, since "b" would be held as well.
  return (
    group?.kind === "atomic" &&
    group.position.start === region?.start &&
    group.type === "group" &&
    group.closeGroup?.position.start === position.end
  );
}

/** The counts that have a sign of their own. */
const marks = new Map([
  ["0,", "*"],
  ["1,", "+"],
  ["0,1", "?"],
]);

/** Writes a count and a behaviour; nothing where the target lacks the mark of that behaviour. */
function spellQuantifier(
  { from, to }: QuantifierToken,
  behavior: QuantifierToken["behavior"],
  state: StateView,
  lazyByDefault: boolean,
): string | undefined {
  // An endless maximum becomes an empty string, so 0 to infinity gives the key "0," and with it
  // "*".
  const maximum = Number.isFinite(to) ? String(to) : "";
  const mark = marks.get(`${from},${maximum}`);
  const forms = listFormsAt(state, "quantifier", false);
  const hasMark = mark !== undefined && forms.some((form) => getLiteralPrefix(form) === mark);
  const braces = forms.find(({ template }) => template.some(({ type }) => type === "slot"));
  // Without a sign of its own, 2 to 5 is written "{2,5}" and 2 to infinity "{2,}". Equal ends
  // leave the maximum undefined, which gives "{3}" and not "{3,3}".
  const count = hasMark
    ? mark
    : braces &&
      renderTemplate(braces.template, {
        minimum: String(from),
        maximum: from === to ? undefined : maximum,
      });
  let suffix = behavior === "possessive" ? "+" : "";
  // Where quantifiers are lazy by default, the question mark works the other way round: a lazy "+"
  // is written bare, and a greedy one as "+?".
  if (behavior !== "possessive" && (behavior === "lazy") !== lazyByDefault) suffix = "?";
  // A behaviour without a suffix needs no support from the flavour; any other gives no result
  // unless the flavour lists that mark.
  const isOffered = suffix === "" || listQuantifierModifiers(state.env.flavor).has(suffix);
  return count !== undefined && isOffered ? count + suffix : undefined;
}
