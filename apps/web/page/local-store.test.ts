/*
 * Checks that `localStore` logs storage errors and gives null, or passes them on when `quiet` is
 * false.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { localStore } from "./local-store.ts";

beforeEach(() => {
  vi.spyOn(console, "error").mockImplementation(() => {});
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test("storage that is broken or missing costs no more than the value", () => {
  expect(localStore.get("settings")).toBeNull();
  localStore.save("settings", {});
  vi.stubGlobal("localStorage", { getItem: () => "{broken" });
  expect(localStore.get("settings")).toBeNull();
  // One each for reading and saving without storage, and one for the broken JSON.
  expect(console.error).toHaveBeenCalledTimes(3);
  expect(() => localStore.get("settings", false)).toThrow(SyntaxError);
  // The stub has no `setItem`, so the error names it.
  expect(() => localStore.save("settings", {}, false)).toThrow("setItem");
});
