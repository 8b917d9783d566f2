/*
 * Runs the real reducer with the listener middleware to check that a new time limit sends a
 * finished unit test back to waiting, which no reducer does alone.
 */
import { configureStore } from "@reduxjs/toolkit";
import { expect, test } from "vitest";
import { appReducer } from "./root-state.ts";
import { settingsReceived } from "./settings/settings-slice.ts";
import { createStoreListeners } from "./store-listeners.ts";
import {
  unitTestAdded,
  unitTestingStarted,
  unitTestingStatusChanged,
} from "./unit-tests/unit-tests-slice.ts";

test("another time limit has every unit test run again", () => {
  const store = configureStore({
    reducer: appReducer,
    middleware: (defaults) => defaults().prepend(createStoreListeners().middleware),
  });
  store.dispatch(unitTestAdded());
  const keys = store.getState().unitTests.invalidatedTestKeys;
  store.dispatch(unitTestingStarted(keys));
  store.dispatch(unitTestingStatusChanged([{ key: keys[0]!, error: null }]));
  // An unrelated setting goes first and must invalidate nothing, so the invalidation after the
  // next dispatch can only come from the changed limit.
  store.dispatch(settingsReceived({ textSize: "small" }));
  expect(store.getState().unitTests.invalidatedTestKeys).toEqual([]);
  store.dispatch(settingsReceived({ maxExecutionTime: 3000 }));
  expect(store.getState().unitTests).toMatchObject({ invalidatedTestKeys: keys, testResults: {} });
});
