import type { KeyPress } from "../../desktop-host.ts";
import { modifierKeys } from "../browser-keys.ts";
import type { HeldKey } from "../wire.ts";
import { readKeyPress } from "./key-guard.ts";

/** What a text has that comes without a key of its own. */
export const plainKey = { ctrl: false, alt: false, shift: false, meta: false, composing: false };

/** Hands the keys over that `isHeld` picks, and keeps them from the page and the browser. */
export function holdKeys(
  isHeld: (press: KeyPress, keyCode: number) => boolean,
  hold: (key: HeldKey) => void,
): void {
  let last: Omit<HeldKey, "text"> | null = null;
  addEventListener(
    "keydown",
    (event) => {
      last = null;
      const press = readKeyPress(event);
      if (modifierKeys.test(press.key) || isComposing(event)) return;
      const { code, keyCode } = event;
      // Without the focus there is no field. What the host types then goes back to the head of its queue.
      const isFirst = isTypedByHost(event);
      if (isFirst ? document.hasFocus() : !isHeld(press, keyCode)) return;
      event.stopImmediatePropagation();
      const key = { press, code, keyCode, time: isFirst ? 0 : getTime(event) };
      if (typesText(press)) {
        // The browser tells the text afterwards, since it may depend on the key before.
        last = key;
      } else {
        event.preventDefault();
        hold({ ...key, text: "" });
      }
    },
    true,
  );
  addEventListener(
    "keypress",
    (event) => {
      if (!last) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      hold({ ...last, text: String.fromCharCode(event.charCode) });
    },
    true,
  );
}

/** How far the clock that all pages share is ahead of the page's own, in milliseconds. */
let lead = 0;

/** When an event happened, on the clock that all pages share, in milliseconds. */
export function getTime({ timeStamp }: Event): number {
  const measured = Date.now() - performance.now();
  // The shared clock leaves out parts of a millisecond. Measured anew each time, two keys that come
  // together could change places; only a clock that was set back counts less.
  if (measured > lead || measured < lead - 2) lead = measured;
  return lead + timeStamp;
}

function typesText({ key, ctrl, alt, meta }: KeyPress): boolean {
  return !ctrl && !alt && !meta && /^(.|Enter|Dead)$/u.test(key);
}

/** An input method makes the text of these keys. */
function isComposing({ key, isComposing }: KeyboardEvent): boolean {
  return isComposing || key === "Process";
}

/** What the host types says that it is the left one of two keys, as only modifiers can be. */
export function isTypedByHost({ key, location }: KeyboardEvent): boolean {
  return location === KeyboardEvent.DOM_KEY_LOCATION_LEFT && !modifierKeys.test(key);
}
