/*
 * Opens the debugger dialog through its shared handle, so the button keeps no dialog state of its
 * own.
 */
import { t } from "@sievelab/translations";
import { Bug } from "lucide-react";
import { regexDebuggerDialogHandle } from "../dialogs/page-dialogs.ts";
import { IconButton } from "./icon-button.tsx";

/**
 * Shown and announced as a hint only; `IconButton` does not bind the keys.
 */
const chord = { key: "d", altKey: true, shiftKey: true };

/** Opens the debugger on the workspace's own pattern and test string. */
export function DebuggerButton() {
  return (
    <IconButton
      variant="ghost"
      padding="none"
      icon={Bug}
      tooltip={t("Debug")}
      shortcut={{ osx: chord, fallback: chord }}
      onClick={() => regexDebuggerDialogHandle.openWithPayload({ testId: null })}
    />
  );
}
