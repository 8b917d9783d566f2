/*
 * Converts an anchor to one that matches at the same places in the target, or to the nearest there
 * is. Anchors are compared by four traits: kind, side, the line ends they heed and whether they
 * match after a final newline. The rule lists what the target offers at the node's place and
 * usually tries equal anchors, then lookarounds that imitate the source, then approximations with
 * warnings, before it gives up. A chosen anchor carries the traits it was picked for, and
 * validation holds the target's parse against these.
 */
import {
  type AnchorInfo,
  getAnchorInfo,
  type KindOf,
  lineTerminatorCodeUnits,
  type StateView,
  type TokenOf,
} from "@sievelab/regex-parser";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import { code, createIssue, message, warning } from "../messages.ts";
import type { ConversionRule, RuleOutput } from "../repair/conversion-rule.ts";
import { spellLiteral } from "../target/spell-literal.ts";
import { getGroupTexts, listFormsAt, renderTemplate } from "../target/target-syntax.ts";
import {
  checkRegion,
  getStateAt,
  giveUp,
  isTextRead,
  keepOrReport,
  type RuleContext,
} from "./rule-context.ts";

interface AnchorSpelling {
  text: string;
  info: AnchorInfo;
}

/** The anchors of a place in the target, also those that a group without flag m gives. */
export function listAnchors(state: StateView): AnchorSpelling[] {
  const texts = listFormsAt(state, "meta", false).flatMap((syntax) => {
    const text = syntax.kind === "anchor" ? renderTemplate(syntax.template, {}) : undefined;
    return text === undefined ? [] : [text];
  });
  const anchors = texts.map((text) => ({ text, info: getAnchorInfo(text, state) }));
  // Under flag m, a group that switches it off gives further anchors. Their info is worked out
  // with m taken from a copy of the flags, since that is how the text inside the group is read.
  // They stand behind the plain ones, so that a bare spelling comes first where both are equal.
  const withoutLines = state.flags.current.includes("m")
    ? getGroupTexts(state, "modifier", { modifiers: "", "disabled modifiers": "m" })
    : undefined;
  if (!withoutLines) return anchors;
  const { opening, closing } = withoutLines;
  const flags = state.flags.current.filter((flag) => flag !== "m");
  const inside: StateView = { ...state, flags: { ...state.flags, current: flags } };
  return [
    ...anchors,
    ...texts.map((text) => ({
      text: opening + text + closing,
      info: getAnchorInfo(text, inside),
    })),
  ];
}

function toInfo({
  anchorKind = "line-start",
  side = "start",
  lineTerminators,
  matchesAfterFinalNewline = false,
}: TokenOf<"meta">): AnchorInfo {
  return { anchorKind, side, lineTerminators, matchesAfterFinalNewline };
}

function hasSameLineEnds(a: AnchorInfo, b: AnchorInfo): boolean {
  // Sorting copies makes the order of the line ends irrelevant, and a missing list equals an empty
  // one.
  const describe = ({ lineTerminators = [] }: AnchorInfo) => [...lineTerminators].sort().join();
  return describe(a) === describe(b);
}

function isSameAnchor(a: AnchorInfo, b: AnchorInfo): boolean {
  return (
    a.anchorKind === b.anchorKind &&
    a.side === b.side &&
    a.matchesAfterFinalNewline === b.matchesAfterFinalNewline &&
    hasSameLineEnds(a, b)
  );
}

