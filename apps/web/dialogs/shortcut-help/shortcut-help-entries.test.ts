import { expect, test } from "vitest";
import { type KnownShortcut, toShortcutHelpEntries } from "./shortcut-help-entries.ts";

function known(name: string, description?: string, group?: KnownShortcut["group"]): KnownShortcut {
  return { shortcut: { name, osx: { key: "a" }, fallback: { key: "a" } }, description, group };
}

test("shortcuts are listed once, by what they do and in the order of the groups", () => {
  const entries = toShortcutHelpEntries([
    known("settings", "Settings"),
    known("next", "Next", "trace"),
    known("hidden"),
    known("hidden", "What is behind the dialog"),
    known("next", "Next of the page behind", "graph"),
    known("nextToo", "Next", "graph"),
    known("run", "Run", "pipeline"),
  ]);
  expect(
    entries.map(({ description, group, shortcuts }) => [
      group,
      description,
      ...shortcuts.map(({ name }) => name),
    ]),
  ).toEqual([
    ["trace", "Next", "next", "nextToo"],
    ["pipeline", "Run", "run"],
    ["general", "Settings", "settings"],
  ]);
});
