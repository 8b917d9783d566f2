import { type GroupPositions, getEntryEnd, getEntryStart } from "./match-range-index.ts";

/** Tells which of two entries wins where both stand: negative when the second does. */
export type ComparePriority = (a: number, b: number) => number;

type SpanVisitor = (entry: number, start: number, end: number) => void;

/**
 * Divides [from, to) into spans that each show one entry, the winner among those that cover it, and
 * visits them from left to right. All entries must touch the range, and none may be empty.
 */
export function visitResolvedSpans(
  groups: GroupPositions,
  entries: number[],
  comparePriority: ComparePriority,
  from: number,
  to: number,
  visit: SpanVisitor,
): void {
  sortByStart(groups, entries);
  const open = new PriorityHeap(comparePriority);
  let nextEntry = 0;
  let shown: number | undefined;
  let shownFrom = from;

  for (let pos = from; pos < to; ) {
    while (nextEntry < entries.length && getEntryStart(groups, entries[nextEntry]!) <= pos) {
      open.push(entries[nextEntry++]!);
    }
    // What has ended below the top stays until it gets there.
    while (open.top !== undefined && getEntryEnd(groups, open.top) <= pos) open.removeTop();

    const winner = open.top;
    if (winner !== shown) {
      if (shown !== undefined && shownFrom < pos) visit(shown, shownFrom, pos);
      shown = winner;
      shownFrom = pos;
    }
    const nextStart = nextEntry < entries.length ? getEntryStart(groups, entries[nextEntry]!) : to;
    const winnerEnd = winner === undefined ? to : getEntryEnd(groups, winner);
    pos = Math.min(nextStart, winnerEnd, to);
  }
  if (shown !== undefined && shownFrom < to) visit(shown, shownFrom, to);
}

/** Visits one empty entry for each position at which there are any, from left to right. */
export function visitResolvedEmptyEntries(
  groups: GroupPositions,
  entries: number[],
  comparePriority: ComparePriority,
  visit: SpanVisitor,
): void {
  sortByStart(groups, entries);
  for (let index = 0; index < entries.length; ) {
    const pos = getEntryStart(groups, entries[index]!);
    let winner = entries[index++]!;
    while (index < entries.length && getEntryStart(groups, entries[index]!) === pos) {
      const entry = entries[index++]!;
      if (comparePriority(entry, winner) > 0) winner = entry;
    }
    visit(winner, pos, pos);
  }
}

function sortByStart(groups: GroupPositions, entries: number[]): void {
  const getStart = (entry: number) => getEntryStart(groups, entry);
  const isSorted = entries.every(
    (entry, index) => index === 0 || getStart(entries[index - 1]!) <= getStart(entry),
  );
  if (!isSorted) entries.sort((a, b) => getStart(a) - getStart(b) || a - b);
}

/** Keeps the entry of the highest priority on top. */
class PriorityHeap {
  /** The children of place `i` are at `2 * i + 1` and `2 * i + 2`, and never win over it. */
  readonly #entries: number[] = [];
  readonly #compare: ComparePriority;

  constructor(compare: ComparePriority) {
    this.#compare = compare;
  }

  get top(): number | undefined {
    return this.#entries[0];
  }

  push(entry: number): void {
    const entries = this.#entries;
    let place = entries.length;
    while (place > 0) {
      const parent = (place - 1) >>> 1;
      if (this.#compare(entries[parent]!, entry) >= 0) break;
      entries[place] = entries[parent]!;
      place = parent;
    }
    entries[place] = entry;
  }

  removeTop(): void {
    const entries = this.#entries;
    const last = entries.pop();
    if (last === undefined || entries.length === 0) return;
    let place = 0;
    while (true) {
      let child = 2 * place + 1;
      if (child >= entries.length) break;
      if (child + 1 < entries.length && this.#compare(entries[child + 1]!, entries[child]!) > 0) {
        child++;
      }
      if (this.#compare(last, entries[child]!) >= 0) break;
      entries[place] = entries[child]!;
      place = child;
    }
    entries[place] = last;
  }
}
