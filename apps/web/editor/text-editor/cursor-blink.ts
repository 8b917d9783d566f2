import { type EditorView, type PluginValue, ViewPlugin, type ViewUpdate } from "@codemirror/view";

/** How long the cursor stands before it begins to blink, in milliseconds. */
const REST = 600;

/**
 * Lets the cursor blink only once it rests. The editor's own blinking begins anew with every key
 * press, and every beginning costs a frame, for which the answers of the engines have to wait.
 */
class CursorBlink implements PluginValue {
  readonly #scroller: HTMLElement;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(view: EditorView) {
    this.#scroller = view.scrollDOM;
    this.#waitForRest();
  }

  update({ docChanged, selectionSet, focusChanged }: ViewUpdate): void {
    if (docChanged || selectionSet || focusChanged) this.#waitForRest();
  }

  destroy(): void {
    clearTimeout(this.#timer);
  }

  #waitForRest(): void {
    clearTimeout(this.#timer);
    delete this.#scroller.dataset.cursorRests;
    this.#timer = setTimeout(() => {
      this.#scroller.dataset.cursorRests = "";
    }, REST);
  }
}

export const cursorBlink = ViewPlugin.fromClass(CursorBlink);
