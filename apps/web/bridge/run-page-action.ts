/*
 * Turns the name of a page action into its effect by looking it up in one table. Most entries run
 * a shortcut command or open a dialog, the find entries go through the bridge to one of its
 * registered editors, and the export hands the file content to the shell.
 */
import { openSearchPanel } from "@codemirror/search";
import { type EditorView, runScopeHandlers } from "@codemirror/view";
import type { PageAction } from "@sievelab/schemas";
import { changelogDialogHandle } from "../connections/index.ts";
import { getDesktopRuntime } from "../page/index.ts";
import { runCommand } from "../shortcuts/index.ts";
import { getFlushedState } from "../store/index.ts";
import type { DesktopEditorBridge } from "./desktop-editor-bridge.ts";
import { selectFileContent } from "./draft-content.ts";

/** Does what the editor's own key does. */
const findAgain = (shiftKey: boolean) => (view: EditorView) =>
  runScopeHandlers(view, new KeyboardEvent("keydown", { key: "F3", shiftKey }), "editor");

/**
 * The record type demands an entry for every `PageAction`, so a new action does not compile until
 * it is handled here.
 */
const actions: Record<PageAction, (bridge: DesktopEditorBridge) => void | Promise<void>> = {
  save: () => runCommand("saveWorkspace"),
  "save-as": () => runCommand("updateWorkspace"),
  // `status` is a getter, worked out afresh for this call: without a current workspace, or under a
  // modal layer, nothing is exported.
  async export({ status, store }) {
    if (!status.canExport) return;
    await getDesktopRuntime().exportWorkspace(selectFileContent(getFlushedState(store)));
  },
  find: (bridge) => bridge.runSearch(openSearchPanel),
  "find-next": (bridge) => bridge.runSearch(findAgain(false)),
  "find-previous": (bridge) => bridge.runSearch(findAgain(true)),
  "show-settings": () => runCommand("showSettings"),
  "show-shortcuts": () => runCommand("showShortcuts"),
  "show-changelog": () => changelogDialogHandle.open(null),
  "toggle-left": () => runCommand("toggleLeftSidebar"),
  "toggle-right": () => runCommand("toggleRightSidebar"),
};

/** Carries out what a menu or the window's header asks of the page. */
export async function runPageAction(
  bridge: DesktopEditorBridge,
  action: PageAction,
): Promise<void> {
  // Awaited so that a failed export rejects the caller's promise.
  await actions[action](bridge);
}
