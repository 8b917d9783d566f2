/*
 * Walks over the nodes of the conversion graph, gives each one that stands for a source token the
 * rule that fits the token's type, and merges what these rules ask of the target's flags into one
 * record. Most rules come from the neighbouring modules; constructs that can just be kept or
 * reported get a comparison with the target's reading right here. Two checks over the source's
 * tokens frame the loop: the one before it decides whether wide characters and numeric escapes may
 * ask for Unicode mode, the one after it adds wide case folding for Python sources in exact mode.
 */
import type { Token } from "@sievelab/regex-parser";
import { foldsAllLetters, hasCaseBeyond } from "../analysis/case-folding.ts";
import { readsWholeCharacters, tellsHalves } from "../analysis/wide-characters.ts";
import type { ConversionRequirements } from "../flags.ts";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import type { ConversionRule } from "../repair/conversion-rule.ts";
import { getLiteralCodePoint } from "../sets/token-sets.ts";
import { anchorRule } from "./anchors.ts";
import { charClassRule, getOnlyMember } from "./char-classes.ts";
import { groupRule } from "./groups.ts";
import { textRule } from "./literals.ts";
import { commentRule, inlineModifierRule } from "./modifiers.ts";
import { propertyRule } from "./properties.ts";
import { quantifierRule } from "./quantifiers.ts";
import { isSameReference, referenceRule } from "./references.ts";
import { keepOrReport, type RuleContext } from "./rule-context.ts";
import { shorthandRule } from "./shorthands.ts";
import { alternatorRule } from "./split-lookbehinds.ts";
import { verbRule } from "./verbs.ts";
import { wordBoundaryRule } from "./word-boundaries.ts";

/** Gives every construct its rule, and says what the rules need of the target's flags. */
export function assignRules(context: RuleContext): ConversionRequirements {
  // Starts with nothing needed. The loop below can raise a flag or append to the list, but takes
  // nothing back.
  const requirements: ConversionRequirements = {
    unicodeMode: false,
    wideCases: false,
    duplicateNames: false,
    javascriptUnicodeSets: false,
    leadingFlags: [],
  };
  // Where ASCII shorthands are kept, Unicode mode would widen them, so wide characters and numeric
  // escapes may not ask for it. A rule's own request still counts.
  const keepsClasses = !losesAsciiClasses(context);
  const canReadWhole = keepsClasses && readsWholeCharacters(context.source.state);
  // Rules may add nodes of their own, with rules of their own.
  for (const node of [...context.graph.nodes]) {
    const { token } = node;
    // The lone member of a class such as "[\d]" goes without a rule, because the class's node
    // takes over the member's rule. With a rule on both, two nodes would decide about the same
    // construct.
    if (!token || (token.parent && getOnlyMember(token.parent) === token)) continue;
    node.rule = createRule(token, node, context);
    const needs = node.rule?.requirements;
    // Once this is true it stays true, and the later operands are no longer evaluated for the
    // tokens that follow.
    requirements.unicodeMode ||=
      needs?.unicodeMode === true ||
      (canReadWhole && tellsHalves(token, context.choices)) ||
      (keepsClasses && isNumberRefused(token, context));
    requirements.wideCases ||= needs?.wideCases === true;
    requirements.duplicateNames ||= needs?.duplicateNames === true;
    requirements.javascriptUnicodeSets ||= needs?.javascriptUnicodeSets === true;
    // The flags add up in node order, and repeated ones stay in the list.
    requirements.leadingFlags = [...requirements.leadingFlags, ...(needs?.leadingFlags ?? [])];
  }
  const { source, target, mode } = context;
  // JavaScript lets an ASCII letter match characters such as the long s only in a Unicode mode, so
  // for that target the wide folding asks for Unicode mode too.
  if (mode === "exact" && source.state.env.flavor === "python" && source.tokens.some(isWideCase)) {
    requirements.wideCases = true;
    requirements.unicodeMode ||= target.flavor === "javascript";
  }
  return requirements;
}

/** Whether a letter of ASCII also stands for one outside it, as Python takes the long s for an "s". */
function isWideCase(token: Token): boolean {
  // The flags are those in force at the token, so an "i" that covers part of the pattern counts
  // for the letters in that part.
  const { flags } = token.stateData;
  return flags.current.includes("i") && foldsAllLetters(token.stateData) && hasCaseBeyond(token);
}

