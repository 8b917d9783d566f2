/*
 * Picks the rule for a bracketed class, going from special cases (whole lines, empty classes, a
 * lone shorthand, complementary pairs, operators) to the ordinary class. A rule's validation
 * compares the target's reading with the source, either by the shape of the class or by the set of
 * characters it holds. Its rewrite looks at how many outputs were rejected so far: most rules
 * offer the source text first, then another spelling, and then give up. For JavaScript, classes
 * with operators also add nodes to the graph, which put brackets around operands.
 */
import type { Span, Token, TokenOf } from "@sievelab/regex-parser";
import {
  type ConversionNode,
  insertNode,
  observe,
  type SourceFragment,
} from "../graph/conversion-graph.ts";
import type { TargetRegion } from "../graph/target-regions.ts";
import { code, createIssue, message, warning } from "../messages.ts";
import type { ConversionIssue } from "../records.ts";
import type { ConversionRule, ConversionState, RuleOutput } from "../repair/conversion-rule.ts";
import { type CodePointRange, emptySet, negate, setsEqual } from "../sets/character-set.ts";
import {
  getClassSet,
  getJavaPosixSet,
  getMemberSet,
  getOperatorSet,
  getTokensSet,
  isComplementaryPair,
  listMembers,
  negatesFirst,
} from "../sets/token-sets.ts";
import { spellClassContent } from "../target/spell-set.ts";
import { getClosingText, listFormsAt, renderTemplate } from "../target/target-syntax.ts";
import { checkRegion, getStateAt, giveUp, giveUpWith, type RuleContext } from "./rule-context.ts";
import { shorthandRule } from "./shorthands.ts";

type CharClassToken = TokenOf<"char-class">;

const flattened = message("The target flavor has no classes inside classes.");
const otherSyntax = message(
  "The target flavor requires different character class operator syntax.",
);
const neverMatches = message("This class cannot match any character.");
const alwaysMatches = message("This class matches any character, including newlines.");

/** The member that a class merely puts in brackets, as in "[\d]"; the class then has that member's rule. */
export function getOnlyMember(token: Token | undefined): Token | undefined {
  if (token?.type !== "char-class" || token.kind !== "left-bracket") return undefined;
  // Operators count as company, so a class that has class modifiers is not reduced to its member.
  const [member, ...others] = listMembers(token);
  const isAlone = others.length === 0 && !token.classModifiers?.size;
  // Members that are neither a POSIX class nor a meta token count just where getJavaPosixSet knows
  // them. Other properties in brackets stay with the rule of the class.
  const isShorthand =
    member?.type === "posix-class" || member?.type === "meta" || getJavaPosixSet(member);
  return isAlone && isShorthand ? member : undefined;
}

/**
 * The order of the cases matters. A class that holds whole lines would also fit later cases, and
 * the lone member has to be looked for in the same way as in the loop that assigns rules, which
 * leaves that member without a rule.
 */
