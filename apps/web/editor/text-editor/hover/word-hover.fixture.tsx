/*
 * Opens an editor for the browser tests in which words and signs can be hovered. The tracker turns
 * a position into a word and stores it; the outline and the tooltip both read it from there. The
 * tooltip prints the text as JSON, so that a test can read back even a line break or a control
 * character exactly.
 */
import { type EditorView, ViewPlugin } from "@codemirror/view";
import { TooltipCard } from "../../../ui/index.ts";
import { openEditorPage } from "../text-editor.fixture.tsx";
import { EditorHoverTooltip } from "./editor-hover-tooltip.tsx";
import { getRangeRect, type HoverFragment } from "./hover-fragment.ts";
import { createHoverOutlineMarks, hoverOutlinePlugin } from "./hover-outline.ts";
import type { HoverData, HoverStore } from "./hover-store.ts";
import { HoverTracker } from "./hover-tracker.ts";

interface Word {
  from: number;
  to: number;
}

/** Hovers words, and the signs that stand for characters. */
class WordTracker extends HoverTracker<Word> {
  /**
   * Words by their start. Hovers are compared by object, so each character of a word has to lead
   * to the same one.
   */
  readonly #words = new Map<number, Word>();

  getHoverData(pos: number, fragment: HoverFragment): HoverData<Word> | null {
    const { state } = this.view;
    const range = fragment.kind === "widget" ? { from: pos, to: pos + 1 } : state.wordAt(pos);
    // At position 3 of "one two" the editor still finds the word from 0 to 3, but the pointer is
    // on the space after it.
    if (!range || range.to <= pos) return null;
    const word = this.#words.get(range.from) ?? { from: range.from, to: range.to };
    this.#words.set(range.from, word);
    return { token: word, matchPos: pos, rect: getRangeRect(this.view, word, fragment) };
  }
}

/**
 * Stands outside of the rendering, so that the tooltip gets the same function each time and does
 * not install its extension anew.
 */
function hoverWords(store: HoverStore<Word>) {
  return [
    store.tooltipField,
    ViewPlugin.define((view) => new WordTracker(view, store)),
    hoverOutlinePlugin(store, ({ from, to }, { doc }) =>
      createHoverOutlineMarks({ primary: { start: from, end: to } }, doc.length),
    ),
  ];
}

/** An editor whose tooltip says which part of the text is hovered. */
export function openHoverPage(text: string, wrapLines: boolean) {
  const renderBeside = (view: EditorView) => (
    <EditorHoverTooltip
      cmInstance={view}
      hoverExtension={hoverWords}
      renderTooltip={({ from, to }) => (
        <TooltipCard header={JSON.stringify(view.state.sliceDoc(from, to))} />
      )}
    />
  );
  return openEditorPage({ text, props: { wrapLines }, renderBeside });
}
