import { getErrorMessage } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { type ReactNode, useEffect, useMemo } from "react";
import type { DataRouter } from "react-router";
import { getDesktopRuntime, showToast, tellOfDownloads, tellOfSaving } from "../page/index.ts";
import { shortcuts, useShortcuts } from "../shortcuts/index.ts";
import type { AppStore } from "../store/index.ts";
import { DesktopEditorBridge } from "./desktop-editor-bridge.ts";
import { startDraftCheckpoints } from "./draft-checkpoints.ts";
import { runPageAction } from "./run-page-action.ts";

function reportError(error: unknown): void {
  showToast(getErrorMessage(error), { type: "error" });
}

interface DesktopEditorBridgeProviderProps {
  store: AppStore;
  router: DataRouter;
  children: ReactNode;
}

/** Connects an editor page with the shell for as long as it is shown. */
export function DesktopEditorBridgeProvider({
  store,
  router,
  children,
}: DesktopEditorBridgeProviderProps) {
  // The children look for it while they are first drawn.
  const bridge = useMemo(() => {
    window.desktopEditor = new DesktopEditorBridge(store, router);
    return window.desktopEditor;
  }, [store, router]);

  // From where there is nothing to search, such as the pattern, the key leads to a text, as the menu does.
  useShortcuts(
    () => [
      {
        shortcut: shortcuts.findInText,
        description: t("Find in a focused text input or output"),
        group: "text-editing",
        handler: () => void runPageAction(bridge, "find"),
      },
    ],
    [bridge],
  );

  useEffect(() => {
    const runtime = getDesktopRuntime();
    const stops = [
      runtime.onShellError(reportError),
      tellOfDownloads(),
      tellOfSaving(),
      startDraftCheckpoints(bridge),
      bridge.observe(),
      runtime.onNavigate((address) => {
        const { pathname, search, hash } = new URL(address);
        void router.navigate({ pathname, search, hash });
      }),
      runtime.onWorkspaceAction((action) => {
        runPageAction(bridge, action).catch(reportError);
      }),
      runtime.onEditHistory(bridge.editHistory),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [bridge, router]);

  return children;
}
