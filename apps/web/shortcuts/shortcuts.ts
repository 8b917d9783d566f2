import type { MenuShortcut } from "@sievelab/shared";
import type { KeyChord, Shortcut } from "./shortcut.ts";

type Keys = Omit<Shortcut, "name">;

/** The same keys on every system. */
function keys(chord: KeyChord): Keys {
  return { osx: chord, fallback: chord };
}

/** Cmd on macOS, Ctrl elsewhere. */
function command(chord: KeyChord): Keys {
  return { osx: { ...chord, metaKey: true }, fallback: { ...chord, ctrlKey: true } };
}

function inInputsToo(shortcut: Keys): Keys {
  return { ...shortcut, overrideInput: true };
}

function toolKey(letter: string): Keys {
  const code = `Key${letter.toUpperCase()}`;
  return inInputsToo(keys({ key: letter, code, altKey: true, shiftKey: true }));
}

function modeKey(digit: number): Keys {
  const key = { key: String(digit), code: `Digit${digit}` };
  return {
    osx: { ...key, ctrlKey: true, shiftKey: false },
    fallback: { ...key, altKey: true, shiftKey: true },
    overrideInput: true,
  };
}

const table = {
  previousTraceStep: command({ key: "ArrowLeft", shiftKey: false }),
  nextTraceStep: command({ key: "ArrowRight", shiftKey: false }),
  shiftLeftArrow: keys({ key: "ArrowLeft", shiftKey: true }),
  shiftRightArrow: keys({ key: "ArrowRight", shiftKey: true }),
  leftArrow: keys({ key: "ArrowLeft", shiftKey: false }),
  rightArrow: keys({ key: "ArrowRight", shiftKey: false }),
  upArrow: keys({ key: "ArrowUp", shiftKey: false }),
  downArrow: keys({ key: "ArrowDown", shiftKey: false }),
  // Keyboards differ in whether these need Shift.
  diagramZoomIn: keys({ key: "+" }),
  diagramZoomInEqual: keys({ key: "=" }),
  diagramZoomOut: keys({ key: "-" }),
  diagramFit: keys({ key: "0" }),
  showSettings: inInputsToo(command({ key: ",", code: "Comma", shiftKey: true })),
  // Keyboards differ in whether a question mark needs Shift.
  showShortcuts: keys({ key: "?" }),
  showDebugger: toolKey("d"),
  formatRegex: toolKey("f"),
  findInText: inInputsToo(command({ key: "f", shiftKey: false })),
  showCodeGen: toolKey("g"),
  showExportMatches: toolKey("e"),
  switchToMatch: modeKey(1),
  switchToSubst: modeKey(2),
  switchToList: modeKey(3),
  switchToUnitTests: modeKey(4),
  runTextPipeline: inInputsToo(command({ key: "Enter", shiftKey: false })),
  runUnitTests: inInputsToo(command({ key: "Enter", shiftKey: false })),
  addUnitTest: inInputsToo(command({ key: "Enter", shiftKey: true })),
  showCompletions: keys({ key: " ", ctrlKey: true, shiftKey: false }),
  escape: inInputsToo(keys({ key: "Escape", shiftKey: false })),
  renameTab: inInputsToo(keys({ key: "F2", shiftKey: false })),
  showRegexConverter: toolKey("c"),
  showBenchmarkRegex: toolKey("b"),
};

/** The shortcuts of the pages, by name; those of the native menus are in `@sievelab/shared`. */
export const shortcuts = Object.fromEntries(
  Object.entries(table).map(([name, shortcut]) => [name, { name, ...shortcut }]),
) as Record<keyof typeof table, Shortcut>;

/** What the page can be asked to do, by the name of the shortcut that does it. */
export type CommandName = keyof typeof table | MenuShortcut["name"];

/** The groups of the list of shortcuts, in its order. */
export const SHORTCUT_GROUPS = [
  "graph",
  "trace",
  "summaries",
  "text-editing",
  "regex-input",
  "editor-views",
  "workspace",
  "tabs",
  "unit-tests",
  "pipeline",
  "tools",
  "general",
] as const;

export type ShortcutGroup = (typeof SHORTCUT_GROUPS)[number];
