/*
 * Checks with faked clocks that `getTime` keeps its lead when rounding alone makes it seem
 * smaller.
 */
import { expect, test, vi } from "vitest";
import { getTime } from "./held-keys.ts";

test("two keys that come together keep their order, however late a busy page looks at them", () => {
  const clock = vi.spyOn(Date, "now");
  const ownClock = vi.spyOn(performance, "now");
  const readAt = (now: number, timeStamp: number) => {
    clock.mockReturnValue(Math.floor(1000 + now));
    ownClock.mockReturnValue(now);
    return getTime({ timeStamp } as Event);
  };
  const first = readAt(5, 0.9);
  // The lead now measures 1005 - 5.95 = 999.05; used anew, it would give 1000.05, before the first
  // key's 1000.9. The kept 1000 gives 1001.
  expect(readAt(5.95, 1)).toBeGreaterThan(first);
});
