/*
 * Checks the sentence that tells a user what else others will read, for an empty workspace, for
 * test strings and for a pipeline's input.
 */
import { expect, test } from "vitest";
import { initialInputChanged } from "../pipeline/index.ts";
import { createTestString } from "../regex-editor/regex-editor-state.ts";
import { appReducer } from "../root-state.ts";
import { describeSharedContent } from "./shared-content.ts";
import { workspaceEditorModeChanged } from "./workspace-slice.ts";

test("texts that are switched off, and the one before all layers, are named as shared", () => {
  const state = appReducer(undefined, { type: "start" });
  expect(describeSharedContent(state, String)).toBe(null);
  // One string is switched off and one has no name: the count is still 3, while the list holds the
  // two names.
  const testStrings = [
    { ...createTestString("ok"), name: "short.txt" },
    { ...createTestString("secret"), name: "nginx.log", disabled: true },
    createTestString("more"),
  ];
  const filled = { ...state, regexEditor: { ...state.regexEditor, testStrings } };
  expect(describeSharedContent(filled, String)).toContain("Test strings (3): short.txt, nginx.log");

  // The mode has to change too, as the initial input is named only in a pipeline.
  const pipeline = [workspaceEditorModeChanged("text-pipeline"), initialInputChanged("secret")];
  expect(describeSharedContent(pipeline.reduce(appReducer, state), String)).toContain(
    "the text before its changes",
  );
});