export function charClassRule(
  token: CharClassToken,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule | undefined {
  // The closing bracket is written by the node of the opening one.
  if (token.kind === "right-bracket") return undefined;
  if (context.isForTools && holdsWholeLines(token)) return lineRule(token, node);
  if (token.kind === "empty") return fixedSetRule(token, node, context, token.negated === true);
  const member = getOnlyMember(token);
  if (
    member?.type === "meta" ||
    member?.type === "posix-class" ||
    member?.type === "unicode-property"
  ) {
    return shorthandRule(member, node, context, token);
  }
  if (isComplementaryPair(listMembers(token))) return pairRule(token, node);
  if (token.classModifiers?.size) return operatorRule(token, node, context);
  const around = token.parent;
  // Brackets can go where they merely add members: "[a[bc]]" holds the same as "[abc]". If the
  // inner class is negated, or the outer one is negated or has operators, the brackets carry
  // meaning and this way is closed.
  const isPartOfUnion =
    !token.negated &&
    around?.type === "char-class" &&
    !around.negated &&
    !around.classModifiers?.size;
  return {
    requirements: { unicodeMode: needsUnicodeMode(token, context) },
    // After flattening, the class has no text of its own in the target, so there is no shape left
    // to check. The emission must be present too, or a class that merely got lost would pass.
    validate: (state, { emission }) =>
      emission && state.regions.get(node)?.ownSpans.length === 0
        ? undefined
        : checkRegion(node, state, (region) => hasSameShape(token, region)),
    rewrite(_state, present, rejected) {
      if (rejected.length === 0) return present;
      // Rust may have blanks in the midst of "[^".
      const opening = token.string.replace(/\s/g, "");
      // Taking out the blanks is worth one attempt, and only if it changes the opener. Offering
      // the same text again would repeat what was just rejected.
      const [opener] = node.fragments;
      if (opener && opening !== token.string && rejected.length === 1) {
        return { emission: { body: new Map([[opener, opening]]), reason: otherSyntax } };
      }
      if (!isPartOfUnion || rejected.length > 1) {
        return giveUp(token, present, rejected.at(-1)?.reason);
      }
      // Empties the class's own fragments and leaves the members between them to their nodes.
      const body = new Map(node.fragments.map((fragment) => [fragment, ""]));
      return { emission: { body, reason: flattened } };
    },
  };
}

/** Whether a class matches whatever a line can hold, as "[^\n]" does. */
function holdsWholeLines(token: CharClassToken): boolean {
  // A pair such as "[\s\S]" holds everything, while its negation holds nothing.
  if (isComplementaryPair(listMembers(token))) return !token.negated;
  const { negated, properties, ranges } = getClassSet(token) ?? emptySet;
  // A left-out range must be a single line feed or carriage return. "[^\n]" leaves out 10 to 10
  // and passes; "[^\n-\r]" leaves out 10 to 13 and fails, since it also drops 11 and 12. A negated
  // set without any ranges passes as well.
  const isLineEnd = ([first, last]: CodePointRange) =>
    first === last && (first === 10 || first === 13);
  return negated && properties.length === 0 && ranges.every(isLineEnd);
}

/** A dot for tools that see one line at a time. */
function lineRule(token: CharClassToken, node: ConversionNode): ConversionRule {
  const lines = warning("tool-line-semantics", token.position);
  return {
    // The text itself has to be a dot; another spelling with the same meaning is turned down.
    validate: ({ regions }) => (regions.get(node)?.first?.string === "." ? undefined : "meaning"),
    // The dot is the first answer, so the source's class is not tried before it. Once the dot is
    // rejected there is nothing else to offer.
    rewrite: (_state, present, rejected) =>
      rejected.length > 0
        ? giveUp(token, present)
        : {
            emission: { body: ".", reason: lines.message },
            isApproximate: true,
            warnings: [lines],
          },
  };
}

/** Rust's negated classes would otherwise match single bytes. */
function needsUnicodeMode({ negated }: CharClassToken, { target }: RuleContext): boolean {
  return target.flavor === "rust" && negated === true;
}

/** What matches nothing, or any character. */
export function fixedSetRule(
  token: Token,
  node: ConversionNode,
  context: RuleContext,
  holdsAll: boolean,
): ConversionRule {
  const set = negate(emptySet, holdsAll);
  return {
    // Both spellings are negated classes.
    requirements: { unicodeMode: context.target.flavor === "rust" },
    // Compares sets rather than text, so the source's own spelling passes wherever the target
    // reads the same set from it. A region that is gone counts as having no tokens.
    validate: ({ regions }) =>
      setsEqual(set, getTokensSet(regions.get(node)?.tokens ?? [])) ? undefined : "meaning",
    rewrite(_state, present, rejected) {
      if (rejected.length === 0) return present;
      // The second rejection is that of the spelling below, which is the last one.
      if (rejected.length > 1) return giveUp(token, present, rejected.at(-1)?.reason);
      return {
        emission: holdsAll
          ? { body: "[\\s\\S]", reason: alwaysMatches }
          : { body: "[^\\s\\S]", reason: neverMatches },
      };
    },
  };
}

/** A class such as "[\s\S]", without the blanks that the source ignores in it. */
function pairRule(token: CharClassToken, node: ConversionNode): ConversionRule {
  const text = listMembers(token)
    .map(({ string }) => string)
    .join("");
  const body = `[${token.negated ? "^" : ""}${text}]`;
  return {
    validate: ({ regions }) =>
      setsEqual(getClassSet(token), getMemberSet(regions.get(node)?.first)) ? undefined : "meaning",
    rewrite(_state, present, rejected) {
      if (rejected.length === 0) return present;
      // If the present text is this very body, it is what was rejected, and writing it again would
      // change nothing.
      if (present.emission?.body === body) return giveUp(token, present, "meaning");
      const reason = message("Whitespace and comments ignored in the source class are removed.");
      return { emission: { body, reason } };
    },
  };
}

/** Whether the region is one class that is negated, and put together with operators, as the source's. */
function hasSameShape(token: CharClassToken, { first, end, ownTokens }: TargetRegion): boolean {
  const { negated, children = [], classModifiers } = token;
  if (first?.type !== "char-class" || first.kind !== "left-bracket") return false;
  // In a negated class with operators, "^" may belong to the first operand or to the whole result,
  // depending on the flavour. Equal text could then hold different characters, so both sides must
  // read it alike.
  if (negated && classModifiers?.size && negatesFirst(token) !== negatesFirst(first)) return false;
  // Reduces the operators to their kinds in order, so that another spelling of the same operator
  // still matches. Operators inside nested classes are not looked at here.
  const listOperators = (tokens: readonly Token[]) =>
    tokens.flatMap(({ type, kind }) => (type === "char-class-modifier" ? [kind] : [])).join();
  // The first class must close exactly where the region ends, and the class's own tokens may be
  // just brackets and operators. An operator that the target reads as plain characters fails here.
  return (
    first.negated === negated &&
    first.closeClass?.position.end === end &&
    ownTokens.every(({ type }) => type === "char-class" || type === "char-class-modifier") &&
    listOperators(first.children ?? []) === listOperators(children)
  );
}

/** A class that intersects or subtracts. */
function operatorRule(
  token: CharClassToken,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule {
  const operators = (token.children ?? []).filter(({ type }) => type === "char-class-modifier");
  // JavaScript's Unicode sets have intersection and subtraction but no symmetric difference, so
  // that operator alone is no reason to ask for them.
  const usesSets = operators.some(({ kind }) => kind !== "symmetric-difference");
  // The new nodes must be in the graph before the conversion starts, so this happens while the
  // rule is built. The loop that assigns rules runs over a copy of the node list and does not
  // overwrite the rules given to them.
  if (context.target.flavor === "javascript" && usesSets) groupOperands(token, node, context);
  return {
    requirements: {
      unicodeMode: needsUnicodeMode(token, context),
      javascriptUnicodeSets: usesSets,
    },
    // A body that is one string replaced the whole class and has no operators to compare, so the
    // sets of characters are compared instead. Otherwise the operators are still there and the
    // shape has to agree.
    validate(state, { emission }) {
      if (typeof emission?.body !== "string") {
        return checkRegion(
          node,
          state,
          (region) => hasSameShape(token, region) && region.ownTokens.every(context.isRead),
        );
      }
      const tokens = state.regions.get(node)?.tokens ?? [];
      return setsEqual(getOperatorSet(token), getTokensSet(tokens)) ? undefined : "meaning";
    },
    rewrite(state, present, rejected) {
      if (rejected.length === 0) return present;
      const lastReason = rejected.at(-1)?.reason;
      // A string means that the written-out class has been tried, and it is the last resort.
      if (typeof present.emission?.body === "string") return giveUp(token, present, lastReason);
      const { body, issues } = spellOperators(token, node, state);
      // New operator texts are offered once, and only if all operators have a form in the target.
      // An empty map would mean no change from the text just rejected.
      if (rejected.length === 1 && issues.length === 0 && body.size > 0) {
        return { emission: { body, reason: otherSyntax } };
      }
      // If the class cannot be written out either, issues that name the operators tell more than
      // the last reason for rejection.
      return (
        lowerClass(token, node, state) ??
        (issues.length > 0 ? giveUpWith(present, ...issues) : giveUp(token, present, lastReason))
      );
    },
  };
}

/** Writes each operator as the target does. */
function spellOperators(token: CharClassToken, node: ConversionNode, state: ConversionState) {
  const body = new Map<SourceFragment, string>();
  const issues: ConversionIssue[] = [];
  const forms = listFormsAt(getStateAt(node, state), "char-class-modifier", true);
  const children = token.children ?? [];
  for (const [index, operator] of children.entries()) {
    if (operator.type !== "char-class-modifier") continue;
    const form = forms.find(({ kind }) => kind === operator.kind);
    const text = form && renderTemplate(form.template, {});
    // Some forms need a class right after the operator, as .NET's subtraction does in
    // "[a-z-[aeiou]]". If the next child is something else, this operator gets an issue instead of
    // a text.
    const needsClass = form !== undefined && getClosingText(form).startsWith("[");
    if (text === undefined || (needsClass && children[index + 1]?.type !== "char-class")) {
      issues.push(
        createIssue(
          "target-syntax-unsupported",
          message(
            "No conversion is available for {1} in the target flavor.",
            code(operator.string, operator),
          ),
          operator.position,
        ),
      );
      continue;
    }
    // The operator's place is found by its start in the source. Operators that already have the
    // right text stay out of the map, so its size tells whether anything changes.
    const fragment = node.fragments.find(({ start }) => start === operator.position.start);
    if (fragment && text !== operator.string) body.set(fragment, text);
  }
  return { body, issues };
}

/** Writes out what the operators leave, where that is known. */
function lowerClass(
  token: CharClassToken,
  node: ConversionNode,
  state: ConversionState,
): RuleOutput | undefined {
  const set = getOperatorSet(token);
  const place = getStateAt(node, state);
  // Under flag "i" the target would fold the written-out ranges, which need not give what the
  // operators give there, so the class is left alone.
  if (!set || place.flags.current.includes("i")) return undefined;
  if (set.ranges.length === 0) {
    return { emission: { body: "[^\\s\\S]", reason: neverMatches } };
  }
  const content = spellClassContent(set, place);
  if (content === undefined) return undefined;
  const reason = message(
    "The target uses the literal ranges left by this character class operation.",
  );
  return { emission: { body: `[${set.negated ? "^" : ""}${content}]`, reason } };
}

/** Puts brackets around operands of several members, which JavaScript wants to be one. */
function groupOperands(token: CharClassToken, node: ConversionNode, { graph }: RuleContext): void {
  // Runs once per operand that is too wide. For "[a-z--q]" the operand "a-z" is wide and "q" is
  // not, which leads to "[[a-z]--q]".
  for (const { start, end } of listWideOperands(token)) {
    const operand = insertNode(graph, node, { start, end });
    observe(node, operand);
    operand.rule = {
      // One class has to span the operand from its first token to its end, and without an error.
      // Bare members fail, which is what brings the brackets in.
      validate: ({ regions }) => {
        const region = regions.get(operand);
        const { first } = region ?? {};
        const isGrouped =
          first?.type === "char-class" &&
          !first.error &&
          first.closeClass?.position.end === region?.end;
        return isGrouped ? undefined : "meaning";
      },
      // The empty map leaves the members' text as it is; the change lies in the wrapper alone.
      rewrite: () => ({
        emission: {
          body: new Map(),
          wrapper: { opening: "[", closing: "]" },
          reason: message("JavaScript Unicode sets require this union operand to be grouped."),
        },
      }),
    };
  }
}

function listWideOperands({ children = [] }: CharClassToken): Span[] {
  // Starts with one open operand, and each operator opens the next. Two operators therefore give
  // three operands, any of which may be empty.
  const operands: Token[][] = [[]];
  for (const member of children) {
    if (member.ignoreToken) continue;
    if (member.type === "char-class-modifier") operands.push([]);
    else operands.at(-1)?.push(member);
  }
  return operands.flatMap((members) => {
    const [first] = members;
    const last = members.at(-1);
    // A lone range is wide too, since JavaScript takes no bare range beside an operator. Closing
    // brackets are not counted, so a nested class is one member, yet they remain in the list and
    // the span ends after them.
    const isWide =
      members.some(({ type }) => type === "character-range") ||
      members.filter(({ kind }) => kind !== "right-bracket").length > 1;
    return isWide && first && last ? [{ start: first.position.start, end: last.position.end }] : [];
  });
}
