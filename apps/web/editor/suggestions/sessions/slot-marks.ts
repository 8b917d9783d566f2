/*
 * Draws the slot session held in the editor state: a slot with text is marked over its range, and
 * an empty one shows its name as a widget. The decorations depend on the session field alone, so
 * they are computed anew when its value changes.
 */
import { type EditorState, type Extension, type Range, RangeSet } from "@codemirror/state";
import { Decoration, type DecorationSet, EditorView, WidgetType } from "@codemirror/view";
import styles from "./slot-marks.module.css";
import { slotSessionField } from "./slot-session-field.ts";

/** Shows the name of a slot that holds nothing yet. */
class EmptySlotWidget extends WidgetType {
  readonly #name: string;
  readonly #isActive: boolean;

  constructor(name: string, isActive: boolean) {
    super();
    this.#name = name;
    this.#isActive = isActive;
  }

  /**
   * Lets CodeMirror keep the drawn element when a new session yields the same name and state.
   */
  override eq(other: EmptySlotWidget): boolean {
    return other.#name === this.#name && other.#isActive === this.#isActive;
  }

  override toDOM(): HTMLElement {
    const element = document.createElement("span");
    element.className = getSlotClass(this.#isActive);
    element.dataset.empty = "";
    element.textContent = this.#name;
    return element;
  }
}

function getSlotClass(isActive: boolean): string {
  return `${styles.slot} ${isActive ? styles.active : ""}`;
}

function markSlots(state: EditorState): DecorationSet {
  const session = state.field(slotSessionField);
  if (!session) return RangeSet.empty;
  const marks = session.slots.map(({ slot, from, to }, index): Range<Decoration> => {
    const isActive = index === session.activeIndex;
    // CodeMirror rejects a mark over an empty range, so an empty slot goes on to the widget.
    if (from < to) return Decoration.mark({ class: getSlotClass(isActive) }).range(from, to);
    const widget = new EmptySlotWidget(slot.name, isActive);
    // Side 1 puts the name behind a caret at the same offset.
    return Decoration.widget({ widget, side: 1 }).range(from);
  });
  return Decoration.set(marks, true);
}

/** Marks the slots that are being filled in, around the colours of the syntax. */
export const slotMarks: Extension = EditorView.outerDecorations.compute(
  [slotSessionField],
  markSlots,
);
