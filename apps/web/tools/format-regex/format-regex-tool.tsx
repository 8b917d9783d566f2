/*
 * Describes the formatting tool to the editor's frame. It does no formatting itself: open emits an
 * event, and the host that dialog puts in the page listens for it.
 */
import { AlignLeft } from "lucide-react";
import type { EditorTool } from "../../frame/index.ts";
import { appEvents, firstView } from "../../page/index.ts";
import { shortcuts } from "../../shortcuts/index.ts";
import { createLateComponent, loadAfter } from "../../ui/index.ts";

const FormatRegexHost = createLateComponent(
  loadAfter(firstView, async () => (await import("./format-regex-host.tsx")).FormatRegexHost),
);

/** Lays the active pattern out over lines, in place. */
export const formatRegexTool: EditorTool = {
  capability: "format-regex",
  icon: AlignLeft,
  label: "Format",
  keys: { shortcut: shortcuts.formatRegex, description: "Format Regex", group: "regex-input" },
  newFeature: "pro-format-regex",
  // Reaches the host only after the first view, once it has loaded and subscribed.
  open: () => appEvents.emit("regex:format"),
  dialog: <FormatRegexHost />,
};
