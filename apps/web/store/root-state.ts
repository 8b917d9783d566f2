import {
  combineSlices,
  type Store,
  type ThunkDispatch,
  type UnknownAction,
} from "@reduxjs/toolkit";
import { api } from "./backend/api.ts";
import { configReducer } from "./config-slice.ts";
import { generalReducer } from "./general-slice.ts";
import { textPipelineReducer } from "./pipeline/pipeline-slice.ts";
import { quizReducer } from "./quiz/quiz-slice.ts";
import { regexEditorReducer } from "./regex-editor/regex-editor-slice.ts";
import { settingsReducer } from "./settings/settings-slice.ts";
import { unitTestsReducer } from "./unit-tests/unit-tests-slice.ts";
import { userReducer } from "./user-slice.ts";
import { viewReducer } from "./view-slice.ts";
import { workspaceReducer } from "./workspace/workspace-slice.ts";

/**
 * The slices of every page's store: what a workspace holds, and what the page itself needs. Any other
 * slice lives with its feature, which adds it with `appReducer.inject` and reads it by a selector that
 * this gives.
 */
export const appReducer = combineSlices(api, {
  config: configReducer,
  general: generalReducer,
  quiz: quizReducer,
  regexEditor: regexEditorReducer,
  settings: settingsReducer,
  textPipeline: textPipelineReducer,
  unitTests: unitTestsReducer,
  user: userReducer,
  view: viewReducer,
  workspace: workspaceReducer,
});

export type RootState = ReturnType<typeof appReducer>;
export type AppDispatch = ThunkDispatch<RootState, unknown, UnknownAction>;
export type AppStore = Store<RootState> & { dispatch: AppDispatch };
