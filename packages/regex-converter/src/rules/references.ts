/*
 * Converts backreferences and subroutine calls so that they lead to the same group in the target.
 * referenceRule first ties the reference to the nodes that its group depends on. Its validate then
 * compares what the target's parser read with the source token, and its rewrite offers the
 * spelling that spellReference finds. Both take group numbers from the captures in the state they
 * are given, so an answer holds for that state only.
 */
import type { SyntaxTemplate, Token, TokenOf } from "@sievelab/regex-parser";
import { type ConversionNode, require } from "../graph/conversion-graph.ts";
import { message, warning } from "../messages.ts";
import {
  type ConversionRule,
  type ConversionState,
  emissionsEqual,
  type RuleOutput,
} from "../repair/conversion-rule.ts";
import { listFormsAt, pickSyntax, type SlotValues } from "../target/target-syntax.ts";
import { checkRegion, getStateAt, giveUp, type RuleContext } from "./rule-context.ts";

type ReferenceToken = TokenOf<"backreference" | "subroutine">;

/** What a reference leads to in the target: a group's number, or what stands there when no group is known. */
export function getTargetReference(
  group: Token | undefined,
  reference: number | string | undefined,
  { captures }: Pick<ConversionState, "captures">,
): number | string | undefined {
  const mapping = group && captures.get(group);
  if (mapping) return mapping.number;
  // Without a mapping the group keeps its source number; the reference as written, which may be a
  // name, comes last. A group 2 that is mapped to 3 gives 3, and unmapped it gives 2.
  return (group?.type === "group" ? group.groupNumber : undefined) ?? reference;
}

/**
 * Prefers the number of the group that the parser found, so that a reference by name can equal a
 * mapped number.
 */
function getOwnReference({ referencedToken, reference }: ReferenceToken) {
  return referencedToken?.groupNumber ?? reference;
}

/** Whether a reference of the target leads to the group that the source's means. */
export function isSameReference(
  source: ReferenceToken,
  target: Token | undefined,
  state: ConversionState,
): boolean {
  if (target?.type !== source.type) return false;
  // A recursion into the whole pattern has no group to compare, so either both tokens are one or
  // neither is.
  const isRecursion = source.kind === "pattern";
  if (isRecursion !== (target.kind === "pattern")) return false;
  if (!returnsSame(source, target, state)) return false;
  return (
    isRecursion ||
    getTargetReference(source.referencedToken, source.reference, state) === getOwnReference(target)
  );
}

/** Whether two calls hand back the same captures. */
function returnsSame(source: Token, target: Token, state: ConversionState): boolean {
  if (source.type !== "subroutine" || target.type !== "subroutine") return true;
  // The order counts: "1,2" and "2,1" are different lists.
  const toNumbers = ({ returnedReferences, stateData: _ }: TokenOf<"subroutine">) =>
    returnedReferences.map((reference) =>
      typeof reference === "string"
        ? state.parse.state.tables.subpatternByName.get(reference)
        : reference,
    );
  return toNumbers(source).join() === toNumbers(target).join();
}

/** Leaves a reference in the source's form when its group, or what that stands in, cannot be converted. */
export function requireGroup(
  node: ConversionNode,
  group: Token | undefined,
  { graph }: RuleContext,
): void {
  let needed = group && graph.nodeByToken.get(group);
  // The enclosing groups are needed too, up to a node without a token. In "(a(b))\2" the reference
  // requires "(b)" and then "(a(b))"; in "(a(b)\2)" it requires "(b)" only, as the outer group
  // holds the reference itself.
  while (needed?.token) {
    // A group may refer to itself.
    if (!contains(needed, node)) require(node, needed);
    needed = needed.parent;
  }
}

function contains(outer: ConversionNode, inner: ConversionNode): boolean {
  return outer.start <= inner.start && outer.end >= inner.end;
}

/** A reference to a group, or a call of one. */
export function referenceRule(
  token: ReferenceToken,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule {
  requireGroup(node, token.referencedToken, context);
  const { flavor } = context.source.state.env;
  // In JavaScript a backreference to a group that took no part in the match matches the empty
  // string, while in most other flavours it fails. So the warning is due when exactly one side is
  // JavaScript.
  const meetsJavaScript =
    token.type === "backreference" &&
    flavor !== context.target.flavor &&
    [flavor, context.target.flavor].includes("javascript");
  const warnings = meetsJavaScript
    ? [warning("unmatched-backreference-semantics", token.position)]
    : [];
  const reason = message("The target uses different syntax to refer to the same capture.");
  return {
    validate: (state) =>
      checkRegion(node, state, ({ first }) => isSameReference(token, first, state)),
    rewrite(state, present, rejected) {
      // A call that returns captures is never respelled: it stays until it is rejected, and is
      // then reported.
      if (token.type === "subroutine" && token.returnedReferences.length > 0) {
        return rejected.length === 0 ? present : giveUp(token, present, rejected.at(-1)?.reason);
      }
      const text = spellReference(token, node, state);
      if (text === undefined) return giveUp(token, { ...present, warnings });
      const output: RuleOutput = {
        warnings,
        ...(text !== token.string && { emission: { body: text, reason } }),
      };
      // There is one spelling for a given state, so once it has been rejected, offering it again
      // would lead nowhere.
      const failed = rejected.find((each) => emissionsEqual(each.output.emission, output.emission));
      return failed ? giveUp(token, present, failed.reason) : output;
    },
  };
}

/**
 * Tries the source's own kind of reference first, by name or by distance, and falls back to a
 * number. A "\k<n>" whose group is mapped to 2 can thus become "\2". The result is undefined when
 * no form fits, or when only a name is known.
 */
function spellReference(
  token: ReferenceToken,
  node: ConversionNode,
  state: ConversionState,
): string | undefined {
  const forms: readonly SyntaxTemplate[] = listFormsAt(getStateAt(node, state), token.type, false);
  const mapping = token.referencedToken && state.captures.get(token.referencedToken);
  const name = token.referencedToken?.subpattern;
  const renamed = name ? token.string.replace(name, () => mapping?.name ?? name) : token.string;
  const pick = (
    kind: ReferenceToken["kind"],
    values: SlotValues,
    test = (_: SyntaxTemplate) => true,
  ) =>
    pickSyntax(
      forms.filter((form) => form.kind === kind && test(form)),
      values,
      renamed,
    )?.text;
  const { direction, offset } = token;
  let text: string | undefined;
  if (token.kind === "named" && mapping?.name) {
    text = pick("named", { name: mapping.name, reference: mapping.name });
  } else if (token.kind === "relative" && direction && offset !== undefined) {
    // The sign is dropped because the template's slot carries the direction: an offset of -2 gives
    // "2", in a form whose slot has the token's direction. Whether that distance still reaches the
    // right group is left to validate.
    const distance = String(Math.abs(offset));
    text = pick("relative", { offset: distance, reference: distance }, ({ template }) =>
      template.some(
        (element) =>
          element.type === "slot" &&
          element.source?.type === "reference" &&
          element.source.kind === "relative" &&
          element.source.direction === direction,
      ),
    );
  }
  if (text !== undefined) return text;
  const number = mapping?.number ?? token.reference;
  return typeof number === "number"
    ? pick("numeric", { number: String(number), reference: String(number) })
    : undefined;
}
