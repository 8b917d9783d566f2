/*
 * Reports the main selection of an editor to one listener, which reaches the view plugin through a
 * facet. A press in the content withdraws the target with null, and the release, or a change of
 * text or selection while nothing is held, sends the current one. Scrolling and the end of the
 * plugin send null as well.
 */
import { Facet, type SelectionRange } from "@codemirror/state";
import { type EditorView, type PluginValue, ViewPlugin, type ViewUpdate } from "@codemirror/view";

/** A selection that something can be done with. */
export interface SelectionTarget {
  view: EditorView;
  range: SelectionRange;
}

type TargetListener = (target: SelectionTarget | null) => void;

const targetListener = Facet.define<TargetListener, TargetListener | undefined>({
  combine: ([listener]) => listener,
});

/** Waits until the pointer is up again: a selection in the making is none yet. */
class SelectionTracker implements PluginValue {
  readonly #view: EditorView;
  readonly #listeners = new AbortController();
  #isPointerHeld = false;

  constructor(view: EditorView) {
    this.#view = view;
    const { signal } = this.#listeners;
    view.contentDOM.addEventListener("pointerdown", () => this.#holdPointer(), { signal });
    // Listened for on the document, since a drag that began in the text may end outside the
    // editor.
    document.addEventListener("pointerup", () => this.#releasePointer(true), { signal });
    document.addEventListener("pointercancel", () => this.#releasePointer(false), { signal });
    view.scrollDOM.addEventListener("scroll", () => this.#report(null), { signal, passive: true });
  }

  update(update: ViewUpdate) {
    if (update.docChanged || update.selectionSet) this.#report(this.#getTarget());
  }

  destroy() {
    this.#listeners.abort();
    this.#report(null);
  }

  #holdPointer() {
    this.#isPointerHeld = true;
    this.#report(null);
  }

  #releasePointer(isSelectionDone: boolean) {
    // Releases anywhere on the page arrive here; those whose press was not in the text must not
    // report.
    if (!this.#isPointerHeld) return;
    // Cleared before the target is read, as `#getTarget` gives null while the pointer counts as
    // held.
    this.#isPointerHeld = false;
    this.#report(isSelectionDone ? this.#getTarget() : null);
  }

  #getTarget(): SelectionTarget | null {
    const view = this.#view;
    const range = view.state.selection.main;
    return this.#isPointerHeld || !view.hasFocus || range.empty ? null : { view, range };
  }

  #report(target: SelectionTarget | null) {
    this.#view.state.facet(targetListener)?.(target);
  }
}

const selectionTracker = ViewPlugin.fromClass(SelectionTracker);

/** Tells the listener of every finished selection, and null when there is none any more. */
export function selectionToolbarTracker(listener: TargetListener) {
  return [targetListener.of(listener), selectionTracker];
}
