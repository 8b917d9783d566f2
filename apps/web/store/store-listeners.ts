/*
 * Builds a listener middleware whose entries compare the state before and after an action and,
 * where the watched value differs, dispatch further actions or prune pipeline outputs. The request
 * follow-ups are registered on the same instance.
 */
import { createListenerMiddleware } from "@reduxjs/toolkit";
import { followUpRequests } from "./backend/follow-ups.ts";
import { prunePipelineOutputs } from "./pipeline/pipeline-outputs.ts";
import { executionLimitChanged } from "./pipeline/pipeline-slice.ts";
import type { AppDispatch, RootState } from "./root-state.ts";
import { unitTestsInvalidated } from "./unit-tests/unit-tests-slice.ts";
import { accountChanged } from "./user-slice.ts";

/** Makes the middleware in which one slice's change has consequences elsewhere. */
export function createStoreListeners() {
  const listeners = createListenerMiddleware<RootState, AppDispatch>();

  // What timed out, or did not, may do otherwise under another limit.
  listeners.startListening({
    predicate: (_, { settings }, { settings: previous }) =>
      settings.maxExecutionTime !== previous.maxExecutionTime,
    effect: (_, { dispatch }) => {
      dispatch(unitTestsInvalidated());
      dispatch(executionLimitChanged());
    },
  });

  listeners.startListening({
    // Compares by reference, which suffices because Immer keeps the same object while a reducer
    // leaves `results` alone.
    predicate: (_, { textPipeline }, { textPipeline: previous }) =>
      textPipeline.results !== previous.results,
    effect: (_, { getState }) => prunePipelineOutputs(getState().textPipeline.results),
  });

  listeners.startListening({
    // `userId` is null without an account, so signing in, signing out and switching users all
    // count; a refreshed record of the same user does not.
    predicate: (_, { user }, { user: previous }) => user.userId !== previous.userId,
    effect: (_, { dispatch }) => {
      dispatch(accountChanged());
    },
  });

  followUpRequests(listeners);
  return listeners;
}

export type StoreListeners = ReturnType<typeof createStoreListeners>;
