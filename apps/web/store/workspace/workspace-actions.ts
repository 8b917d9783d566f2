import { createAction } from "@reduxjs/toolkit";
import type { TextPipelineState } from "../pipeline/pipeline-state.ts";
import type { RegexEditorState } from "../regex-editor/regex-editor-state.ts";
import type { UnitTestsState } from "../unit-tests/unit-tests-slice.ts";
import type { WorkspaceState } from "./workspace-state.ts";

/** The four slices that describe a workspace; they are only ever replaced together. */
export interface LoadedWorkspace {
  workspace: WorkspaceState;
  regexEditor: RegexEditorState;
  unitTests: UnitTestsState;
  textPipeline: TextPipelineState;
}

/** Puts another workspace in place of the one that the page shows. */
export const workspaceLoaded = createAction<LoadedWorkspace>("workspace/workspaceLoaded");

/** Leaves the page without a workspace. */
export const workspaceClosed = createAction("workspace/workspaceClosed");
