/*
 * Registers the regex debugger as a dialog tool, whose popup for the workspace's own test string
 * is loaded on demand.
 */
import { Bug } from "lucide-react";
import { regexDebuggerDialogHandle } from "../../connections/index.ts";
import { createDialogTool } from "../../frame/index.ts";
import { shortcuts } from "../../shortcuts/index.ts";

/** Shows how PCRE2 goes through a text, step by step. */
export const debuggerTool = createDialogTool({
  capability: "regex-debugger",
  icon: Bug,
  label: "Debugger",
  keys: { shortcut: shortcuts.showDebugger, description: "Open Regex Debugger" },
  newFeature: "regex-debugger",
  handle: regexDebuggerDialogHandle,
  popupProps: { testId: null },
  // Imported on call, so that the flame graph and the inspector don't load along with the tool.
  loadPopup: async () => (await import("./debugger-dialog-popup.tsx")).RegexDebuggerDialogPopup,
});
