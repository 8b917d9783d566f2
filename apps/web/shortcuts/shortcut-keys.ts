import { useEffect } from "react";
import { selectKeyboardShortcutsDisabled, useAppSelector } from "../store/index.ts";
import { type KeyPress, matchesKeyPress } from "./key-press.ts";
import { dispatchShortcut } from "./shortcut-registry.ts";

/** A key event of the document or of a component. */
interface ShortcutKeyEvent extends KeyPress {
  readonly target: EventTarget | null;
  readonly defaultPrevented: boolean;
  preventDefault(): void;
  stopPropagation(): void;
  /** Keeps a menu or dialog from acting on the key; only events of such components have it. */
  preventBaseUIHandler?(): void;
}

const textFields = "input, textarea, .cm-content";
/** Can have the focus, and prevents what every key would do to it, whatever the key is. */
const disabledControls = "[aria-disabled='true']";

function handleKeyDown(event: ShortcutKeyEvent): void {
  const isOn = (selector: string) =>
    event.target instanceof Element && event.target.matches(selector);
  if (event.defaultPrevented && !isOn(disabledControls)) return;
  // Opens it, and with Ctrl in a tab of its own.
  if (event.key === "Enter" && isOn("a[href]")) return;
  const isTyping = isOn(textFields);
  dispatchShortcut(
    (shortcut) => matchesKeyPress(shortcut, event, isTyping),
    () => {
      event.preventDefault();
      event.stopPropagation();
      event.preventBaseUIHandler?.();
    },
  );
}

function ignoreKey(): void {}

/** Gives the function that runs shortcuts for the key events handed to it. */
export function useShortcutKeyHandler(): (event: ShortcutKeyEvent) => void {
  return useAppSelector(selectKeyboardShortcutsDisabled) ? ignoreKey : handleKeyDown;
}

/** Runs shortcuts wherever in the page a key is pressed; each page has one. */
export function GlobalShortcutListener() {
  const handler = useShortcutKeyHandler();
  useEffect(() => {
    document.addEventListener("keydown", handler);
    return () => document.removeEventListener("keydown", handler);
  }, [handler]);
  return null;
}
