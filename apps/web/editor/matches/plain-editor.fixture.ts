import { defaultKeymap, history } from "@codemirror/commands";
import { drawSelection, EditorView, keymap } from "@codemirror/view";

declare global {
  interface Window {
    openPlainEditor?: (text: string) => void;
  }
}

/** Shows a text in place of the page, in an editor with nothing of our own. */
window.openPlainEditor = (text) => {
  document.body.replaceChildren();
  const view = new EditorView({
    parent: document.body,
    doc: text,
    extensions: [
      history(),
      drawSelection(),
      keymap.of(defaultKeymap),
      EditorView.lineWrapping,
      EditorView.theme({ "&": { height: "100vh" }, ".cm-scroller": { overflow: "auto" } }),
    ],
  });
  view.focus();
};
