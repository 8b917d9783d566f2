import { type Extension, Facet, StateEffect } from "@codemirror/state";
import { type EditorView, ViewPlugin, type ViewUpdate } from "@codemirror/view";

/**
 * Hebrew, Arabic and their relatives, and the signs that turn a text around. Next to them even plain
 * characters may change places.
 */
export const rightToLeft =
  /[\u0590-\u08ff\u200f\u202b\u202e\u2067\ufb1d-\ufdff\ufe70-\ufefc\ud802\ud803\ud83a\ud83b]/;

type DirectionLoader = () => Promise<Extension>;

const loadLineDirections: DirectionLoader = async () =>
  (await import("./line-directions.ts")).lineDirections;

/** Loads what says which way the letters of an editor run; without one, each line does by its text. */
export const directionLoader = Facet.define<DirectionLoader, DirectionLoader>({
  combine: ([own]) => own ?? loadLineDirections,
});

async function loadDirections({ state }: EditorView): Promise<Extension> {
  const directions = state.facet(directionLoader)();
  const { mixedDirections } = await import("./mixed-directions.ts");
  return [await directions, mixedDirections];
}

function showsRightToLeft({ state, visibleRanges }: EditorView): boolean {
  return visibleRanges.some(({ from, to }) => rightToLeft.test(state.sliceDoc(from, to)));
}

class RightToLeftWatch {
  #isLoading = false;

  constructor(view: EditorView) {
    this.#look(view);
  }

  update({ view, docChanged, viewportChanged }: ViewUpdate): void {
    if (docChanged || viewportChanged) this.#look(view);
  }

  #look(view: EditorView): void {
    if (this.#isLoading || !showsRightToLeft(view)) return;
    this.#isLoading = true;
    loadDirections(view).then(
      (extension) => view.dispatch({ effects: StateEffect.appendConfig.of(extension) }),
      // The next change tries again.
      () => {
        this.#isLoading = false;
      },
    );
  }
}

/** Has letters that run from right to left treated as such, from the first one on. */
export const rightToLeftWatch: Extension = ViewPlugin.fromClass(RightToLeftWatch);
