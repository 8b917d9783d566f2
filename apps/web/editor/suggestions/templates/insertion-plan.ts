import type { TemplatePath, TemplateSlot } from "./template-paths.ts";

/** One occurrence of a slot in a text, in UTF-16 code units. */
export interface PlacedSlot {
  slot: TemplateSlot;
  from: number;
  to: number;
  /** What stands behind the last occurrence; empty when nothing does. */
  suffix: string;
}

/** The texts written into the slots, by slot index; a repeated slot has one for each occurrence. */
export type SlotTexts = ReadonlyMap<number, readonly string[]>;

/** What is already known of an instance when it is written. */
export interface PathValues {
  slots: SlotTexts;
  activeIndex: number;
  /** The text at the cursor mark. */
  body: string;
  /** What follows the last part of the path. */
  trailing: string;
}

export interface LabelPart {
  type: "syntax" | "slot";
  value: string;
}

/** A text to insert. All offsets count from its start. */
export interface InsertionPlan {
  text: string;
  slots: PlacedSlot[];
  /** The slot to fill in first; -1 without slots. */
  activeIndex: number;
  /** Where the caret goes when no slot is to be filled in. */
  cursor: number;
  /** Where each fixed character stands: from any of them on, the text may be in the pattern already. */
  suffixStarts: number[];
}

export interface CompiledPath {
  labelParts: LabelPart[];
  /** The parts behind the body; none for a form without one. */
  suffixLabelParts: LabelPart[];
  plan: InsertionPlan;
}

const nothing: PathValues = { slots: new Map(), activeIndex: 0, body: "", trailing: "" };

/** Writes a path out, with the values where there are some and else with empty slots. */
export function buildInsertionPlan(path: TemplatePath, values = nothing): CompiledPath {
  const labelParts: LabelPart[] = [];
  const slots: PlacedSlot[] = [];
  const suffixStarts: number[] = [];
  let text = "";
  let cursor: number | undefined;
  let suffixLabelStart: number | undefined;
  for (const node of path) {
    if (node.type === "literal") {
      for (let index = 0; index < node.value.length; index++)
        suffixStarts.push(text.length + index);
      labelParts.push({ type: "syntax", value: node.value });
      text += node.value;
    } else if (node.type === "cursor") {
      cursor = text.length;
      suffixLabelStart = labelParts.length;
      text += values.body;
    } else {
      const { slot } = node;
      const { separator, min } = slot.repeat ?? { separator: "", min: 1 };
      const occurrences =
        values.slots.get(slot.index) ?? Array.from({ length: Math.max(min, 1) }, () => "");
      for (const [index, value] of occurrences.entries()) {
        if (index > 0) {
          labelParts.push({ type: "syntax", value: separator });
          text += separator;
        }
        labelParts.push({ type: "slot", value: `[${slot.name}]` });
        const from = text.length;
        slots.push({ slot, from, to: from + value.length, suffix: node.followingLiteral });
        text += value;
      }
    }
  }
  text += values.trailing;
  return {
    labelParts,
    suffixLabelParts: suffixLabelStart === undefined ? [] : labelParts.slice(suffixLabelStart),
    plan: {
      text,
      slots,
      activeIndex: slots.length > 0 ? values.activeIndex : -1,
      cursor: cursor ?? text.length,
      suffixStarts,
    },
  };
}

export function joinLabel(parts: readonly LabelPart[]): string {
  return parts.map(({ value }) => value).join("");
}
