import { t } from "@sievelab/translations";
import { Bug } from "lucide-react";
import { shortcuts } from "../shortcuts/index.ts";
import { IconButton } from "../ui/index.ts";
import { regexDebuggerDialogHandle } from "./page-dialogs.ts";

/** Opens the debugger on the workspace's own pattern and test string. */
export function DebuggerButton() {
  return (
    <IconButton
      variant="ghost"
      padding="none"
      icon={Bug}
      tooltip={t("Debug")}
      shortcut={shortcuts.showDebugger}
      onClick={() => regexDebuggerDialogHandle.openWithPayload({ testId: null })}
    />
  );
}
