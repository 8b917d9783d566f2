import { type Extension, StateEffect, StateField } from "@codemirror/state";
import { type EditorView, ViewPlugin, type ViewUpdate } from "@codemirror/view";

/*
 * A long pattern is mostly one line, and the browser goes through all the marks in it at every key. So
 * only what can be seen has marks. All positions are UTF-16 code units.
 */

interface Stretch {
  from: number;
  to: number;
}

/** Texts up to this length are painted whole. */
const SHORT_TEXT = 3000;
/** Painted beyond the edges of what can be seen, so that scrolling finds it there. */
const MARGIN = 200;

const setStretch = StateEffect.define<Stretch>();

/** The stretch of the pattern that has its colours. */
export const paintedStretchField = StateField.define<Stretch>({
  create: ({ doc }) => ({ from: 0, to: Math.min(SHORT_TEXT, doc.length) }),
  update(stretch, { docChanged, changes, newDoc, effects }) {
    if (newDoc.length <= SHORT_TEXT) {
      return docChanged ? { from: 0, to: newDoc.length } : stretch;
    }
    for (const effect of effects) if (effect.is(setStretch)) return effect.value;
    if (!docChanged) return stretch;
    return { from: changes.mapPos(stretch.from, -1), to: changes.mapPos(stretch.to, 1) };
  },
});

/** Between which heights an element can be seen: the window cuts it off, and so does each box that scrolls. */
function getVisibleHeight(element: Element): { top: number; bottom: number } {
  const visible = { top: 0, bottom: window.innerHeight };
  for (let box: Element | null = element; box; box = box.parentElement) {
    if (getComputedStyle(box).overflowY === "visible") continue;
    const { top, bottom } = box.getBoundingClientRect();
    visible.top = Math.max(visible.top, top);
    visible.bottom = Math.min(visible.bottom, bottom);
  }
  return visible;
}

/** Gives the stretch to paint from now on, or null while the present one serves. */
function findBetterStretch(view: EditorView): Stretch | null {
  const { left, right } = view.scrollDOM.getBoundingClientRect();
  const { top, bottom } = getVisibleHeight(view.scrollDOM);
  const first = view.posAtCoords({ x: left, y: top }, false);
  const last = view.posAtCoords({ x: right, y: bottom }, false);
  const { from, to } = view.state.field(paintedStretchField);
  const isTooLong = to - from > last - first + 3 * MARGIN;
  if (from <= first && last <= to && !isTooLong) return null;
  const { length } = view.state.doc;
  return { from: Math.max(0, first - MARGIN), to: Math.min(length, last + MARGIN) };
}

class StretchTracker {
  readonly #view: EditorView;
  readonly #listeners = new AbortController();

  constructor(view: EditorView) {
    this.#view = view;
    const { signal } = this.#listeners;
    // The editor itself may scroll, or anything around it.
    window.addEventListener("scroll", () => this.#look(), { capture: true, passive: true, signal });
    this.#look();
  }

  update({ docChanged, geometryChanged }: ViewUpdate): void {
    if (docChanged || geometryChanged) this.#look();
  }

  destroy(): void {
    this.#listeners.abort();
  }

  #look(): void {
    if (this.#view.state.doc.length <= SHORT_TEXT) return;
    this.#view.requestMeasure({
      key: this,
      read: findBetterStretch,
      write: (stretch, view) => {
        // A dispatch in the middle of a composition would end it.
        if (!stretch || view.composing) return;
        queueMicrotask(() => view.dispatch({ effects: setStretch.of(stretch) }));
      },
    });
  }
}

export const paintedStretch: Extension = [
  paintedStretchField,
  ViewPlugin.fromClass(StretchTracker),
];
