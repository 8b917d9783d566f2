/*
 * Builds the version-marked content of a save from the store. The editor mode decides whether the
 * text pipeline goes in, or the pattern with its unit tests and test strings.
 */
import { markVersion, toSavedTexts, type WorkspaceContent } from "@sievelab/schemas";
import { hasTestStringContent } from "../regex-editor/regex-editor-state.ts";
import type { RootState } from "../root-state.ts";

/** What a save to the backend sends of the open workspace; keys stay here. */
export function selectWorkspaceContent(state: RootState): WorkspaceContent {
  const { regexEditor, unitTests, textPipeline, workspace } = state;
  const { editorMode } = workspace;
  if (editorMode === "text-pipeline") {
    const { initialInput, layers } = textPipeline;
    return markVersion({
      editorMode,
      initialInput,
      layers: layers.map(({ key: _, ...layer }) => layer),
    });
  }
  const { testStrings } = regexEditor;
  // Test strings that `hasTestStringContent` turns down are sent as an empty list; the others go
  // out with three named fields, whatever else they hold.
  return markVersion({
    editorMode,
    unitTests: unitTests.tests.map(({ key: _, ...test }) => test),
    ...toSavedTexts(regexEditor),
    testStrings: hasTestStringContent(testStrings)
      ? testStrings.map(({ name, value, disabled }) => ({ name, value, disabled }))
      : [],
  });
}
