import { t } from "@sievelab/translations";
import {
  ArrowBigUp,
  ArrowDown,
  ArrowLeft,
  ArrowRight,
  ArrowRightToLine,
  ArrowUp,
  ChevronUp,
  Command,
  CornerDownLeft,
  Delete,
  Option,
  Space,
} from "lucide-react";
import type { IconComponent } from "../icons/icon.ts";
import type { UiEnvironment } from "../ui-environment.tsx";

/** The keys of a shortcut on one platform, by the names of keyboard events. */
export interface KeyChord {
  key: string;
  ctrlKey?: boolean;
  altKey?: boolean;
  shiftKey?: boolean;
  metaKey?: boolean;
}

/** What a control needs to know of a shortcut to show its keys. */
export interface ShortcutChords {
  /** The keys on macOS. */
  osx: KeyChord;
  /** The keys on every other system. */
  fallback: KeyChord;
}

type Platform = UiEnvironment["platform"];

/** How one key is shown and read out. */
interface KeyLabel {
  text: string;
  label: string;
  icon?: IconComponent;
  /** Most icons fill their square; a few need another cut-out and stroke to match the letters. */
  iconProps?: { viewBox: string; strokeWidth: number };
}

const sharedKeys: Record<string, KeyLabel> = {
  ArrowLeft: { text: "←", label: "Left arrow", icon: ArrowLeft },
  ArrowRight: { text: "→", label: "Right arrow", icon: ArrowRight },
  ArrowUp: { text: "↑", label: "Up arrow", icon: ArrowUp },
  ArrowDown: { text: "↓", label: "Down arrow", icon: ArrowDown },
  Escape: { text: "Esc", label: "Escape" },
  Tab: { text: "Tab", label: "Tab", icon: ArrowRightToLine },
  Backspace: { text: "Backspace", label: "Backspace", icon: Delete },
  Enter: { text: "Enter", label: "Enter", icon: CornerDownLeft },
  Shift: {
    text: "Shift",
    label: "Shift",
    icon: ArrowBigUp,
    iconProps: { viewBox: "3 2.5 18 18", strokeWidth: 1.5 },
  },
  " ": { text: "Space", label: "Space", icon: Space },
  "+": { text: "+", label: "+" },
};

const modifierKeys: Record<Platform, Record<string, KeyLabel>> = {
  OSX: {
    Control: { text: "⌃", label: "Control", icon: ChevronUp },
    Alt: { text: "⌥", label: "Option", icon: Option },
    Meta: { text: "⌘", label: "Command", icon: Command },
  },
  WINDOWS: {
    Control: {
      get text() {
        return t("Ctrl");
      },
      label: "Control",
    },
    Alt: { text: "Alt", label: "Alt" },
  },
};

/** `aria-keyshortcuts` separates keys by "+" and lists by blanks, so these two keys need a name. */
const ariaKeys: Record<string, string> = { " ": "Space", "+": "Plus" };

function getKeyNames(shortcut: ShortcutChords, platform: Platform): string[] {
  const isMac = platform === "OSX";
  const chord = isMac ? shortcut.osx : shortcut.fallback;
  return [
    chord.ctrlKey && "Control",
    isMac && chord.altKey && "Alt",
    chord.shiftKey && "Shift",
    chord.metaKey && "Meta",
    !isMac && chord.altKey && "Alt",
    chord.key,
  ].filter((name) => typeof name === "string");
}

/** The keys of a shortcut in the order in which people of the platform write them. */
export function getKeyLabels(shortcut: ShortcutChords, platform: Platform): KeyLabel[] {
  return getKeyNames(shortcut, platform).map(
    (name) =>
      modifierKeys[platform][name] ??
      sharedKeys[name] ?? { text: name.toUpperCase(), label: name.toUpperCase() },
  );
}

/** The value of `aria-keyshortcuts` for a shortcut, such as "Control+Enter". */
export function formatAriaKeyShortcuts(shortcut: ShortcutChords, platform: Platform): string {
  return getKeyNames(shortcut, platform)
    .map((name) => ariaKeys[name] ?? name)
    .join("+");
}
