import type { Span, SyntaxTemplate } from "@sievelab/regex-parser";
import type { PathValues, PlacedSlot } from "./insertion-plan.ts";
import {
  compileSyntaxTemplate,
  type PathNode,
  type TemplatePath,
  type TemplateSlot,
} from "./template-paths.ts";

/** The stretch of a pattern that a path is laid over, in UTF-16 code units. */
export interface MatchRange {
  source: string;
  rangeStart: number;
  rangeEnd: number;
  cursor: number;
  /** False takes a closing literal at the end of the stretch for a part of the body. */
  reuseSuffix?: boolean;
}

/** What a path found in a stretch. */
export interface PathWalk {
  slots: PlacedSlot[];
  slotTexts: Map<number, readonly string[]>;
  /** Where the walk ended. */
  offset: number;
  /** What stands at the cursor mark. */
  body: Span | undefined;
  /** How many fixed characters were found. */
  score: number;
  matchedCompletePath: boolean;
  exceedsRepeatLimit: boolean;
  /** The cursor stands between two characters of a literal. */
  isInLiteral: boolean;
}

/** Where the cursor stands in an instance. */
export type PathLocation =
  | { type: "start-boundary" | "boundary" | "literal" }
  /** `hasExit`: the text that closes the slot is there. */
  | { type: "slot"; hasExit: boolean }
  | { type: "body"; atStart: boolean; atEnd: boolean };

/** The slots of an instance in the pattern, one of which is being filled in. */
export interface SlotSession {
  syntax: SyntaxTemplate;
  /** Where the instance starts. */
  from: number;
  slots: readonly PlacedSlot[];
  /** -1 without slots. */
  activeIndex: number;
  /** Where the caret goes after the last slot. */
  cursor: number;
}

/** An instance of a template in the pattern, perhaps an unfinished one. */
export interface PathMatch {
  syntax: SyntaxTemplate;
  path: TemplatePath;
  values: PathValues;
  session: SlotSession;
  score: number;
  from: number;
  to: number;
  location: PathLocation;
  isCompletePath: boolean;
  exceedsRepeatLimit: boolean;
}

/** Lays a path over a stretch; none when the text does not begin like the form. */
function walkTemplatePath(path: TemplatePath, range: MatchRange): PathWalk | undefined {
  const walk: PathWalk = {
    slots: [],
    slotTexts: new Map(),
    offset: range.rangeStart,
    body: undefined,
    score: 0,
    matchedCompletePath: true,
    exceedsRepeatLimit: false,
    isInLiteral: false,
  };
  for (const node of path) {
    if (readNode(node, range, walk)) continue;
    if (node.type === "literal" && walk.slots.length === 0 && !walk.body) return undefined;
    walk.matchedCompletePath = false;
    break;
  }
  return walk;
}

/** Moves the walk past a node; false when the stretch ends or differs before the node does. */
function readNode(node: PathNode, range: MatchRange, walk: PathWalk): boolean {
  if (node.type === "literal") return readLiteral(node.value, range, walk);
  if (node.type === "slot") return readSlot(node.slot, node.followingLiteral, range, walk);
  walk.body = { start: walk.offset, end: findBodyEnd(node.followingLiteral, range, walk.offset) };
  walk.offset = walk.body.end;
  return true;
}

function readLiteral(
  value: string,
  { source, rangeEnd, cursor }: MatchRange,
  walk: PathWalk,
): boolean {
  const start = walk.offset;
  const end = start + value.length;
  if (end > rangeEnd || !source.startsWith(value, start)) return false;
  walk.isInLiteral ||= start < cursor && cursor < end;
  walk.offset = end;
  walk.score += value.length;
  return true;
}

function findBodyEnd(
  closing: string,
  { source, rangeEnd, reuseSuffix = true }: MatchRange,
  start: number,
): number {
  if (!reuseSuffix || !closing) return rangeEnd;
  const end = rangeEnd - closing.length;
  return end >= start && source.startsWith(closing, end) ? end : rangeEnd;
}

function readSlot(
  slot: TemplateSlot,
  suffix: string,
  { source, rangeEnd }: MatchRange,
  walk: PathWalk,
): boolean {
  const { separator, min, max } = slot.repeat ?? { separator: "", min: 1, max: 1 };
  const suffixStart = suffix ? findSlotSuffix(source, walk.offset, rangeEnd, suffix) : rangeEnd;
  const end = suffixStart < 0 ? rangeEnd : suffixStart;
  const text = source.slice(walk.offset, end);
  const occurrences = max === 1 || !separator ? [text] : text.split(separator);
  walk.slotTexts.set(slot.index, occurrences);
  if (occurrences.length > max) walk.exceedsRepeatLimit = true;
  if (occurrences.length > max || occurrences.length < min) walk.matchedCompletePath = false;
  let from = walk.offset;
  for (const value of occurrences) {
    if (!value && !slot.canBeEmpty) walk.matchedCompletePath = false;
    walk.slots.push({ slot, from, to: from + value.length, suffix });
    from += value.length + separator.length;
  }
  walk.offset = end;
  return suffixStart >= 0;
}

