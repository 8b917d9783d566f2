/*
 * Drives modifierHeld with fake timers and bare event targets in place of document and window, and
 * records its value at each change. The times are chosen around its delay of 200 ms.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { modifierHeld } from "./modifier-watch.ts";

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("document", new EventTarget());
  vi.stubGlobal("window", new EventTarget());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function sendKey(type: "keydown" | "keyup", held: object = {}): void {
  document.dispatchEvent(Object.assign(new Event(type), held));
}

test("the modifier counts once it has been held for a moment, until it comes up", () => {
  const seen: boolean[] = [];
  const stop = modifierHeld.subscribe(() => seen.push(modifierHeld.get()));

  sendKey("keydown", { ctrlKey: true });
  // 150 ms falls short of the delay, and the keyup without modifiers cancels the timer. Alt alone
  // then starts none.
  vi.advanceTimersByTime(150);
  sendKey("keyup");
  sendKey("keydown", { altKey: true });
  vi.advanceTimersByTime(1000);
  expect(seen).toEqual([]);

  sendKey("keydown", { ctrlKey: true });
  vi.advanceTimersByTime(100);
  // A repeated keydown keeps the running timer, so 100 + 100 ms reaches 200; a restarted one would
  // not have fired yet.
  sendKey("keydown", { ctrlKey: true });
  vi.advanceTimersByTime(100);
  expect(seen).toEqual([true]);
  sendKey("keyup");
  expect(seen).toEqual([true, false]);

  sendKey("keydown", { shiftKey: true, altKey: true });
  vi.advanceTimersByTime(200);
  window.dispatchEvent(new Event("blur"));
  expect(seen).toEqual([true, false, true, false]);

  stop();
  sendKey("keydown", { ctrlKey: true });
  vi.advanceTimersByTime(1000);
  expect(modifierHeld.get()).toBe(false);
});
