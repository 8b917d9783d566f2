import { AlertDialog } from "@base-ui/react/alert-dialog";
import { Dialog } from "@base-ui/react/dialog";

/*
 * Handles open the dialogs that every page has, from any code and without knowing the dialog.
 * A handle works while the root that it is bound to is mounted.
 */

/** The settings; the payload is the key of the setting to bring into view, or null. */
export const settingsDialogHandle = Dialog.createHandle<string | null>();
export const keyboardShortcutsDialogHandle = Dialog.createHandle();
export const changelogDialogHandle = Dialog.createHandle();
export const licensesDialogHandle = Dialog.createHandle();

/** The question before a saved workspace is deleted; the payload says what proves the right to it. */
export const deleteWorkspaceDialogHandle = AlertDialog.createHandle<{
  name: string;
  /** Tells workspaces apart that have no name of their own; null where the page shows only one. */
  regex: string | null;
  permalinkFragment: string;
  deleteCode: string | null;
  versions: { version: number; deleteCode: string }[];
}>();

/** The title and tags that a user gives a saved workspace for themselves; the payload is what it has. */
export const personalDetailsDialogHandle = Dialog.createHandle<{
  permalinkFragment: string;
  title: string | null;
  libraryTitle: string | null;
  tags: string[];
}>();

/** The debugger; `testId` is the position of a unit test, or null for the workspace's own input. */
export const regexDebuggerDialogHandle = Dialog.createHandle<{ testId: number | null }>();
/** The benchmark, of the same. */
export const benchmarkDialogHandle = Dialog.createHandle<{ testId: number | null }>();

/** The generator of programs that run the unit tests. */
export const unitTestCodeGeneratorDialogHandle = Dialog.createHandle<object>();
