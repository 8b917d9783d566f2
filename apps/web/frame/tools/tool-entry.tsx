import { type TextKey, t } from "@sievelab/translations";
import { useLayoutEffect, useRef } from "react";
import { flushSync } from "react-dom";
import { appEvents, showToast, useNewFeatureIndicator } from "../../page/index.ts";
import { ShortcutHint, useShortcuts } from "../../shortcuts/index.ts";
import { type CapabilityState, useEditorCapability } from "../../store/index.ts";
import { IconButton, NavButton, NewIndicator } from "../../ui/index.ts";
import { usePanelLayout } from "../layout/panel-layout.ts";
import type { EditorTool } from "./editor-tool.tsx";

/** Gives the function that opens the tool, or says why it cannot be used. */
function useOpenTool({ open }: EditorTool, state: CapabilityState): () => void {
  const { closeDrawer } = usePanelLayout().left;
  const latestState = useRef(state);
  useLayoutEffect(() => {
    latestState.current = state;
  }, [state]);
  return () => {
    // What the tool lacks may have been typed a moment ago.
    flushSync(() => appEvents.emit("flush:state"));
    const { message } = latestState.current;
    if (message !== "") {
      showToast(message, { type: "warning" });
      return;
    }
    closeDrawer();
    open();
  };
}

/** Holds a tool's dialog and binds its keys, whether or not the navigation is in view. */
export function ToolHost({ tool }: { tool: EditorTool }) {
  const { keys, capability, dialog } = tool;
  const state = useEditorCapability(capability);
  const openTool = useOpenTool(tool, state);
  useShortcuts(
    () =>
      keys
        ? [
            {
              shortcut: keys.shortcut,
              description: t(keys.description),
              group: keys.group ?? "tools",
              handler: openTool,
            },
          ]
        : [],
    [tool],
    { enabled: state.status !== "hidden" },
  );
  return dialog;
}

/** A button that opens a tool from the section of the details panel to which it belongs. */
export function ToolButton({ tool, label = tool.label }: { tool: EditorTool; label?: TextKey }) {
  const { status, message } = useEditorCapability(tool.capability);
  const { closeDrawer } = usePanelLayout().right;
  if (status === "hidden") return null;
  return (
    <IconButton
      variant="ghost"
      icon={tool.icon}
      tooltip={message || t(label)}
      shortcut={tool.keys?.shortcut}
      aria-label={t(label)}
      aria-haspopup="dialog"
      disabled={status === "disabled"}
      onClick={() => {
        closeDrawer();
        tool.open();
      }}
    />
  );
}

/** The entry of a tool in the navigation. */
export function ToolEntry({ tool }: { tool: EditorTool }) {
  const { icon: Icon, label, keys, capability, newFeature } = tool;
  const state = useEditorCapability(capability);
  const openTool = useOpenTool(tool, state);
  const { isVisible: isNew } = useNewFeatureIndicator({ id: newFeature });
  if (state.status === "hidden") return null;
  const newMark = <NewIndicator visible={isNew} variant="badge" />;
  return (
    <NavButton
      icon={<Icon />}
      aria-haspopup="dialog"
      disabled={state.status === "disabled"}
      disabledTooltip={state.message}
      endAdornment={
        keys ? (
          <ShortcutHint shortcut={keys.shortcut} reveal="modifier">
            {newMark}
          </ShortcutHint>
        ) : (
          newMark
        )
      }
      onClick={openTool}
    >
      {t(label)}
    </NavButton>
  );
}
