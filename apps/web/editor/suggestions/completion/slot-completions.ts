/*
 * Builds the rows of the suggestion list while a slot of a template is being filled in. The
 * session tells which slot is active and which range of the pattern it covers; from that come an
 * exit, continuations and values, in this order. Each row carries two things besides its label:
 * the text the slot would then hold, which is matched against what is typed so far, and a choice,
 * which goes to applySlotAction when the row is applied. Without a session or an active slot there
 * are no rows.
 */
import type { EditorState } from "@codemirror/state";
import type { RegexFlavor, SyntaxTemplate } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import type { ReactNode } from "react";
import { describeFlag, renderExplanationContent } from "../../../explanation/index.ts";
import { getParseResult } from "../../pattern/index.ts";
import { getDocumentText } from "../../text-editor/index.ts";
import { getSlotContinuations, type ReachableContinuation } from "../sessions/slot-exits.ts";
import { slotSessionField } from "../sessions/slot-session-field.ts";
import type { SlotChoice } from "../sessions/slot-steps.ts";
import { getSlotForms, getSlotValues, type SlotValue } from "../templates/slot-values.ts";
import { applySlotAction } from "./apply-suggestion.ts";
import type { CompletionOption } from "./completion-option.ts";

/** A row with the text that the slot would hold, exit or continuation included. */
type SlotOption = CompletionOption & { text: string };

/** What may stand in the active slot, or follow it. */
export function getSlotCompletions(state: EditorState): CompletionOption[] {
  const session = state.field(slotSessionField);
  const pattern = getDocumentText(state);
  const active = session?.slots[session.activeIndex];
  const ways = session && getSlotContinuations(session, pattern);
  if (!active || !ways) return [];
  const { slot, from, to } = active;
  const text = pattern.slice(from, to);
  const isFlags = isFlagsContext(session.syntax);
  const parseResult = getParseResult(state);
  const { flavor } = parseResult.state.env;

  const options: SlotOption[] = [];
  if (slot.exit) {
    options.push({
      ...makeOption(`exit:${slot.exit}`, slot.exit, t("Insert suffix"), { type: "exit" }),
      isSuffix: true,
      text: text + slot.exit,
    });
  }
  for (const continuation of ways.continuations) {
    const { trigger } = continuation;
    const description = describeContinuation(continuation, isFlags);
    options.push({
      ...makeOption(`continuation:${trigger}`, trigger, description, {
        type: "continuation",
        trigger,
      }),
      text: text + trigger,
    });
  }
  for (const { prefix, suffix, source, value } of getSlotForms(slot, text)) {
    // The bare value begins after the form's prefix: for a slot at 5 and a prefix of one
    // character, that is 6.
    const start = from + prefix.length;
    for (const offered of getSlotValues(source, parseResult, start, isFlags, value)) {
      const slotValue = prefix + offered.slotValue + suffix;
      const keepOpen = offered.keepOpen === true || slot.repeat !== undefined;
      const choice: SlotChoice = { type: "value", slotValue, keepOpen };
      const label = prefix || suffix ? slotValue : offered.label;
      // Only the shown label gets the word for a group. The id, the choice and the matched text
      // keep the written value, so typing the reference itself still finds the row.
      const shown = offered.valueKind === "reference" ? t("Group {1}", label) : label;
      options.push({
        ...makeOption(`value:${slotValue}`, shown, describeValue(offered, flavor), choice),
        text: slotValue,
      });
    }
  }

  // A selected value is about to be replaced, so it says nothing about the next one.
  const { main } = state.selection;
  const isSelected = !main.empty && main.from === from && main.to === to;
  // With "ab" in the slot and the cursor after "a", only rows whose text begins with "a" stay, in
  // either case of letters. Exit and continuation rows begin with the slot's whole text, so they
  // pass wherever the cursor is in the slot.
  const typed = pattern.slice(from, main.head).toLowerCase();
  return isSelected
    ? options
    : options.filter((option) => option.text.toLowerCase().startsWith(typed));
}

/** Whether the slots of a form hold flags to switch on and off. */
function isFlagsContext({ type, kind }: SyntaxTemplate): boolean {
  return type === "inline-modifier" || (type === "group" && kind === "modifier");
}

/**
 * The ids that callers pass begin with the kind of row, so an exit and a value with the same text
 * stay distinct; the list uses them as React keys.
 */
function makeOption(
  id: string,
  label: string,
  description: ReactNode,
  choice: SlotChoice,
): CompletionOption {
  return {
    id,
    label: [{ type: "syntax", value: label }],
    description,
    apply: (editor) => applySlotAction(editor, { type: "completion", choice }),
  };
}

function describeContinuation({ target }: ReachableContinuation, isFlags: boolean): string {
  if (isFlags) return t("Disable flags");
  return target ? t("Add {1}", target.slot.name) : t("Continue syntax");
}

function describeValue({ valueKind, label }: SlotValue, flavor: RegexFlavor): ReactNode {
  if (valueKind === "flag") return renderExplanationContent(describeFlag(label, flavor).label);
  return valueKind === "negation" ? t("Negate property") : undefined;
}
