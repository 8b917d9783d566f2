import { Dialog } from "@base-ui/react/dialog";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { ArrowLeftRight } from "lucide-react";
import { createDialogTool } from "../../frame/index.ts";
import { shortcuts } from "../../shortcuts/index.ts";
import type { RegexEditorState } from "../../store/index.ts";

export interface ConverterOpening {
  /** What to compare, if not the regex editor as it stands. */
  editor?: RegexEditorState;
  /** The flavour to show first. */
  targetFlavor?: RegexFlavor;
}

export const converterDialogHandle = Dialog.createHandle<ConverterOpening>();

/** Compares what becomes of the pattern in every flavour. */
export const converterTool = createDialogTool({
  capability: "regex-converter",
  icon: ArrowLeftRight,
  label: "Converter",
  keys: { shortcut: shortcuts.showRegexConverter, description: "Open Regex Converter" },
  newFeature: "regex-converter",
  handle: converterDialogHandle,
  popupProps: {},
  loadPopup: async () =>
    (await import("./comparison/regex-converter-dialog-popup.tsx")).RegexConverterDialogPopup,
});