/**
 * Finds what closes a slot, between two offsets. At the end of the stretch its beginning is enough, as
 * the rest may not be typed yet. -1 when there is nothing of it.
 */
export function findSlotSuffix(source: string, from: number, end: number, suffix: string): number {
  const whole = source.indexOf(suffix, from);
  if (whole >= 0 && whole + suffix.length <= end) return whole;
  for (let length = Math.min(suffix.length - 1, end - from); length > 0; length--) {
    if (source.startsWith(suffix.slice(0, length), end - length)) return end - length;
  }
  return -1;
}

/** Reads a stretch as an instance of a path; none when it is not, or the cursor stands outside. */
function matchTemplatePath(
  syntax: SyntaxTemplate,
  path: TemplatePath,
  range: MatchRange,
): PathMatch | undefined {
  const walk = walkTemplatePath(path, range);
  if (!walk) return undefined;
  const { source, rangeStart, rangeEnd, cursor } = range;
  const { slots, body, matchedCompletePath } = walk;
  const cursorSlot = slots.findIndex(({ from, to }) => from <= cursor && cursor <= to);
  const location = locateCursor(walk, range, cursorSlot);
  if (!location) return undefined;
  let activeIndex = slots.length > 0 ? 0 : -1;
  if (location.type === "slot") activeIndex = cursorSlot;
  if (location.type === "boundary") activeIndex = slots.length - 1;
  return {
    syntax,
    path,
    values: {
      slots: walk.slotTexts,
      activeIndex,
      body: body ? source.slice(body.start, body.end) : "",
      trailing: matchedCompletePath ? source.slice(walk.offset, rangeEnd) : "",
    },
    session: { syntax, from: rangeStart, slots, activeIndex, cursor: body?.start ?? walk.offset },
    score: walk.score,
    from: rangeStart,
    to: rangeEnd,
    location,
    isCompletePath: matchedCompletePath,
    exceedsRepeatLimit: walk.exceedsRepeatLimit,
  };
}

function locateCursor(
  { slots, offset, body, matchedCompletePath, isInLiteral }: PathWalk,
  { source, rangeStart, rangeEnd, cursor }: MatchRange,
  cursorSlot: number,
): PathLocation | undefined {
  if (matchedCompletePath && cursor === rangeStart && rangeEnd > rangeStart) {
    return { type: "start-boundary" };
  }
  if (matchedCompletePath && cursor === rangeEnd) return { type: "boundary" };
  const placed = slots[cursorSlot];
  if (placed) {
    const last = slots[getSlotRun(slots, cursorSlot).last] ?? placed;
    return { type: "slot", hasExit: source.startsWith(last.suffix, last.to) };
  }
  if (body && body.start <= cursor && cursor <= body.end) {
    return { type: "body", atStart: cursor === body.start, atEnd: cursor === body.end };
  }
  const isInTrailingText = matchedCompletePath && offset <= cursor && cursor < rangeEnd;
  return isInLiteral || isInTrailingText ? { type: "literal" } : undefined;
}

/** The occurrences of the slot at a position of the list: the first, the last and their count. */
export function getSlotRun(
  slots: readonly PlacedSlot[],
  position: number,
): { first: number; last: number; count: number } {
  const isSame = ({ slot }: PlacedSlot) => slot.index === slots[position]?.slot.index;
  const first = slots.findIndex(isSame);
  const last = slots.findLastIndex(isSame);
  return { first, last, count: last - first + 1 };
}

/** Reads a stretch as an instance of a template: one match for each path that fits. */
export function matchSyntax(syntax: SyntaxTemplate, range: MatchRange): PathMatch[] {
  return compileSyntaxTemplate(syntax).flatMap(
    (path) => matchTemplatePath(syntax, path, range) ?? [],
  );
}

/** Keeps the complete matches, if any, and of them those with the most fixed characters. */
export function pickBestMatches(matches: readonly PathMatch[]): PathMatch[] {
  const complete = matches.filter(({ isCompletePath }) => isCompletePath);
  const candidates = complete.length > 0 ? complete : matches;
  const best = Math.max(...candidates.map(({ score }) => score));
  return candidates.filter(({ score }) => score === best);
}
