/*
 * Starts two stores one after the other on the same storage, where the second must come up with
 * what the first one wrote.
 */
import { configureStore } from "@reduxjs/toolkit";
import { afterEach, expect, test, vi } from "vitest";
import { appReducer } from "../root-state.ts";
import { settingsUpdated } from "./settings-slice.ts";
import { persistSettings } from "./settings-storage.ts";

afterEach(() => {
  vi.unstubAllGlobals();
});

test("what the user changed is there again after a restart", () => {
  const storage = new Map<string, string>();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
  });
  const start = () => {
    const store = configureStore({ reducer: appReducer });
    persistSettings(store);
    return store;
  };
  const first = start();
  // Finding nothing stored also counts as having read it.
  expect(first.getState().settings.isRestored).toBe(true);
  first.dispatch(settingsUpdated({ theme: "dark" }));
  // No time passes between the change and this start, so the write must already have happened
  // during the dispatch.
  expect(start().getState().settings).toEqual(first.getState().settings);
});
