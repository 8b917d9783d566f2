/*
 * Drives `debounce` with fake time to see which call of a series runs and when. The last test
 * moves only the clock, so that no timer fires and the microtask has to do the work.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { debounce } from "./debounce.ts";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test("only the last call of a burst runs, once", () => {
  const ran: string[] = [];
  const write = debounce((text: string) => {
    ran.push(text);
    // Writing may lead to a flush of everything that waits.
    write.flush();
  }, 500);

  write("a");
  vi.advanceTimersByTime(499);
  write("ab");
  vi.advanceTimersByTime(499);
  expect(ran).toEqual([]);
  // The call at 499 ms restarted the wait, so it is due at 999 ms.
  vi.advanceTimersByTime(1);
  expect(ran).toEqual(["ab"]);

  write("abc");
  write.flush();
  write.flush();
  write("abcd");
  write.cancel();
  vi.advanceTimersByTime(1000);
  expect(ran).toEqual(["ab", "abc"]);
});

test("calls that never pause run every now and then", () => {
  const ran: number[] = [];
  const write = debounce((count: number) => ran.push(count), 500, 1000);
  for (let count = 0; count < 25; count++) {
    write(count);
    vi.advanceTimersByTime(100);
  }
  // Call 9 comes at 900 ms with 100 ms left of 1000, and call 10 starts a new count. Calls 20 to
  // 24 still wait at the end.
  expect(ran).toEqual([9, 19]);
});

test("calls so close that no timer runs between them run all the same", async () => {
  const ran: number[] = [];
  const write = debounce((count: number) => ran.push(count), 500, 1000);
  const clock = vi.spyOn(performance, "now");
  for (const now of [0, 999, 1001, 1002]) {
    clock.mockReturnValue(now);
    write(now);
    // Lets the queued flush run; without this, 1002 would take the place of 1001.
    await Promise.resolve();
  }
  clock.mockRestore();
  expect(ran).toEqual([1001]);
});
