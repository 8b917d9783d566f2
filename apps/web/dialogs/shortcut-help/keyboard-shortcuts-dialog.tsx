import { t } from "@sievelab/translations";
import { useState } from "react";
import { keyboardShortcutsDialogHandle } from "../../connections/index.ts";
import { getFindKeyBindings, getLineEditingShortcuts } from "../../editor/text-editor/index.ts";
import {
  getActiveShortcutBindings,
  hasExclusiveShortcutScope,
  shortcuts,
  useShortcuts,
} from "../../shortcuts/index.ts";
import { type RootState, useAppStore } from "../../store/index.ts";
import { LazyPayloadDialog } from "../../ui/index.ts";
import {
  type KnownShortcut,
  type ShortcutHelpEntry,
  toShortcutHelpEntries,
} from "./shortcut-help-entries.ts";

const loadPopup = async () =>
  (await import("./keyboard-shortcuts-popup.tsx")).KeyboardShortcutsPopup;

/** Collects the shortcuts that work at this moment, those of the page and those of its editors. */
function findWorkingShortcuts({ settings, config }: RootState): KnownShortcut[] {
  const editorShortcuts = [...getLineEditingShortcuts(), ...getFindKeyBindings()];
  const hasSuggestions =
    settings.intellisenseEnabled && !config.isEmbedded && !hasExclusiveShortcutScope();
  const completions: KnownShortcut = {
    shortcut: shortcuts.showCompletions,
    description: t("Show autocomplete suggestions in a regex field"),
    group: "regex-input",
  };
  return [
    ...getActiveShortcutBindings(),
    ...editorShortcuts.map(({ shortcut, description }) => ({
      shortcut,
      description,
      group: "text-editing" as const,
    })),
    ...(hasSuggestions ? [completions] : []),
  ];
}

/** Holds the list of shortcuts, which "?" opens. */
export function KeyboardShortcutsDialog() {
  const store = useAppStore();
  const [entries, setEntries] = useState<ShortcutHelpEntry[]>([]);
  useShortcuts(
    () => [
      {
        shortcut: shortcuts.showShortcuts,
        description: t("Keyboard Shortcuts"),
        handler: () => keyboardShortcutsDialogHandle.open(null),
      },
    ],
    [],
    { mode: "global" },
  );
  return (
    <LazyPayloadDialog
      handle={keyboardShortcutsDialogHandle}
      loadPopup={loadPopup}
      getPopupProps={() => ({ entries })}
      onOpenChange={(isOpen) => {
        // Before the dialog itself hides the shortcuts behind it.
        if (isOpen) setEntries(toShortcutHelpEntries(findWorkingShortcuts(store.getState())));
      }}
    />
  );
}
