import { type Extension, Facet, StateEffect } from "@codemirror/state";
import { type EditorView, ViewPlugin } from "@codemirror/view";
import type { MixedRowMeasure } from "./mixed-rows.ts";

/**
 * Hebrew, Arabic and their relatives, and the signs that turn a text around. Next to them even plain
 * characters may change places.
 */
export const rightToLeft =
  /[\u0590-\u08ff\u200f\u202b\u202e\u2067\ufb1d-\ufdff\ufe70-\ufefc\ud802\ud803\ud83a\ud83b]/;

/**
 * The same, and letters that join into one sign, such as those of Hindi: what stands where on the screen
 * does not follow from the order in the text.
 */
const intricate = new RegExp(`[\\u0900-\\u109f\\u1780-\\u17ff]|${rightToLeft.source}`);

/** Finds the places of ranges in a row with such letters, as soon as that is loaded. */
export const mixedRowFacet = Facet.define<MixedRowMeasure, MixedRowMeasure | undefined>({
  combine: ([measure]) => measure,
});

type DirectionLoader = () => Promise<Extension>;

/** Loads what says which way the letters of an editor run; without one, each line does by its text. */
export const directionLoader = Facet.define<DirectionLoader, DirectionLoader | undefined>({
  combine: ([load]) => load,
});

async function loadDirections({ state }: EditorView): Promise<Extension> {
  const { lineDirections, mixedDirections } = await import("./mixed-directions.ts");
  return [(await state.facet(directionLoader)?.()) ?? lineDirections, mixedDirections];
}

/** Has such letters treated as they need it, from the first one on. */
export const rightToLeftWatch = ViewPlugin.define((view) => {
  let isLoading = false;
  const look = () => {
    const { state, visibleRanges } = view;
    if (isLoading) return;
    isLoading = visibleRanges.some(({ from, to }) => intricate.test(state.sliceDoc(from, to)));
    if (!isLoading) return;
    loadDirections(view).then(
      (extension) => view.dispatch({ effects: StateEffect.appendConfig.of(extension) }),
      // The next change tries again.
      () => {
        isLoading = false;
      },
    );
  };
  look();
  return {
    update({ docChanged, viewportChanged }) {
      if (docChanged || viewportChanged) look();
    },
  };
});
