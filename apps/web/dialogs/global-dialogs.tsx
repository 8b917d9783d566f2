import { PersonalDetailsDialog } from "../account/index.ts";
import { ChangelogDialog } from "./changelog/changelog-dialog.tsx";
import { DeleteWorkspaceDialog } from "./delete-workspace/delete-workspace-dialog.tsx";
import { SettingsDialog } from "./settings/settings-dialog.tsx";
import { KeyboardShortcutsDialog } from "./shortcut-help/keyboard-shortcuts-dialog.tsx";

/** The dialogs that every editor page has, opened by their handles from anywhere. */
export function GlobalDialogs() {
  return (
    <>
      <SettingsDialog />
      <KeyboardShortcutsDialog />
      <ChangelogDialog />
      <PersonalDetailsDialog />
      <DeleteWorkspaceDialog />
    </>
  );
}
