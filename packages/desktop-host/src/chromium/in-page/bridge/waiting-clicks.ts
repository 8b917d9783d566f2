import type { HeldClick } from "../../wire.ts";
import { afterEvent } from "../held-default.ts";
import { getTime } from "../held-keys.ts";
import type { Connection } from "./connection.ts";

const clickEvents = [
  ...(["pointerdown", "mousedown", "pointerup", "mouseup"] as const),
  ...(["click", "auxclick", "dblclick", "contextmenu"] as const),
];

/** A click that comes while keys are on their way to the page takes its turn behind them. */
export function passWaitingClicks(connection: Connection, areKeysOnTheirWay: () => boolean): void {
  /** The click under way went to the host. */
  let isPassed = false;
  /** The next click comes from there. */
  let isReturned = false;

  for (const type of clickEvents) {
    addEventListener(
      type,
      (event) => {
        if (event.type === "pointerdown") {
          const click = !isReturned && areKeysOnTheirWay() ? readClick(event) : null;
          if (click) connection.post({ type: "heldClick", click });
          isPassed = click !== null;
          isReturned = false;
        }
        if (!isPassed || !event.isTrusted) return;
        event.preventDefault();
        event.stopImmediatePropagation();
        // A click that a key does may follow.
        if (event.type === "pointerup")
          afterEvent(() => {
            isPassed = false;
          });
      },
      true,
    );
  }
  connection.on("returnClick", () => {
    isReturned = true;
  });
}

const buttons = ["left", "middle", "right"] as const;

/** Null for a button that the browser clicks nothing with. */
function readClick(event: MouseEvent): HeldClick | null {
  const { clientX: x, clientY: y, altKey, ctrlKey, metaKey, shiftKey } = event;
  const button = buttons[event.button];
  const modifiers =
    Number(altKey) + 2 * Number(ctrlKey) + 4 * Number(metaKey) + 8 * Number(shiftKey);
  return button ? { x, y, button, modifiers, time: getTime(event) } : null;
}
