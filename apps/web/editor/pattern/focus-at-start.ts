import type { EditorView } from "@codemirror/view";
import { appEvents } from "../../page/index.ts";

/**
 * Gives an empty pattern the focus once the page that is starting is shown, unless something else has
 * it by then.
 */
export function focusAtStart(view: EditorView): void {
  if (window.__APP_READY__) return;
  const focus = () => {
    if (document.activeElement === document.body && view.state.doc.length === 0) view.focus();
  };
  appEvents.once("splash:hidden", () => {
    // The page starts beneath the one in view, which would lose the focus to it.
    if (document.hasFocus()) focus();
    // Where a click brings the focus, the browser says what was clicked only after this.
    else window.addEventListener("focus", () => setTimeout(focus), { once: true });
  });
}
