import { AlignLeft } from "lucide-react";
import type { EditorTool } from "../../frame/index.ts";
import { appEvents, createLateComponent, usePageValue } from "../../page/index.ts";
import { shortcuts } from "../../shortcuts/index.ts";

const lateHost = createLateComponent(
  async () => (await import("./format-regex-host.tsx")).FormatRegexHost,
);

function LateFormatRegexHost() {
  const FormatRegexHost = usePageValue(lateHost);
  return FormatRegexHost && <FormatRegexHost />;
}

/** Lays the active pattern out over lines, in place. */
export const formatRegexTool: EditorTool = {
  capability: "format-regex",
  icon: AlignLeft,
  label: "Format",
  keys: { shortcut: shortcuts.formatRegex, description: "Format Regex", group: "regex-input" },
  newFeature: "pro-format-regex",
  open: () => appEvents.emit("regex:format"),
  dialog: <LateFormatRegexHost />,
};
