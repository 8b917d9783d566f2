import type { TextKey } from "@sievelab/translations";
import type { ReactElement } from "react";
import {
  appEvents,
  type NewFeature,
  trackEvent,
  useNewFeatureIndicator,
} from "../../page/index.ts";
import type { Shortcut, ShortcutGroup } from "../../shortcuts/index.ts";
import type { EditorCapability } from "../../store/index.ts";
import { type IconComponent, LazyDialog, type LazyDialogProps } from "../../ui/index.ts";

interface ToolDescription {
  /** Decides where the tool is offered, and what it lacks. */
  capability: EditorCapability;
  icon: IconComponent;
  /** In English, as the description of the keys; translated where it is shown. */
  label: TextKey;
  /** Listed with the keys of the tools, unless they belong elsewhere. */
  keys?: { shortcut: Shortcut; description: TextKey; group?: ShortcutGroup };
  /** The navigation marks the tool as new until it has been opened once. */
  newFeature?: NewFeature;
}

/** A tool of the editor. It has an entry in the navigation, and keys that do the same. */
export interface EditorTool extends ToolDescription {
  open: () => void;
  /** Holds what the tool opens. Every editor page has it, since panels open tools too. */
  dialog: ReactElement;
}

type ToolDialogProps<Props extends object> = ToolDescription &
  Required<Pick<LazyDialogProps<Props>, "handle" | "loadPopup">> &
  Pick<LazyDialogProps<Props>, "popupProps">;

function ToolDialog<Props extends object>({
  capability,
  newFeature,
  handle,
  loadPopup,
  popupProps,
}: ToolDialogProps<Props>) {
  const { markSeen } = useNewFeatureIndicator({ id: newFeature });
  return (
    <LazyDialog
      handle={handle}
      loadPopup={loadPopup}
      popupProps={popupProps}
      onOpenChange={(isOpen) => {
        if (!isOpen) return;
        // The tool works on what was typed last.
        appEvents.emit("flush:state");
        markSeen();
        trackEvent("tool.opened", { tool: capability });
      }}
    />
  );
}

/** Makes a tool of a dialog, whose code is fetched when it is first opened. */
export function createDialogTool<Props extends object>(props: ToolDialogProps<Props>): EditorTool {
  const { handle, popupProps } = props;
  // What an earlier opening brought along would still be there.
  const open = () => (popupProps ? handle.openWithPayload(popupProps) : handle.open(null));
  return { ...props, open, dialog: <ToolDialog {...props} /> };
}
