import type { HeldClick } from "../../bridge-messages.ts";
import { RETURNED_PRESSURE } from "../../wire.ts";
import { afterEvent } from "../held-default.ts";
import { getTime } from "../held-keys.ts";
import type { Connection } from "./connection.ts";

const clickEvents = [
  ...(["pointerdown", "mousedown", "pointerup", "mouseup"] as const),
  ...(["click", "auxclick", "dblclick", "contextmenu"] as const),
];

/**
 * A click that comes while keys are on their way to the page takes its turn behind them: the host asks for
 * it and does it again, as a part of a double click or with the way that the pointer was dragged.
 */
export function passWaitingClicks(connection: Connection, areKeysOnTheirWay: () => boolean): void {
  let waiting: WaitingClick[] = [];
  let lastId = 0;
  /** The click under way, when it waits. */
  let held: WaitingClick | null = null;
  /** Told when the button of that one is up. */
  let release = () => {};
  const end = () => {
    held = null;
    release();
  };

  for (const type of clickEvents) {
    addEventListener(
      type,
      (event) => {
        if (!event.isTrusted) return;
        if (event.type === "pointerdown") {
          end();
          const isReturned = "pressure" in event && event.pressure === RETURNED_PRESSURE;
          if (!isReturned && areKeysOnTheirWay()) held = followClick(event, ++lastId);
        }
        if (!held) return;
        event.stopImmediatePropagation();
        // Without its default, the browser would leave out the event that counts the clicks.
        if (event.type !== "pointerdown") event.preventDefault();
        if (event.type === "mousedown") held.count = event.detail;
        if (event.type !== "pointerup") return;
        held.end = event;
        waiting.push(held);
        connection.post({ type: "clickHeld", id: held.id, time: held.time });
        // The browser still tells of the click itself, or on a busy page of the next one already.
        const ended = held;
        afterEvent(() => held === ended && end());
      },
      true,
    );
  }
  // The browser has taken the pointer for something else.
  addEventListener("pointercancel", end, true);
  connection.on("returnClick", async ({ id }) => {
    const click = waiting.find((one) => one.id === id);
    // The host forgets those that it could not do in time.
    waiting = waiting.filter((one) => one.id > id);
    // The browser would mix two clicks that are under way at once.
    if (held) await new Promise<void>((resolve) => (release = resolve));
    return click?.find() ?? null;
  });
}

interface WaitingClick {
  id: number;
  time: number;
  /** Which one it is of clicks that follow one another quickly. */
  count: number;
  /** Where the button was let go. */
  end: MouseEvent;
  /** Finds the click again where its target is by now. */
  find: () => HeldClick | null;
}

const buttons = ["left", "middle", "right"] as const;

/** Null for what the browser clicks nothing with. */
function followClick(event: MouseEvent, id: number): WaitingClick | null {
  const { target, altKey, ctrlKey, metaKey, shiftKey } = event;
  const button = buttons[event.button];
  if (!button || !(target instanceof Element)) return null;
  // An editor may draw its text anew for each key.
  const place = target.closest("[contenteditable='true']") ?? target;
  const before = place.getBoundingClientRect();
  const modifiers =
    Number(altKey) + 2 * Number(ctrlKey) + 4 * Number(metaKey) + 8 * Number(shiftKey);
  const click: WaitingClick = {
    id,
    time: getTime(event),
    count: 1,
    end: event,
    find() {
      if (!place.isConnected) return null;
      const { left, top } = place.getBoundingClientRect();
      const move = ({ clientX, clientY }: MouseEvent) => ({
        x: clientX + left - before.left,
        y: clientY + top - before.top,
      });
      return { start: move(event), end: move(click.end), button, count: click.count, modifiers };
    },
  };
  return click;
}