/** Whether a character is written as a number for which PHP and others want flag u, though the editor's engine does not. */
function isNumberRefused(token: Token, { source, target }: RuleContext): boolean {
  const isPcre = ({ flavor }: { flavor: string }) => /^pcre/.test(flavor);
  // The limit is what fits in one byte: "\x{ff}" gives 255 and passes without Unicode mode,
  // "\x{100}" gives 256 and needs it. A token without a known code point counts as 0. When the
  // source is PCRE as well, nothing is asked for here.
  return (
    isPcre(target) &&
    !isPcre(source.state.env) &&
    token.type === "text-escape" &&
    (getLiteralCodePoint(token) ?? 0) > 0xff
  );
}

/** Whether shorthands such as "\d" are kept as they are, but would hold more in the target's Unicode mode. */
function losesAsciiClasses({ source, target, mode }: RuleContext): boolean {
  const isPcre = target.flavor === "pcre2" || target.flavor === "pcre";
  // Word shorthands are judged by their word character mode, digit and space shorthands by whether
  // they match Unicode. One such token anywhere in the source is enough.
  const isAscii = (token: Token) =>
    token.type === "meta" &&
    (token.wordCharacterMode === "ascii" ||
      (!token.matchesUnicode && /^(?:digit|space)$/.test(token.shorthandClass ?? "")));
  return isPcre && mode === "loose" && source.tokens.some(isAscii);
}

/**
 * Returns undefined for a token that another construct's rule covers. The caller stores that as it
 * is and then finds no requirements to merge.
 */
function createRule(
  token: Token,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule | undefined {
  // Tokens that the source ignores need no rule, apart from text and comments, whose own rules
  // decide what becomes of them.
  if (token.ignoreToken && token.type !== "text" && token.type !== "comment") return undefined;
  switch (token.type) {
    case "text":
    case "text-escape":
      return textRule(token, node, context);
    case "comment":
      return commentRule(token, node, context);
    case "group":
      return groupRule(token, node, context);
    case "char-class":
      return charClassRule(token, node, context);
    case "quantifier":
      return quantifierRule(token, node, context);
    case "inline-modifier":
      return inlineModifierRule(token, node, context);
    case "verb":
      return verbRule(token, node, context);
    case "meta":
      return metaRule(token, node, context);
    case "posix-word-boundary":
      return wordBoundaryRule(token, node, context);
    case "posix-class":
      return shorthandRule(token, node, context);
    case "unicode-property":
      return propertyRule(token, node, context);
    case "backreference":
      return referenceRule(token, node, context);
    case "subroutine":
      // A call of the whole pattern has no group to follow through renaming or renumbering, so it
      // is enough that the target reads the same reference.
      return token.kind === "pattern"
        ? keepOrReport(token, node, ({ first }, state) => isSameReference(token, first, state))
        : referenceRule(token, node, context);
    // The range's ends must be the very tokens at which the region starts and stops. If the target
    // reads the "-" in "a-z" as a plain character, no range token has these ends and the check
    // fails.
    case "character-range":
      return keepOrReport(token, node, ({ first, last, tokens }) =>
        tokens.some(
          (each) =>
            each.type === "character-range" && each.leftToken === first && each.rightToken === last,
        ),
      );
    // The bounds are compared as the target reads them. Where it takes the braces for plain text,
    // the first token has another type and the check fails.
    case "quantifier-multiplier":
      return keepOrReport(
        token,
        node,
        ({ first }) =>
          first?.type === token.type && first.from === token.from && first.to === token.to,
      );
    case "callout":
      return keepOrReport(
        token,
        node,
        ({ first }) => first?.type === token.type && first.number === token.number,
      );
    // There is no meaning to compare with, so the check fails for whatever the target reads.
    case "error-token":
      return keepOrReport(token, node, () => false);
    case "alternator":
      return alternatorRule(token, node, context);
    case "js-char-class-quote":
      return keepOrReport(token, node, ({ first }) => first?.type === token.type);
    default:
      // The rest belongs to a construct that has a rule.
      return undefined;
  }
}

/**
 * One token type covers several constructs, hence this second choice by kind. Word boundaries
 * share their rule with the POSIX ones, and shorthands with the POSIX classes.
 */
function metaRule(
  token: Extract<Token, { type: "meta" }>,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule | undefined {
  switch (token.kind) {
    case "anchor":
      return anchorRule(token, node, context);
    case "word-boundary":
      return wordBoundaryRule(token, node, context);
    case "short-hand":
      return shorthandRule(token, node, context);
    case "grapheme":
      // The same escape can follow different ideas of what a grapheme is, so the mode has to agree
      // as well as the kind.
      return keepOrReport(
        token,
        node,
        ({ first }) =>
          first?.type === "meta" &&
          first.kind === token.kind &&
          first.graphemeMode === token.graphemeMode,
      );
    case "match-reset":
      return keepOrReport(token, node, ({ first }) => first?.kind === token.kind);
  }
}
