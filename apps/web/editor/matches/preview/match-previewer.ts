import { type ChangeDesc, ChangeSet, type Extension, type Text } from "@codemirror/state";
import { type EditorView, type PluginValue, ViewPlugin, type ViewUpdate } from "@codemirror/view";
import { matchLookupField, setMatchPreview } from "../results/match-lookup-field.ts";
import { type KnownMatches, previewMatches } from "./match-preview.ts";

/** Finds the matches of a long text again at every change, around the change alone. */
class MatchPreviewer implements PluginValue {
  readonly #view: EditorView;
  #known: KnownMatches | undefined;
  /** What happened to the text since its matches were known. */
  #changes: ChangeDesc;

  constructor(view: EditorView) {
    this.#view = view;
    this.#changes = ChangeSet.empty(view.state.doc.length);
  }

  update({ state, docChanged, changes }: ViewUpdate): void {
    const { isPending, known } = state.field(matchLookupField);
    if (!isPending) {
      this.#known = known;
      this.#changes = ChangeSet.empty(state.doc.length);
    } else if (docChanged) {
      this.#changes = this.#changes.composeDesc(changes);
      // The engine must see the same lines as the editor.
      if (this.#known && state.lineBreak === "\n") void this.#preview(this.#known, state.doc);
    }
  }

  async #preview(known: KnownMatches, doc: Text): Promise<void> {
    const preview = await previewMatches(known, this.#changes, doc);
    const { state } = this.#view;
    if (!preview || state.doc !== doc || !state.field(matchLookupField).isPending) return;
    this.#view.dispatch({ effects: setMatchPreview.of(preview) });
    known.onPreview();
  }
}

/** Keeps `matchLookupField` paintable while a long text is typed into. */
export const matchPreviewing: Extension = ViewPlugin.define((view) => new MatchPreviewer(view));
