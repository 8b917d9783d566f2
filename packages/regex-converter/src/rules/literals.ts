import {
  getClosingDelimiter,
  ParserErrorCode,
  type RegexFlavor,
  type Token,
  type TokenOf,
} from "@sievelab/regex-parser";
import {
  asksForAllCases,
  foldsAllLetters,
  ignoresWideCase,
  needsFlagForCase,
} from "../analysis/case-folding.ts";
import { type ConversionNode, observe } from "../graph/conversion-graph.ts";
import { createIssue, message, warning } from "../messages.ts";
import type { ConversionMessage } from "../records.ts";
import type { ConversionRule, ConversionState } from "../repair/conversion-rule.ts";
import { getCharacter, getLiteralCodePoint } from "../sets/token-sets.ts";
import { listLiteralSpellings } from "../target/spell-literal.ts";
import { listSyntax } from "../target/target-syntax.ts";
import {
  checkRegion,
  getStateAt,
  giveUpWith,
  isTextRead,
  keepOrReport,
  type RuleContext,
} from "./rule-context.ts";

const removedBlanks = message(
  "Whitespace ignored by free-spacing mode must be removed from the target.",
);

const otherSyntax = message("The target flavor requires different literal character syntax.");

/** Chooses the rule of a text or an escape. */
export function textRule(
  token: TokenOf<"text" | "text-escape">,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule | undefined {
  if (token.kind === "decomposed-quoted-literal") return quotationRule(token, node, context);
  if (token.kind === "lonely-end-quote") return ignoredTextRule(node, otherSyntax);
  if (token.ignoreToken) {
    return token.kind === "plain" ? ignoredTextRule(node, removedBlanks) : undefined;
  }
  const codePoint = getCharacter(node.secondHalf ? [token, node.secondHalf] : [token]);
  const isHalf = token.type === "text" && token.isSplitSurrogate && !node.secondHalf;
  // A number that is too large for the source still says which character is meant.
  const isFaulty =
    token.error !== undefined && token.error !== ParserErrorCode.ESCAPE_HEX_VALUE_TOO_LARGE;
  if (codePoint === undefined || isHalf || isFaulty) {
    return keepOrReport(token, node, ({ first }) => first?.string === token.string);
  }
  return literalRule(token, node, context, codePoint);
}

/** Keeps one character, escaped in another way where the target wants that. */
function literalRule(
  token: TokenOf<"text" | "text-escape">,
  node: ConversionNode,
  { previous, target, isRead, isForTools }: RuleContext,
  codePoint: number,
): ConversionRule {
  // Around a quotation's last character there may be its quantifier.
  const quotation = [node.parent, node.parent?.parent].find(
    (around) => around?.token?.kind === "decomposed-quoted-literal",
  );
  const before = previous.get(node);
  observe(node, before);
  observe(node, quotation);
  const character = String.fromCodePoint(codePoint);
  // The halves of a character mean the same in two flavours that both read them apart.
  const needsWhole = codePoint > 0xffff && !node.secondHalf;
  const insideClass = token.stateData.context.charClassDepth > 0;
  const standsApart = ({ regions }: ConversionState) => {
    const region = regions.get(node);
    return region?.first !== undefined && region.first.position.start >= region.start;
  };
  // The tools never see what the class leaves out.
  const isNeedless =
    isForTools && codePoint === 10 && token.parent?.type === "char-class" && token.parent.negated;
  const isDoubled = (tokens: readonly Token[]) =>
    insideClass && tokens.every((each) => getLiteralCodePoint(each) === codePoint);
  const collides = ({ regions }: ConversionState) =>
    regions.get(node)?.rawTokens.some(({ kind }) => kind === "unescaped-delimiter") === true;
  // In extended mode these two skip blanks and comments also in classes. That would leave the class open, and
  // all that follows would be mended first.
  if (
    insideClass &&
    token.type === "text" &&
    /[\t-\r #]/.test(character) &&
    token.stateData.flags.current.includes("x") &&
    (target.flavor === "java" || target.flavor === "rust")
  ) {
    node.output = { emission: { body: `\\${character}`, reason: otherSyntax } };
  }

  return {
    requirements: {
      unicodeMode:
        needsWhole ||
        (target.flavor === "rust" && codePoint > 127) ||
        (target.flavor === "javascript" && needsFlagForCase(token)),
      wideCases:
        (ignoresWideCase(token) && foldsAllLetters(token.stateData)) || asksForAllCases(token),
    },
    // Only what stands before it can take a part of it, or end its class; else it need not wait for that.
    mustWait: (state) => {
      const isInClass = getStateAt(node, state).context.charClassDepth > 0;
      return quotation !== undefined || !standsApart(state) || isInClass !== insideClass;
    },
    validate(state, { emission, isLastResort }) {
      if (emission?.body === "") return undefined;
      if (quotation && isQuoted(quotation, state)) return undefined;
      if (collides(state)) return "delimiter-collision";
      if (!standsApart(state)) return "overlap";
      const reason = checkRegion(
        node,
        state,
        ({ tokens }) => getCharacter(tokens) === codePoint || isDoubled(tokens),
      );
      const isTaken = isLastResort || state.regions.get(node)?.tokens.every(isRead);
      return reason ?? (isTaken ? undefined : "not-portable");
    },
    rewrite(state, present, rejected) {
      // No spelling helps inside a comment: its start is what has to change.
      const isInComment = state.regions.get(node)?.first?.type === "comment" && !standsApart(state);
      if (rejected.length === 0 || isInComment) return present;
      const written = rejected.map(({ output }) => output.emission?.body ?? token.string);
      const text = listLiteralSpellings(character, getStateAt(node, state), {
        insideClass,
        isEscaped: token.type === "text-escape",
      }).find((spelling) => !written.includes(spelling));
      const last = rejected.find(({ reason }) => reason === "not-portable");
      if (text === undefined && last && isNeedless) {
        const lines = warning("tool-line-semantics", token.position);
        return {
          emission: { body: "", reason: lines.message },
          isApproximate: true,
          warnings: [lines],
        };
      }
      if (text === undefined && last) return { ...last.output, isLastResort: true };
      if (text === undefined) {
        return giveUpWith(
          present,
          createIssue(
            "target-syntax-unsupported",
            message("The target flavor cannot express this literal character."),
            token.position,
          ),
        );
      }
      const closesPattern =
        target.delimiter !== undefined &&
        getClosingDelimiter(target.flavor, target.delimiter).startsWith(character);
      const reason = closesPattern
        ? message("The target delimiter requires this literal character to be escaped.")
        : otherSyntax;
      return text === token.string ? {} : { emission: { body: text, reason } };
    },
  };
}

function isQuoted(quotation: ConversionNode, { regions }: ConversionState): boolean {
  return regions.get(quotation)?.rawTokens[0]?.kind === "decomposed-quoted-literal";
}

/** The flavours whose classes can hold quotations. */
const quotingClasses: ReadonlySet<RegexFlavor> = new Set<RegexFlavor>(["pcre", "pcre2", "java"]);

/** Keeps a quotation, or takes its marks away where the target has none or would end inside it. */
function quotationRule(
  token: TokenOf<"text">,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule {
  const { target, graph } = context;
  const quantifiers = (token.children ?? []).flatMap(({ quantifier }) => {
    const quantifierNode = quantifier && graph.nodeByToken.get(quantifier);
    return quantifierNode ? [quantifierNode] : [];
  });
  const isAllowed =
    token.stateData.context.charClassDepth === 0 ||
    target.flavor === token.stateData.env.flavor ||
    quotingClasses.has(target.flavor);
  const hasQuotations =
    isAllowed &&
    listSyntax(target.flavor).some(({ kind }) => kind === "quoted-literals") &&
    isTextRead("\\Q.\\E", context);
  const holdsDelimiter =
    target.delimiter !== undefined &&
    target.delimiter !== "" &&
    token.content?.includes(getClosingDelimiter(target.flavor, target.delimiter));
  // A rewritten quantifier, as in a group of its own, no longer stands right behind the quotation's last character.
  const mustExpand = ({ regions }: ConversionState) =>
    !hasQuotations ||
    holdsDelimiter ||
    quantifiers.some((quantifier) => {
      const region = regions.get(quantifier);
      return region?.ownSpans[0]?.start === region?.start;
    });
  return {
    validate(state) {
      const region = state.regions.get(node);
      const isExpanded = region?.ownSpans.length === 0;
      return region && isExpanded === Boolean(mustExpand(state)) ? undefined : "unsupported";
    },
    rewrite(state, present, rejected) {
      if (rejected.length === 0) return present;
      if (!mustExpand(state)) return {};
      return {
        emission: {
          body: new Map(node.fragments.map((fragment) => [fragment, ""])),
          reason: message(
            "The quoted literal must be expanded for the target flavor and delimiter.",
          ),
        },
      };
    },
  };
}

/** Keeps text that the source ignores while the target ignores it too. */
function ignoredTextRule(node: ConversionNode, reason: ConversionMessage): ConversionRule {
  const isComment = ({ type }: Token) => type === "comment";
  return {
    validate: ({ regions }) =>
      regions.get(node)?.tokens.every(isComment) === false ? "meaning" : undefined,
    rewrite: (_state, present, rejected) =>
      rejected.length === 0 ? present : { emission: { body: "", reason } },
  };
}
