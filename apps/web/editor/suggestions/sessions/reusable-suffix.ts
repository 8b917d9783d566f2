import {
  getOwningToken,
  getTokenAtOffset,
  type ParseResult,
  reparseLike,
} from "@sievelab/regex-parser";
import type { SyntaxOption } from "../planning/syntax-options.ts";
import { buildInsertionPlan, type InsertionPlan } from "../templates/insertion-plan.ts";
import { probeInsertion } from "../templates/insertion-probe.ts";
import { matchSyntax } from "../templates/path-match.ts";

/**
 * How much of the end of an option's text stands behind the cursor already, in UTF-16 code units. In
 * "(?<|)" a named group needs no second ")", but in "((?<|)" the ")" belongs to the outer group.
 */
export function getReusableSuffixLength(option: SyntaxOption, parseResult: ParseResult): number {
  const { syntax, from, to, plan } = option;
  const { text, cursor, suffixStarts } = plan;
  const { source } = parseResult;
  const typed = source.slice(from, to);
  if (!typed || !text.startsWith(typed)) return 0;
  // What was typed may have taken the end of another token for its own, as "(?" in "(a(?|)".
  const before = reparseLike(source.slice(0, from) + source.slice(to), parseResult);
  for (const start of suffixStarts) {
    if (start < typed.length) continue;
    const suffix = text.slice(start);
    if (cursor === text.length && !source.startsWith(suffix, to)) continue;
    const probe = probeInsertion(parseResult, syntax, { from, to, text: text.slice(0, start) });
    if (probe.type === "different") continue;
    const pattern = probe.parseResult.source;
    const headEnd = from + start;
    const isFree = (offset: number) =>
      offset >= headEnd &&
      pattern.startsWith(suffix, offset) &&
      !closesOuterToken(parseResult, from, to + offset - headEnd) &&
      !closesOuterToken(before, from, from + offset - headEnd);
    const isClosed =
      probe.type === "exact" &&
      [probe.tokenEnd, probe.end].some((end) => isFree(end - suffix.length));
    if (isClosed || findSuffixOfSameToken(option, pattern, headEnd, suffix).some(isFree)) {
      return suffix.length;
    }
  }
  return 0;
}

/** Whether a sign closes a token that starts before an offset. */
function closesOuterToken({ tokens }: ParseResult, from: number, offset: number): boolean {
  const token = getTokenAtOffset(tokens, offset).containingToken;
  const owner = getOwningToken(token);
  return owner !== token && owner !== undefined && owner.position.start < from;
}

/** Where a form's end stands so that the form up to there has just the slots of the plan. */
function findSuffixOfSameToken(
  { syntax, from, plan }: SyntaxOption,
  pattern: string,
  headEnd: number,
  suffix: string,
): number[] {
  const emptySlot = plan.slots.find((placed) => placed.from === placed.to);
  if (!emptySlot) return [];
  const found: number[] = [];
  let start = pattern.indexOf(suffix, headEnd);
  for (; start >= 0; start = pattern.indexOf(suffix, start + 1)) {
    const matches = matchSyntax(syntax, {
      source: pattern,
      rangeStart: from,
      rangeEnd: start + suffix.length,
      cursor: from + emptySlot.from,
    });
    const plans = matches.map(({ path, values }) => buildInsertionPlan(path, values).plan);
    if (plans.some((other) => hasSameSlots(other, plan))) found.push(start);
  }
  return found;
}

function hasSameSlots(a: InsertionPlan, b: InsertionPlan): boolean {
  const describe = ({ text, slots }: InsertionPlan) =>
    slots.map(({ slot, from, to }) => `${slot.index} ${text.slice(from, to)}`).join("\n");
  return describe(a) === describe(b);
}
