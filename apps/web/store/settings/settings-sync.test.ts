import { configureStore } from "@reduxjs/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appReducer } from "../root-state.ts";
import { createStoreListeners } from "../store-listeners.ts";
import { SIGNED_OUT_USER, sessionUpdated } from "../user-slice.ts";
import { settingsUpdated } from "./settings-slice.ts";
import { type AccountSettings, syncSettingsToAccount } from "./settings-sync.ts";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function openShellPage(save: (settings: AccountSettings) => Promise<unknown>) {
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
  const save = vi.fn(async (_: AccountSettings) => {});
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
  expect(save).toHaveBeenCalledOnce();
  const [sent] = save.mock.calls[0]!;
  expect(sent).toMatchObject({ textSize: "small" });
  expect(Object.keys(sent)).not.toEqual(expect.arrayContaining(["updatedAt"]));
  expect(Object.keys(sent)).not.toEqual(expect.arrayContaining(["isRestored"]));

  store.dispatch(settingsUpdated({ textSize: "large" }));
  signIn(false);
  await vi.advanceTimersByTimeAsync(5000);
  expect(save).toHaveBeenCalledOnce();
});

test("uploads follow one another, also after one that failed", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const ends: (() => void)[] = [];
  const save = vi.fn(
    (_: AccountSettings) =>
      new Promise((_, reject) => {
        ends.push(() => reject(new Error("offline")));
      }),
  );
  const { store, signIn } = openShellPage(save);
  signIn(true);
  store.dispatch(settingsUpdated({ textSize: "small" }));
  await vi.advanceTimersByTimeAsync(1500);
  store.dispatch(settingsUpdated({ textSize: "large" }));
  await vi.advanceTimersByTimeAsync(1500);
  expect(save).toHaveBeenCalledOnce();
  ends[0]?.();
  await vi.advanceTimersByTimeAsync(0);
  expect(save).toHaveBeenCalledTimes(2);
  expect(console.warn).toHaveBeenCalledWith("Unable to save settings", expect.any(Error));
});
