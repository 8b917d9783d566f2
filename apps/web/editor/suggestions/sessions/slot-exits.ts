import { getSlotRun, type SlotSession } from "../templates/path-match.ts";
import type { SlotContinuation } from "../templates/template-paths.ts";

/** How a slot is left. Offsets are in UTF-16 code units of the pattern. */
export interface SlotExit {
  /** Up to here the text is written anew. */
  to: number;
  /** What must stand there. */
  suffix: string;
  /** The slot to go to; the session ends when there is none. */
  nextIndex: number;
  /** Keeps the text between the slot and `to`. */
  preserveFollowing: boolean;
  /** Where to cut when the slot is an empty occurrence too many. */
  emptyFrom: number | undefined;
}

export interface ReachableContinuation extends SlotContinuation {
  /** Set when the continuation is in the text already. */
  existing: { to: number; lastIndex: number; nextIndex: number | undefined } | undefined;
}

/** What can follow the active slot, and how to leave it. */
export function getSlotContinuations(
  session: SlotSession,
  text: string,
): { continuations: ReachableContinuation[]; exit: SlotExit } | undefined {
  const { slots, activeIndex } = session;
  const active = slots[activeIndex];
  if (!active) return undefined;
  const { slot } = active;
  const run = getSlotRun(slots, activeIndex);
  const lastOccurrence = slots[run.last] ?? active;

  const possible = [...slot.continuations];
  const { separator, min, max } = slot.repeat ?? { separator: "", min: 1, max: 1 };
  if (separator && (activeIndex < run.last || run.count < max)) {
    possible.push({
      trigger: separator,
      text: separator,
      target: { slot, offset: separator.length },
    });
  }
  const continuations = possible.map((continuation) => ({
    ...continuation,
    existing: findInText(session, text, continuation),
  }));

  const other = continuations.find(({ target, existing }) => existing && target?.slot !== slot);
  const previous = slots[activeIndex - 1];
  const isExtra = activeIndex === run.last && activeIndex > run.first && run.count > min;
  return {
    continuations,
    exit: {
      to: other?.existing?.to ?? lastOccurrence.to,
      suffix: other ? slot.exit : active.suffix,
      nextIndex: (other?.existing?.lastIndex ?? run.last) + 1,
      preserveFollowing: !other,
      emptyFrom: isExtra && !slot.canBeEmpty ? previous?.to : undefined,
    },
  };
}

function findInText(
  { slots, activeIndex }: SlotSession,
  text: string,
  { trigger, text: written, target }: SlotContinuation,
): ReachableContinuation["existing"] {
  const active = slots[activeIndex];
  if (!active || !text.startsWith(trigger, active.to)) return undefined;
  if (!target) {
    return { to: active.to + written.length, lastIndex: activeIndex, nextIndex: undefined };
  }
  const nextIndex = slots.findIndex(
    ({ slot }, index) => index > activeIndex && slot.index === target.slot.index,
  );
  if (nextIndex < 0) return undefined;
  const lastIndex = getSlotRun(slots, nextIndex).last;
  const end = slots[lastIndex]?.to ?? active.to;
  return { to: end + written.length - target.offset, lastIndex, nextIndex };
}
