import { SHORTCUT_GROUPS, type Shortcut, type ShortcutGroup } from "../../shortcuts/index.ts";

/** A command that works now, with all the keys that run it. */
export interface ShortcutHelpEntry {
  /** Translated. */
  description: string;
  group: ShortcutGroup;
  shortcuts: Shortcut[];
}

/** A shortcut that may be listed; without a description it only hides others of its name. */
export interface KnownShortcut {
  shortcut: Shortcut;
  description?: string;
  group?: ShortcutGroup;
}

/** Gathers shortcuts by what they do, in the order of the groups. Of one name the first one counts. */
export function toShortcutHelpEntries(known: readonly KnownShortcut[]): ShortcutHelpEntry[] {
  const names = new Set<string>();
  const entries = new Map<string, ShortcutHelpEntry>();
  for (const { shortcut, description, group = "general" } of known) {
    if (names.has(shortcut.name)) continue;
    names.add(shortcut.name);
    if (!description) continue;
    const entry = entries.get(description) ?? { description, group, shortcuts: [] };
    entry.shortcuts.push(shortcut);
    entries.set(description, entry);
  }
  const position = ({ group }: ShortcutHelpEntry) => SHORTCUT_GROUPS.indexOf(group);
  return [...entries.values()].sort((a, b) => position(a) - position(b));
}
