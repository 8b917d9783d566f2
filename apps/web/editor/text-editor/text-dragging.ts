import type { Extension } from "@codemirror/state";
import { EditorView } from "@codemirror/view";

/**
 * A pointer that moves ten pixels between two events makes the editor select anew before the browser begins
 * to drag, and only a part of the selection would be moved.
 */
const keepDraggedSelection = EditorView.domEventObservers({
  mousedown({ detail, shiftKey, clientX, clientY }, view) {
    if (detail !== 1 || shiftKey) return;
    const pressing = new AbortController();
    const options = { capture: true, signal: pressing.signal };
    window.addEventListener("mouseup", () => pressing.abort(), options);
    window.addEventListener(
      "mousemove",
      (event) => {
        // The button may have been released outside of the window.
        const isPressed = event.buttons === 1;
        if (isPressed && Math.hypot(event.clientX - clientX, event.clientY - clientY) < 10) return;
        pressing.abort();
        // A press beside the selection has emptied it.
        if (isPressed && !view.state.selection.main.empty) event.stopPropagation();
      },
      options,
    );
  },
});

/** The sign at the end of a line can't be edited, so the browser would let nothing be dropped on it. */
const allowOnLineEnd = ({ target }: DragEvent, { state }: EditorView) =>
  !state.readOnly && target instanceof Element && target.matches("[data-role=eol-widget]");

/** A pointer that stops at once after it has come there sends no "dragover". */
const dropOnLineEnds = EditorView.domEventHandlers({
  dragenter: allowOnLineEnd,
  dragover: allowOnLineEnd,
});

/**
 * The editor would write what is in a dropped file where it falls, and a log in a pattern stops the page.
 * Files that nobody takes before are left to the page around the editor, and so to the shell.
 */
const leaveFiles = EditorView.domEventHandlers({
  drop(event, view) {
    if (!event.dataTransfer?.files.length) return false;
    view.dom.parentElement?.dispatchEvent(new DragEvent("drop", event));
    return true;
  },
});

/** Lets selected text be dragged to another place. */
export const textDragging: Extension = [keepDraggedSelection, dropOnLineEnds, leaveFiles];
