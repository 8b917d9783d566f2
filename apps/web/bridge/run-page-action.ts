import { findNext, findPrevious, openSearchPanel } from "@codemirror/search";
import type { PageAction } from "@sievelab/schemas";
import { SAVE_WORKSPACE, TOGGLE_SIDEBAR, UPDATE_WORKSPACE } from "@sievelab/shared";
import { getDesktopRuntime } from "../page/index.ts";
import { dispatchShortcut, shortcuts } from "../shortcuts/index.ts";
import { getFlushedState } from "../store/index.ts";
import { changelogDialogHandle } from "../ui/index.ts";
import type { DesktopEditorBridge } from "./desktop-editor-bridge.ts";
import { selectFileContent } from "./draft-content.ts";

/** Does what the keys of a shortcut do; nothing while no part of the page has bound them. */
function press({ name }: { name: string }): () => void {
  return () => dispatchShortcut((shortcut) => shortcut.name === name);
}

const actions: Record<PageAction, (bridge: DesktopEditorBridge) => void | Promise<void>> = {
  save: press(SAVE_WORKSPACE),
  "save-as": press(UPDATE_WORKSPACE),
  async export({ status, store }) {
    if (!status.canExport) return;
    await getDesktopRuntime().exportWorkspace(selectFileContent(getFlushedState(store)));
  },
  find: (bridge) => bridge.runSearch(openSearchPanel),
  "find-next": (bridge) => bridge.runSearch(findNext),
  "find-previous": (bridge) => bridge.runSearch(findPrevious),
  "show-settings": press(shortcuts.showSettings),
  "show-shortcuts": press(shortcuts.showShortcuts),
  "show-changelog": () => changelogDialogHandle.open(null),
  "toggle-left": press(TOGGLE_SIDEBAR.left),
  "toggle-right": press(TOGGLE_SIDEBAR.right),
};

/** Carries out what a menu or the window's header asks of the page. */
export async function runPageAction(
  bridge: DesktopEditorBridge,
  action: PageAction,
): Promise<void> {
  await actions[action](bridge);
}
