/*
 * Declares two tools that open code generator dialogs, one for programs and one for unit tests.
 * They share a shortcut and differ in their capability, handle and popup. The popups are imported
 * dynamically, which keeps the generators out of the code loaded at the start.
 */
import { Dialog } from "@base-ui/react/dialog";
import { CodeXml } from "lucide-react";
import { unitTestCodeGeneratorDialogHandle } from "../../connections/index.ts";
import { createDialogTool } from "../../frame/index.ts";
import { shortcuts } from "../../shortcuts/index.ts";

/** Writes a program around the pattern. */
export const codeGeneratorTool = createDialogTool({
  capability: "code-generator",
  icon: CodeXml,
  label: "Generate Code",
  keys: { shortcut: shortcuts.showCodeGen, description: "Open Code Generator" },
  handle: Dialog.createHandle<object>(),
  loadPopup: async () =>
    (await import("./dialog/code-generator-popups.tsx")).RegexCodeGeneratorPopup,
});

/** Writes the unit tests for a test framework. */
export const unitTestCodeGeneratorTool = createDialogTool({
  capability: "unit-test-code-generator",
  icon: CodeXml,
  label: "Generate Code",
  keys: { shortcut: shortcuts.showCodeGen, description: "Open Unit Test Code Generator" },
  newFeature: "pro-unit-test-code-generator",
  handle: unitTestCodeGeneratorDialogHandle,
  // This is the module that the other tool imports too, so once either has loaded it no second
  // fetch is needed.
  loadPopup: async () =>
    (await import("./dialog/code-generator-popups.tsx")).UnitTestCodeGeneratorPopup,
});
