/*
 * Draws the tabs of the window from the model that the runtime pushes, and passes what the user
 * does with them back to the runtime, whose refusals go to onError. Beside the model it keeps a
 * drag, an open menu, the tab being renamed and the tabs about to close, and from these works out
 * the layer that the shell is told. Closing takes two steps: the runtime is asked first, and
 * unless it answers "done" the user has to confirm. Commands pushed by the runtime end in the same
 * rename and close paths as the tab strip's own requests.
 */
import type { DesktopTabEntry, TabCommand } from "@sievelab/schemas";
import { type EditorMode, MAX_TAB_NAME_LENGTH } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import { FileText, Plus } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { RenameDialog, TabStrip, type TabStripItem } from "../../frame/index.ts";
import { getDesktopRuntime, getEditorModeLabel, usePushedValue } from "../../page/index.ts";
import { useModalLayerOpen } from "../../shortcuts/index.ts";
import { IconButton, pageIcons } from "../../ui/index.ts";
import { confirmInShell } from "./shell-confirm-dialog.tsx";
import styles from "./shell-header.module.css";
import { ShellHeader } from "./shell-header.tsx";
import { ClosableTabsContext, TabCloseMenuItems } from "./tab-close-menu-items.tsx";
import { useFocusReturn } from "./use-focus-return.ts";
import { useLoadingScreenShown, useShellLayout } from "./use-shell-layout.ts";
import { useTabMenus } from "./use-tab-menus.ts";

interface ShellTabStripProps {
  /** Hears of every request that the shell refuses. */
  onError: (error: unknown) => void;
}

