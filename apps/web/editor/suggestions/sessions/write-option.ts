import type { ParseResult } from "@sievelab/regex-parser";
import type { SyntaxOption } from "../planning/syntax-options.ts";
import type { TextChange } from "../templates/insertion-probe.ts";
import type { SlotSession } from "../templates/path-match.ts";
import { getReusableSuffixLength } from "./reusable-suffix.ts";

/** What choosing a form does. Offsets are in UTF-16 code units of the pattern. */
export interface WrittenOption {
  change: TextChange;
  selection: { anchor: number; head: number };
  /** Leads through the slots of the form; none without slots. */
  session: SlotSession | undefined;
}

/** Writes a form into the pattern, without what stands behind the cursor already. */
export function writeSyntaxOption(
  option: SyntaxOption,
  parseResult: ParseResult,
  cursor: number,
): WrittenOption {
  const { action, syntax, from, to, plan } = option;
  const reused = getReusableSuffixLength(option, parseResult);
  const change = { from, to, text: plan.text.slice(0, plan.text.length - reused) };
  const caret = from + (action === "close" ? plan.text.length : plan.cursor);
  const slots = plan.slots.map((placed) => ({
    ...placed,
    from: placed.from + from,
    to: placed.to + from,
  }));
  const active = action === "close" ? undefined : slots[plan.activeIndex];
  if (!active) return { change, selection: { anchor: caret, head: caret }, session: undefined };
  // What the user has begun there goes on, and anything else is replaced by what is typed next.
  const isBegun = active.to <= cursor;
  return {
    change,
    selection: { anchor: isBegun ? active.to : active.from, head: active.to },
    session: { syntax, from, slots, activeIndex: plan.activeIndex, cursor: from + plan.cursor },
  };
}
