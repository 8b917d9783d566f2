/*
 * Checks absolute and relative dates against a clock frozen at `now`.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { formatDate, formatRelativeTime } from "./date-formats.ts";

/**
 * Built from local parts, so the expected texts hold in any time zone; month 2 is March.
 */
const now = new Date(2026, 2, 9, 8, 5, 7);

beforeEach(() => {
  vi.useFakeTimers({ now });
});
afterEach(() => {
  vi.useRealTimers();
});

test("dates are written in local time", () => {
  expect(formatDate(now)).toBe("2026-03-09 08:05");
  expect(formatDate(now.toISOString(), "DD.MM.YYYY HH:mm:ss")).toBe("09.03.2026 08:05:07");
  expect(formatDate(null)).toBe("");
});

// Fractions are cut, not rounded: 47 hours are 1.96 days and give "1 day ago".
test.each([
  [-59, "just now"],
  [-60, "1 minute ago"],
  [-59 * 60, "59 minutes ago"],
  [-47 * 3600, "1 day ago"],
  [-40 * 86_400, "1 month ago"],
  [-800 * 86_400, "2 years ago"],
  [3 * 3600, "in 3 hours"],
])("%i seconds from now is %j", (seconds, text) => {
  expect(formatRelativeTime(now.getTime() + seconds * 1000)).toBe(text);
});