/** The header of the window with the tabs of all open workspaces. */
export function ShellTabStrip({ onError }: ShellTabStripProps) {
  const runtime = getDesktopRuntime();
  const { tabs, activeId, activeStatus } = usePushedValue(
    runtime.onTabModel,
    runtime.bootstrap.model,
  );
  const header = useRef<HTMLElement>(null);
  const { openMenuKey, getMenuProps } = useTabMenus();
  const [isDragging, setIsDragging] = useState(false);
  const [renamedKey, setRenamedKey] = useState<string | null>(null);
  const [closingIds, setClosingIds] = useState<readonly string[]>([]);
  const isBlocked = useModalLayerOpen();
  const isLoading = useLoadingScreenShown();

  // Looked up among the present tabs, so that a key left over from a tab that has gone doesn't
  // hold the overlay.
  const isMenuOpen = tabs.some(({ id }) => id === openMenuKey);
  // This page comes to the front when no tab is left. Going back for that moment would confuse the
  // browser, which then keeps the pointer from it.
  const isEmpty = activeId === null || tabs.every(({ id }) => closingIds.includes(id));
  // The order decides: a modal layer beats all, then a menu or drag, then the empty or loading
  // window. With tabs a and b, closing both gives "loading", closing a alone stays "workspace",
  // and an open menu makes either "overlay".
  const layer =
    isMenuOpen || isDragging ? "overlay" : isEmpty || isLoading ? "loading" : "workspace";
  useShellLayout(header, isBlocked ? "modal" : layer);

  useFocusReturn();

  async function closeTabs(ids: readonly string[]): Promise<void> {
    if (isBlocked) return;
    if ((await runtime.requestClose(ids)) === "done") return;
    const isOne = ids.length === 1;
    confirmInShell({
      title: isOne ? t("Close tab") : t("Close {1} tabs?", ids.length),
      children: t(
        "Unsaved changes in these tabs will be lost. Saved files and cloud saves are kept.",
      ),
      confirmText: isOne ? t("Close tab") : t("Close tabs"),
      isDanger: true,
      onConfirmClick() {
        // Set before the runtime is asked, so that the layer changes while the tabs are still in
        // the model. It is cleared after a refusal too, or tabs that stayed open would go on
        // counting as closed.
        setClosingIds(ids);
        runtime
          .confirmClose(ids)
          .catch(onError)
          .finally(() => setClosingIds([]));
      },
    });
  }
  const requestClose = (ids: readonly string[]) =>
    closeTabs(ids).catch((error) => {
      onError(error);
      runtime.returnFocus();
    });

  const runCommand = useRef<(command: TabCommand, id: string) => void>(() => {});
  useEffect(() => {
    // Renewed after every render, as the subscription below outlives many of them: it would
    // otherwise keep the isBlocked and the requestClose of the first one.
    runCommand.current = (command, id) => {
      if (isBlocked) return;
      if (command === "rename") setRenamedKey(id);
      else void requestClose([id]);
    };
  });
  useEffect(() => {
    // The command is for the tab that is active when it comes, which may not be drawn yet.
    let active: string | null = null;
    const stopFollowing = runtime.onTabModel((model) => {
      active = model.activeId;
    });
    const stopListening = runtime.onTabCommand((command) => {
      // A command is dropped while no tab is active, and also before the first model has reached
      // this effect.
      if (active !== null) runCommand.current(command, active);
    });
    return () => {
      stopFollowing();
      stopListening();
    };
  }, [runtime]);

  const select = (key: string) => runtime.selectWorkspace(key).catch(onError);
  const items = tabs.map((tab): TabStripItem => {
    const label = getTabLabel(tab);
    // A tab that is both navigating and loading shows as "navigating".
    const status = tab.isNavigating ? "navigating" : tab.isLoading ? "running" : "idle";
    return {
      key: tab.id,
      customName: tab.customName ?? null,
      label,
      name: label || t("Workspace"),
      status,
      icon: tab.viewKey ? pageIcons[tab.viewKey] : FileText,
      CloseMenuItems: TabCloseMenuItems,
    };
  });

  return (
    <ClosableTabsContext value={{ tabs, onCloseTabs: requestClose }}>
      <ShellHeader
        ref={header}
        active={activeStatus}
        onWorkspaceAction={runtime.workspaceAction}
        inert={isBlocked}
      >
        <TabStrip
          variant="header"
          className={styles.tabs}
          label={t("Workspaces")}
          items={items}
          selectedKey={activeId}
          canEdit
          getMenuProps={getMenuProps}
          onDraggingChange={setIsDragging}
          onSelect={select}
          onSelectAgain={select}
          onRenameRequest={({ key }) => {
            if (!isBlocked) setRenamedKey(key);
          }}
          onDeleteRequest={({ key }) => requestClose([key])}
          onReorder={
            isBlocked ? undefined : (keys) => runtime.reorderWorkspaces(keys).catch(onError)
          }
          actions={
            <IconButton
              id="new-tab"
              variant="ghost"
              padding="medium"
              icon={Plus}
              tooltip={t("New tab")}
              tooltipDirection="bottom"
              onClick={() => runtime.newTab().catch(onError)}
            />
          }
        />
      </ShellHeader>
      {activeId === null && <div className={styles.noEditor} aria-hidden="true" />}
      <RenameDialog
        item={items.find(({ key }) => key === renamedKey) ?? null}
        maxLength={MAX_TAB_NAME_LENGTH}
        onRenameEnd={(key, name) => {
          // A null name ends the dialog without a change. The dialog closes in either case,
          // without waiting for the runtime's answer.
          if (name !== null) runtime.renameWorkspace(key, name).catch(onError);
          setRenamedKey(null);
        }}
      />
    </ClosableTabsContext>
  );
}

type ViewKey = NonNullable<DesktopTabEntry["viewKey"]>;

/**
 * The record must have an entry for each view key that is no editor mode, so a new page without a
 * label fails the type check.
 */
const pageLabels: Record<Exclude<ViewKey, EditorMode>, TextKey> = {
  regex: "Editor",
  library: "Library",
  quiz: "Quiz",
  account: "Account",
};

function isPage(viewKey: ViewKey): viewKey is keyof typeof pageLabels {
  // Looks at own keys alone, and narrows the type: what is not found here must be an editor mode.
  return Object.hasOwn(pageLabels, viewKey);
}

/** What a tab without a name is called: by its page, or "" while it was never opened. */
function getTabLabel({ customName, documentTitle, viewKey }: DesktopTabEntry): string {
  // A null custom name falls through to the title, but an empty one counts as a name. With neither
  // name nor title, "quiz" gives the translated "Quiz".
  const name = customName ?? documentTitle;
  if (name !== undefined) return name;
  if (viewKey === undefined) return "";
  if (viewKey === null) return t("Page not found");
  return isPage(viewKey) ? t(pageLabels[viewKey]) : getEditorModeLabel(viewKey);
}
