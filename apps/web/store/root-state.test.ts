/*
 * Checks that a slice injected into the app's reducer after the store was built answers its own
 * actions and the workspace's.
 */
import { configureStore, createSlice } from "@reduxjs/toolkit";
import { expect, test } from "vitest";
import { appReducer, type RootState } from "./root-state.ts";
import { workspaceClosed } from "./workspace/workspace-actions.ts";

test("a feature's own slice hears of the workspace, and reads as its first state until it is there", () => {
  const store = configureStore({ reducer: appReducer });
  const notes = createSlice({
    name: "notes",
    initialState: { text: "none" },
    reducers: { noted: (state, { payload }: { payload: string }) => ({ ...state, text: payload }) },
    extraReducers: (builder) => builder.addCase(workspaceClosed, () => ({ text: "closed" })),
  });
  const { selector } = appReducer.inject(notes);
  const selectText: (state: RootState) => string = selector(({ notes: { text } }) => text);

  // No action has run since the injection, so the store's state has no `notes` yet. The injected
  // selector supplies the slice's initial state here, where a plain read would meet undefined.
  expect(selectText(store.getState())).toBe("none");
  store.dispatch(notes.actions.noted("something"));
  expect(selectText(store.getState())).toBe("something");
  store.dispatch(workspaceClosed());
  expect(selectText(store.getState())).toBe("closed");
});
