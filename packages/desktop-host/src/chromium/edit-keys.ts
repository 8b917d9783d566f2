import type { ProtocolSession } from "./protocol.ts";

/** The edit commands that work only as the real keys: pages answer these keys in their own ways. */
const editKeys = {
  undo: { letter: "z", shift: false },
  redo: { letter: "z", shift: true },
  cut: { letter: "x", shift: false },
  copy: { letter: "c", shift: false },
  paste: { letter: "v", shift: false },
  selectAll: { letter: "a", shift: false },
} as const;

export type EditCommand = keyof typeof editKeys;

/** Presses the keys of an edit command in the page that the session belongs to. */
export function pressEditKey(session: ProtocolSession, command: EditCommand): void {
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
