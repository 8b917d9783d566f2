import type { HeldClick } from "./bridge-messages.ts";
import type { ProtocolSession } from "./protocol.ts";
import { type HeldKey, RETURNED_PRESSURE } from "./wire.ts";

/** The edit commands, which work only as their real keys: pages answer these in their own ways. */
const editKeys = {
  undo: { letter: "z", shift: false },
  redo: { letter: "z", shift: true },
  cut: { letter: "x", shift: false },
  copy: { letter: "c", shift: false },
  paste: { letter: "v", shift: false },
  selectAll: { letter: "a", shift: false },
} as const;

export type EditCommand = keyof typeof editKeys;

/** A command that waits longer than this for its page, in milliseconds, is no longer meant. */
const PATIENCE = 1000;

/** Presses the keys of edit commands in a page, as soon as the menu has given back the focus. */
export class EditKeys {
  #hasFocus = false;
  #waiting: { press: () => void; until: number } | null = null;

  /** Whether the page's document has the focus, as it last said. */
  get hasFocus(): boolean {
    return this.#hasFocus;
  }

  setFocus(hasFocus: boolean): void {
    this.#hasFocus = hasFocus;
    if (!hasFocus || !this.#waiting) return;
    if (Date.now() < this.#waiting.until) this.#waiting.press();
    this.#waiting = null;
  }

  press(session: ProtocolSession, command: EditCommand): void {
    const press = () => pressKeys(session, command);
    if (this.#hasFocus) press();
    else this.#waiting = { press, until: Date.now() + PATIENCE };
  }
}

function pressKeys(session: ProtocolSession, command: EditCommand): void {
  const { letter, shift } = editKeys[command];
  const key = {
    modifiers: 2 + (shift ? 8 : 0),
    key: shift ? letter.toUpperCase() : letter,
    code: `Key${letter.toUpperCase()}`,
    windowsVirtualKeyCode: letter.toUpperCase().charCodeAt(0),
  };
  session.post("Input.dispatchKeyEvent", { type: "rawKeyDown", ...key });
  session.post("Input.dispatchKeyEvent", { type: "keyUp", ...key });
}

/** Does a click that the page should have got before. */
export async function repeatClick(
  session: ProtocolSession,
  { start, end, count, ...click }: HeldClick,
): Promise<void> {
  const event = { ...click, clickCount: count, force: RETURNED_PRESSURE };
  const isDrag = start.x !== end.x || start.y !== end.y;
  // The page may end meanwhile.
  await Promise.allSettled([
    session.send("Input.dispatchMouseEvent", { type: "mousePressed", ...event, ...start }),
    isDrag && session.send("Input.dispatchMouseEvent", { type: "mouseMoved", ...event, ...end }),
    session.send("Input.dispatchMouseEvent", { type: "mouseReleased", ...event, ...end }),
  ]);
}

/** Types a key that the page with the focus should have got; its script tells it from the user's own. */
export async function typeKey(
  session: ProtocolSession,
  { press, code, keyCode, text }: HeldKey,
): Promise<void> {
  const { ctrl, alt, meta, shift } = press;
  const key = {
    modifiers: Number(alt) + 2 * Number(ctrl) + 4 * Number(meta) + 8 * Number(shift),
    key: /^\S/.test(text) ? text : press.key,
    code,
    windowsVirtualKeyCode: keyCode,
    location: 1,
  };
  const steps = press.key
    ? [
        session.send("Input.dispatchKeyEvent", {
          type: text ? "keyDown" : "rawKeyDown",
          ...key,
          text,
        }),
        // The user has long let go of all keys.
        session.send("Input.dispatchKeyEvent", { type: "keyUp", ...key, modifiers: 0 }),
      ]
    : [session.send("Input.insertText", { text })];
  // The page may end meanwhile.
  await Promise.allSettled(steps);
}
