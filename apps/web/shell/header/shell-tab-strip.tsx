import type { DesktopTabEntry } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { FileText, Plus } from "lucide-react";
import { useEffect, useRef } from "react";
import { useModalLayerOpen } from "../../shortcuts/index.ts";
import { getDesktopRuntime } from "../../state/index.ts";
import { IconButton, pageIcons } from "../../ui/index.ts";
import { usePushedValue } from "../use-pushed-value.ts";
import { confirmInShell } from "./shell-confirm-dialog.tsx";
import styles from "./shell-header.module.css";
import { ShellHeader } from "./shell-header.tsx";
import { getTabLabel } from "./tab-labels.ts";
import { useLoadingScreenShown, useShellLayout } from "./use-shell-layout.ts";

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
  const isBlocked = useModalLayerOpen();
  const isLoading = useLoadingScreenShown();

  const needsWindow = activeId === null || isLoading;
  useShellLayout(header, isBlocked ? "modal" : needsWindow ? "overlay" : "workspace");

  async function closeTabs(closed: readonly DesktopTabEntry[]): Promise<void> {
    if (isBlocked) return;
    const ids = closed.map(({ id }) => id);
    if ((await runtime.requestClose(ids)) === "done") return;
    const isOne = ids.length === 1;
    confirmInShell({
      title: isOne ? t("Close tab") : t("Close {1} tabs?", ids.length),
      children: t(
        "Unsaved changes in these tabs will be lost. Saved files and cloud saves are kept.",
      ),
      confirmText: isOne ? t("Close tab") : t("Close tabs"),
      isDanger: true,
      onConfirmClick: () => runtime.confirmClose(ids).catch(onError),
    });
  }
  const requestClose = (closed: readonly DesktopTabEntry[]) => closeTabs(closed).catch(onError);

  // The command is for the tab that is active when it comes.
  const runCommand = useRef<(command: "rename" | "close") => void>(() => {});
  useEffect(() => {
    runCommand.current = (command) => {
      const active = tabs.find(({ id }) => id === activeId);
      if (isBlocked || !active) return;
      if (command === "close") void requestClose([active]);
    };
  });
  useEffect(() => runtime.onTabCommand((command) => runCommand.current(command)), [runtime]);

  return (
    <>
      <ShellHeader
        ref={header}
        active={activeStatus}
        onWorkspaceAction={runtime.workspaceAction}
        inert={isBlocked}
      >
        {tabs.map((tab) => {
          const Icon = tab.viewKey ? pageIcons[tab.viewKey] : FileText;
          return (
            <button
              key={tab.id}
              type="button"
              className={styles.tab}
              aria-pressed={tab.id === activeId}
              onClick={() => runtime.selectWorkspace(tab.id).catch(onError)}
              onAuxClick={() => requestClose([tab])}
            >
              <Icon />
              {getTabLabel(tab) || t("Workspace")}
            </button>
          );
        })}
        <IconButton
          id="new-tab"
          variant="ghost"
          padding="medium"
          icon={Plus}
          tooltip={t("New tab")}
          tooltipDirection="bottom"
          onClick={() => runtime.newTab().catch(onError)}
        />
      </ShellHeader>
      {activeId === null && <div className={styles.noEditor} aria-hidden="true" />}
    </>
  );
}
