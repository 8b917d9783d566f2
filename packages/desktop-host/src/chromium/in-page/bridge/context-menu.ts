/*
 * Turns a right click that the page leaves alone into a message with all that the host needs to
 * build a menu. What depends on the event is read while it is under way, the selection only after
 * the page's handlers have run.
 */
import { afterEvent, holdDefault } from "../held-default.ts";
import { findTextField } from "../text-field.ts";
import type { Connection } from "./connection.ts";
import { findLink } from "./leaving.ts";

/** Asks the host for a menu when the page has none of its own for a right click. */
export function reportContextMenu(connection: Connection): void {
  addEventListener(
    "mousedown",
    (event) => event.button === 2 && connection.post({ type: "rightButton" }),
    true,
  );
  addEventListener(
    "contextmenu",
    (event) => {
      const wasHandled = holdDefault(event);
      // composedPath is empty once the event is over, so link and field are looked up now and not
      // in the callback.
      const linkAddress = findLink(event)?.href ?? "";
      const field = findField(event);
      afterEvent(() => {
        if (wasHandled()) return;
        const selectionText = readSelection(field);
        // Text selected in a plain paragraph gives copy but neither cut nor paste; an empty text
        // field gives paste alone, besides selectAll.
        const isEditable = field !== null;
        const hasSelection = selectionText !== "";
        connection.post({
          type: "contextMenu",
          request: {
            x: event.clientX,
            y: event.clientY,
            linkAddress,
            selectionText,
            isEditable,
            can: {
              cut: isEditable && hasSelection,
              copy: hasSelection,
              paste: isEditable,
              selectAll: true,
            },
          },
        });
      });
    },
    true,
  );
}

/** The element under the pointer that text can be typed into. */
function findField(event: Event): HTMLElement | null {
  const field = findTextField(event);
  // A disabled or read-only field counts as none, which turns off cut and paste.
  return field?.matches(":disabled, :read-only") ? null : field;
}

function readSelection(field: HTMLElement | null): string {
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) {
    // With "hello" and a selection from 1 to 3 this gives "el". Input types without a text
    // selection, such as number, have null here and give "".
    const { selectionStart, selectionEnd, value } = field;
    return value.slice(selectionStart ?? 0, selectionEnd ?? 0);
  }
  return String(getSelection() ?? "");
}
