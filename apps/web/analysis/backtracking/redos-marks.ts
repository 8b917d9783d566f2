/*
 * Keeps the underlining of risky parts in the state of a CodeMirror editor, and finds where that
 * editor ends in the window. The field must be part of the editor's configuration before a
 * setRedosHighlights effect can reach it.
 */
import { StateEffect, StateField } from "@codemirror/state";
import { Decoration, type DecorationSet, EditorView } from "@codemirror/view";
import { clamp } from "../../page/index.ts";
import styles from "./redos-marks.module.css";
import type { RedosHighlight } from "./redos-summary.ts";

/** Replaces what is underlined. */
export const setRedosHighlights = StateEffect.define<readonly RedosHighlight[]>();

const marks = {
  high: Decoration.mark({ class: styles.high }),
  medium: Decoration.mark({ class: styles.medium }),
  low: Decoration.mark({ class: styles.low }),
  unknown: Decoration.mark({ class: styles.low }),
};

/** Underlines the risky parts of a pattern until it changes. */
export const redosMarksField = StateField.define<DecorationSet>({
  create: () => Decoration.none,
  update(decorations, { docChanged, effects, newDoc }) {
    // When a transaction carries several of these effects, the last one wins.
    const effect = effects.findLast((each) => each.is(setRedosHighlights));
    // Marks are dropped on an edit and not moved along, since the findings were about the old
    // text.
    if (!effect) return docChanged ? Decoration.none : decorations;
    const limit = (offset: number) => clamp(offset, 0, newDoc.length);
    const ranges = (effect.value as readonly RedosHighlight[]).flatMap(({ position, severity }) => {
      // Offsets are held within the document. In one of length 3, 1–5 becomes 1–3, while 4–6
      // shrinks to 3–3 and is left out, because CodeMirror refuses empty marks.
      const [start, end] = [limit(position.start), limit(position.end)];
      return start < end ? [marks[severity].range(start, end)] : [];
    });
    // The true has CodeMirror sort the ranges, which may come in any order.
    return Decoration.set(ranges, true);
  },
  provide: (field) => EditorView.decorations.from(field),
});

/** Where the pattern with underlined parts ends in the window, in pixels; 0 when there is none. */
export function getMarkedPatternBottom(): number {
  const classes = [styles.high, styles.medium, styles.low].map((name) => `.${name}`).join();
  // The first marked element in the page decides which editor is measured.
  const pattern = document.querySelector(classes)?.closest(".cm-editor");
  return pattern?.getBoundingClientRect().bottom ?? 0;
}
