import { EditorView, type PluginValue, ViewPlugin, type ViewUpdate } from "@codemirror/view";

/** How long the cursor is in sight, and how long out of it, in milliseconds. */
const BLINK = 600;

/** How often the cursor goes out before it stays: a window that nobody touches rests. */
const MOST_BLINKS = 10;

/**
 * Lets the cursor blink only once it rests. The editor's own blinking begins anew with every key
 * press, and every beginning costs a frame, for which the answers of the engines have to wait. Nor is
 * it an animation, for which Chromium would compose the page sixty times a second.
 */
class CursorBlink implements PluginValue {
  readonly #view: EditorView;
  #timer: ReturnType<typeof setInterval> | undefined;

  constructor(view: EditorView) {
    this.#view = view;
    this.#waitForRest();
  }

  update({ docChanged, selectionSet, focusChanged }: ViewUpdate): void {
    if (docChanged || selectionSet || focusChanged) this.#waitForRest();
  }

  destroy(): void {
    clearInterval(this.#timer);
  }

  #waitForRest(): void {
    clearInterval(this.#timer);
    const { scrollDOM, hasFocus } = this.#view;
    delete scrollDOM.dataset.cursorOff;
    if (!hasFocus) return;
    let blinks = 0;
    this.#timer = setInterval(() => {
      const isOff = scrollDOM.toggleAttribute("data-cursor-off");
      if (!isOff && ++blinks === MOST_BLINKS) clearInterval(this.#timer);
    }, BLINK);
  }
}

/**
 * The browser's own cursor lies unseen beneath the editor's, and each of its blinks would cost a frame
 * too. The build would rename the value in a style sheet.
 */
const stillCaret = EditorView.contentAttributes.of({ style: "caret-animation: manual" });

export const cursorBlink = [ViewPlugin.fromClass(CursorBlink), stillCaret];
