import type { HeldClick } from "../../bridge-messages.ts";
import { afterEvent } from "../held-default.ts";
import { getTime } from "../held-keys.ts";
import type { Connection } from "./connection.ts";

const clickEvents = [
  ...(["pointerdown", "mousedown", "pointerup", "mouseup"] as const),
  ...(["click", "auxclick", "dblclick", "contextmenu"] as const),
];

/**
 * A click that comes while keys are on their way to the page takes its turn behind them: the host asks for
 * it and does it again.
 */
export function passWaitingClicks(connection: Connection, areKeysOnTheirWay: () => boolean): void {
  const waiting: (() => HeldClick | null)[] = [];
  /** The click under way waits. */
  let isHeld = false;
  /** The next click is one that has waited. */
  let isReturned = false;

  for (const type of clickEvents) {
    addEventListener(
      type,
      (event) => {
        if (event.type === "pointerdown") {
          const find = !isReturned && areKeysOnTheirWay() ? followClick(event) : null;
          isReturned = false;
          isHeld = find !== null;
          if (find) {
            waiting.push(find);
            connection.post({ type: "clickHeld", time: getTime(event) });
          }
        }
        if (!isHeld || !event.isTrusted) return;
        event.preventDefault();
        event.stopImmediatePropagation();
        // One that a key does may follow.
        if (event.type === "pointerup") afterEvent(() => (isHeld = false));
      },
      true,
    );
  }
  connection.on("returnClick", () => {
    const click = waiting.shift()?.() ?? null;
    isReturned = click !== null;
    return click;
  });
}

const buttons = ["left", "middle", "right"] as const;

/** Finds the click again where its target is by then; null for what the browser clicks nothing with. */
function followClick(event: MouseEvent): (() => HeldClick | null) | null {
  const { target, clientX, clientY, altKey, ctrlKey, metaKey, shiftKey } = event;
  const button = buttons[event.button];
  if (!button || !(target instanceof Element)) return null;
  const before = target.getBoundingClientRect();
  const modifiers =
    Number(altKey) + 2 * Number(ctrlKey) + 4 * Number(metaKey) + 8 * Number(shiftKey);
  return () => {
    if (!target.isConnected) return null;
    const { left, top } = target.getBoundingClientRect();
    const x = clientX + left - before.left;
    return { x, y: clientY + top - before.top, button, modifiers };
  };
}
