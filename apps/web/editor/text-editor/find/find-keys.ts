import { closeSearchPanel, openSearchPanel } from "@codemirror/search";
import type { Command, KeyBinding } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { type Shortcut, shortcuts } from "../../../shortcuts/index.ts";
import { goToNextPlace, goToPreviousPlace } from "./go-to-place.ts";

/** A key of the text editors' search, for the editor and for the list of shortcuts. */
export interface FindKeyBinding {
  key: string;
  command: Command;
  shortcut: Shortcut;
  /** Translated. */
  description: string;
}

function functionKey(name: string, key: string, shiftKey: boolean): Shortcut {
  return { name, osx: { key, shiftKey }, fallback: { key, shiftKey } };
}

function commandKey(name: string, key: string, shiftKey: boolean): Shortcut {
  return {
    name,
    osx: { key, metaKey: true, shiftKey },
    fallback: { key, ctrlKey: true, shiftKey },
  };
}

/** The keys that search in an editor, and go on searching in its find panel. */
export function getFindKeyBindings(): FindKeyBinding[] {
  const next = { command: goToNextPlace, description: t("Find the next result in text") };
  const previous = {
    command: goToPreviousPlace,
    description: t("Find the previous result in text"),
  };
  return [
    {
      key: "Mod-f",
      command: openSearchPanel,
      shortcut: shortcuts.findInText,
      description: t("Find in a focused text input or output"),
    },
    { key: "Mod-g", shortcut: commandKey("findNextInText", "g", false), ...next },
    { key: "Mod-Shift-g", shortcut: commandKey("findPreviousInText", "g", true), ...previous },
    { key: "F3", shortcut: functionKey("findNextInTextF3", "F3", false), ...next },
    { key: "Shift-F3", shortcut: functionKey("findPreviousInTextF3", "F3", true), ...previous },
  ];
}

/** The keys of the find field, shown at the buttons that do the same. */
export const findNextResult = functionKey("findNextResult", "Enter", false);
export const findPreviousResult = functionKey("findPreviousResult", "Enter", true);

/** All keys of the search, in the editor and in its find panel. */
export function createFindKeymap(): KeyBinding[] {
  const everywhere = "editor search-panel";
  return [
    ...getFindKeyBindings().map(({ key, command }) => ({
      key,
      run: command,
      scope: everywhere,
      preventDefault: true,
    })),
    {
      key: "Enter",
      run: goToNextPlace,
      shift: goToPreviousPlace,
      scope: "search-panel",
      preventDefault: true,
    },
    { key: "Escape", run: closeSearchPanel, scope: everywhere },
  ];
}
