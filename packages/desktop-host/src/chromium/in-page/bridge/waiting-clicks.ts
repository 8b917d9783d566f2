import type { HeldClick } from "../../bridge-messages.ts";
import { afterEvent } from "../held-default.ts";
import { getTime } from "../held-keys.ts";
import type { Connection } from "./connection.ts";

const clickEvents = [
  ...(["pointerdown", "mousedown", "pointerup", "mouseup"] as const),
  ...(["click", "auxclick", "dblclick", "contextmenu"] as const),
];

const buttons = ["left", "middle", "right"] as const;

/**
 * A click that comes while keys are on their way to the page takes its turn behind them: the host asks for
 * it and does it again.
 */
export function passWaitingClicks(connection: Connection, areKeysOnTheirWay: () => boolean): void {
  /** By their times. The host forgets clicks that it could not do in time. */
  const waiting = new Map<number, () => HeldClick | null>();
  /** The click under way waits. */
  let isHeld = false;
  /** The next click is one that has waited. */
  let isReturned = false;

  for (const type of clickEvents) {
    addEventListener(
      type,
      (event) => {
        if (event.type === "pointerdown") {
          isHeld = !isReturned && event.button in buttons && areKeysOnTheirWay();
          isReturned = false;
        }
        if (!isHeld || !event.isTrusted) return;
        event.stopImmediatePropagation();
        // Only the next event tells a double click.
        if (event.type === "pointerdown") return;
        event.preventDefault();
        if (event.type === "mousedown") {
          const time = getTime(event);
          waiting.set(time, followClick(event));
          connection.post({ type: "clickHeld", time });
        }
        // One that a key does may follow.
        if (event.type === "pointerup") afterEvent(() => (isHeld = false));
      },
      true,
    );
  }
  connection.on("returnClick", ({ time }) => {
    const click = waiting.get(time)?.() ?? null;
    waiting.delete(time);
    isReturned = click !== null;
    return click;
  });
}

/** Finds the click again where its target is by then; null when that is gone. */
function followClick(event: MouseEvent): () => HeldClick | null {
  const { clientX, clientY, detail, altKey, ctrlKey, metaKey, shiftKey } = event;
  const clicked = event.target as Element;
  // A text is drawn anew with each letter, its field is not.
  const target = clicked.closest("[contenteditable=true]") ?? clicked;
  const before = target.getBoundingClientRect();
  const modifiers =
    Number(altKey) + 2 * Number(ctrlKey) + 4 * Number(metaKey) + 8 * Number(shiftKey);
  return () => {
    if (!target.isConnected) return null;
    const { left, top } = target.getBoundingClientRect();
    return {
      x: clientX + left - before.left,
      y: clientY + top - before.top,
      button: buttons[event.button] ?? "left",
      clickCount: detail,
      modifiers,
    };
  };
}