export function anchorRule(
  token: TokenOf<"meta">,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule {
  const source = toInfo(token);
  const isPlainEnd = context.hasPlainEnds && source.anchorKind === "final-line-end";
  if (isPlainEnd && token.string === "$" && isTextRead("$", context)) {
    return plainEndRule(token, node);
  }
  return {
    validate: (state, { isAssertion, anchor }) =>
      checkRegion(node, state, ({ tokens }) => {
        if (isAssertion) return true;
        const found = tokens.find(({ kind }) => kind === "anchor");
        // A chosen spelling may bring a group along, as in (?-m:$), so more than one token is fine
        // once anchor is set; otherwise the region has to be a single token. Comparing with anchor
        // before source lets an approximation pass as what it was picked to be.
        return (
          found?.type === "meta" &&
          (anchor !== undefined || tokens.length === 1) &&
          isSameAnchor(toInfo(found), anchor ?? source)
        );
      }),
    rewrite(state, present, rejected) {
      const first = state.regions.get(node)?.first;
      const isKept = first?.type === "meta" && first.string === token.string;
      const isUsable = isKept && context.isRead(first) && isSameAnchor(toInfo(first), source);
      if (isUsable && rejected.length === 0) {
        return chooseAnchor(token, source, { text: token.string, info: source });
      }
      const place = getStateAt(node, state);
      const written = rejected.map(({ output }) => output.emission?.body ?? token.string);
      const usable = ({ text }: AnchorSpelling) => !written.includes(text);
      const pick = (spellings: readonly AnchorSpelling[]) => {
        const found = spellings.filter(usable);
        const spelling = found.find(({ text }) => text === token.string) ?? found[0];
        return spelling && chooseAnchor(token, source, spelling);
      };
      const flags = place.flags.current.join("");
      const anchors = listAnchors(place).filter(({ text }) => isTextRead(text, context, flags));
      const alike = anchors.filter(
        ({ info }) => info.anchorKind === source.anchorKind && info.side === source.side,
      );
      const equal = alike.filter(({ info }) => isSameAnchor(info, source));
      const assertion = () => {
        const text = spellAssertion(source, anchors, place);
        return text !== undefined && !written.includes(text)
          ? {
              isAssertion: true,
              emission: {
                body: text,
                reason: message(
                  "Lookarounds preserve the source line boundaries and final-newline behavior.",
                ),
              },
            }
          : undefined;
      };
      const others = () =>
        source.anchorKind === "search-start"
          ? undefined
          : (pick(alike) ??
            pick(
              anchors.filter(
                ({ info }) => info.side === source.side && info.anchorKind !== "search-start",
              ),
            ));
      // In loose mode, when no equal anchor exists, one of the same kind goes before the
      // lookarounds; otherwise the lookarounds go first, as they keep the source's line ends.
      return (
        pick(context.mode === "loose" && equal.length === 0 ? alike : equal) ??
        assertion() ??
        others() ??
        giveUp(token, present, rejected.at(-1)?.reason)
      );
    },
  };
}

/** Keeps "$" wherever it is an end of the whole text. */
function plainEndRule(token: TokenOf<"meta">, node: ConversionNode): ConversionRule {
  // A $ that the target reads as a line end fails here; the other kinds pass, whether or not they
  // allow a final newline.
  return keepOrReport(
    token,
    node,
    ({ first }) =>
      first?.type === "meta" && first.string === "$" && first.anchorKind !== "line-end",
  );
}

function chooseAnchor(
  token: TokenOf<"meta">,
  source: AnchorInfo,
  { text, info }: AnchorSpelling,
): RuleOutput {
  const { position } = token;
  // Kind, line ends and final newline are judged apart, so that warnings can come together: a line
  // end for \n that becomes an absolute end without line ends gives the first two.
  const warnings = [
    ...(info.anchorKind === source.anchorKind
      ? []
      : [
          createIssue(
            "anchor-approximation",
            message(
              "{1} uses {2} in the target. It can match different line or input boundaries.",
              code(token.string, token),
              code(text),
            ),
            position,
          ),
        ]),
    ...(hasSameLineEnds(info, source) ? [] : [warning("anchor-newline-semantics", position)]),
    ...(info.matchesAfterFinalNewline === source.matchesAfterFinalNewline
      ? []
      : [warning("anchor-final-newline-semantics", position)]),
  ];
  const reason = message("The target flavor uses different anchor syntax.");
  return {
    anchor: info,
    isApproximate: !isSameAnchor(info, source),
    warnings,
    ...(text !== token.string && { emission: { body: text, reason } }),
  };
}

/** Builds an anchor of lookarounds for its line ends; nothing where the target lacks a part of them. */
function spellAssertion(
  { anchorKind, lineTerminators, matchesAfterFinalNewline }: AnchorInfo,
  anchors: readonly AnchorSpelling[],
  state: StateView,
): string | undefined {
  if (!lineTerminators) return undefined;
  const group = (kind: KindOf<"group">, content: string): string | undefined => {
    const texts = getGroupTexts(state, kind);
    return texts && texts.opening + content + texts.closing;
  };
  const findAnchor = (kind: AnchorInfo["anchorKind"]) =>
    anchors.find(({ info }) => info.anchorKind === kind)?.text;
  const start = findAnchor("absolute-start");
  const end = findAnchor("absolute-end");
  const spell = (unit: number) => spellLiteral(unit, state, false) ?? "";
  // Line ends are held in escaped notation: this string has four characters, and
  // lineTerminatorCodeUnits makes code units of such texts.
  const hasPair = lineTerminators.includes("\\r\\n");
  const isLineStart = anchorKind === "line-start";

  const pieces: string[] = [];
  // For a line start with \r and \r\n that does not match after a final newline, and with \z as
  // the end, the pieces are (?<=\r)(?!\n)(?!\z) and (?<=\r\n)(?!\z).
  for (const terminator of lineTerminators) {
    const text = lineTerminatorCodeUnits([terminator]).map(spell).join("");
    // Between the halves of a pair no line ends.
    const piece = isLineStart
      ? [
          group("positive-lookbehind", text),
          hasPair && terminator === "\\r" ? group("negative-lookahead", spell(10)) : "",
          matchesAfterFinalNewline ? "" : end && group("negative-lookahead", end),
        ]
      : [hasPair && terminator === "\\n" ? group("negative-lookbehind", spell(13)) : "", text];
    // An undefined part means that the target lacks a group or the end anchor. Without this check
    // join would drop the part silently, and the assertion would match elsewhere.
    if (piece.includes(undefined)) return undefined;
    pieces.push(piece.join(""));
  }

  // The start of the text is an alternative of its own, as no line end stands before the first
  // line.
  if (isLineStart) return start && group("non-capturing", [start, ...pieces].join("|"));
  if (end === undefined) return undefined;
  if (anchorKind === "line-end") return group("positive-lookahead", [...pieces, end].join("|"));
  if (anchorKind !== "final-line-end") return undefined;
  // The ? must take in the whole line end. "\\n" has length 2, a single escape, and gives
  // (?=\n?\z); "\\r\\n" has length 4 and needs the group, (?=(?:\r\n)?\z), or the ? would cover \n
  // alone.
  const isSingle = pieces.length === 1 && lineTerminators[0]?.length === 2;
  const lineEnd = isSingle ? pieces[0] : group("non-capturing", pieces.join("|"));
  return lineEnd && group("positive-lookahead", `${lineEnd}?${end}`);
}
