import { type ReactNode, useSyncExternalStore } from "react";
import { selectKeyboardShortcutsDisabled, useAppSelector } from "../store/index.ts";
import { ShortcutKeys } from "../ui/index.ts";
import { modifierHeld } from "./modifier-watch.ts";
import type { Shortcut } from "./shortcut.ts";

interface ShortcutHintProps {
  shortcut: Shortcut;
  /** Shows the keys always, or only while the user holds a modifier. */
  reveal?: "always" | "modifier";
  disabled?: boolean;
  className?: string;
  /** Stands there while the keys are not shown. */
  children?: ReactNode;
}

const subscribeToNothing = () => () => {};

/** The keys of a shortcut beside the control that does the same. */
export function ShortcutHint({
  shortcut,
  reveal = "always",
  disabled = false,
  className,
  children,
}: ShortcutHintProps) {
  const isEnabled = !useAppSelector(selectKeyboardShortcutsDisabled) && !disabled;
  const waitsForModifier = isEnabled && reveal === "modifier";
  const isModifierHeld = useSyncExternalStore(
    waitsForModifier ? modifierHeld.subscribe : subscribeToNothing,
    modifierHeld.get,
  );
  if (!isEnabled || (waitsForModifier && !isModifierHeld)) return children;
  return (
    <span aria-hidden="true" className={className}>
      <ShortcutKeys shortcut={shortcut} keycaps />
    </span>
  );
}
