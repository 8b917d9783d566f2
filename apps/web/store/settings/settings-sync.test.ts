import { configureStore } from "@reduxjs/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appReducer } from "../root-state.ts";
import { createStoreListeners } from "../store-listeners.ts";
import { SIGNED_OUT_USER, sessionUpdated } from "../user-slice.ts";
import type { Settings } from "./settings.ts";
import { settingsUpdated } from "./settings-slice.ts";
import { syncSettingsToAccount } from "./settings-sync.ts";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function openShellPage(save: (changes: Partial<Settings>) => Promise<unknown>) {
  const listeners = createStoreListeners();
  syncSettingsToAccount(listeners, save);
  const store = configureStore({
    reducer: appReducer,
    middleware: (defaults) => defaults().prepend(listeners.middleware),
  });
  const signIn = (signedIn: boolean) =>
    store.dispatch(
      sessionUpdated({
        user: { ...SIGNED_OUT_USER, signedIn },
        allowAnonymousAssistantUsage: false,
      }),
    );
  return { store, signIn };
}

test("a burst of changes is sent once, and only while signed in", async () => {
  const save = vi.fn(async (_: Partial<Settings>) => {});
  const { store, signIn } = openShellPage(save);
  store.dispatch(settingsUpdated({ textSize: "small" }));
  await vi.advanceTimersByTimeAsync(5000);
  expect(save).not.toHaveBeenCalled();

  signIn(true);
  for (const textSize of ["large", "medium", "small"] as const) {
    store.dispatch(settingsUpdated({ textSize }));
    await vi.advanceTimersByTimeAsync(300);
  }
  await vi.advanceTimersByTimeAsync(690);
  expect(save).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(20);
  expect(save.mock.calls).toEqual([[{ textSize: "small" }]]);

  store.dispatch(settingsUpdated({ textSize: "large" }));
  signIn(false);
  await vi.advanceTimersByTimeAsync(5000);
  expect(save).toHaveBeenCalledOnce();
});

test("uploads follow one another, also after one that failed", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const ends: (() => void)[] = [];
  const save = vi.fn(
    (_: Partial<Settings>) =>
      new Promise((_, reject) => {
        ends.push(() => reject(new Error("offline")));
      }),
  );
  const { store, signIn } = openShellPage(save);
  signIn(true);
  store.dispatch(settingsUpdated({ textSize: "small" }));
  await vi.advanceTimersByTimeAsync(1500);
  store.dispatch(settingsUpdated({ theme: "dark" }));
  await vi.advanceTimersByTimeAsync(1500);
  expect(save).toHaveBeenCalledOnce();
  ends[0]?.();
  await vi.advanceTimersByTimeAsync(0);
  expect(save).toHaveBeenLastCalledWith({ textSize: "small", theme: "dark" });
  expect(console.warn).toHaveBeenCalledWith("Unable to save settings", expect.any(Error));
});
