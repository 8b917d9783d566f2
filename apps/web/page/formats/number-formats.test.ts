/*
 * Checks how numbers and durations are written. Most cases name their locale; one replaces the
 * page's and the browser's languages to see which locale is chosen when none is given.
 */
import { expect, test, vi } from "vitest";
import {
  createDurationFormatter,
  createNumberFormatter,
  ONE_DECIMAL_FORMAT,
  PERCENT_FORMAT,
} from "./number-formats.ts";

test.each([
  [undefined, 1234.5, "1,235"],
  [ONE_DECIMAL_FORMAT, 2, "2.0"],
  [PERCENT_FORMAT, 0.1234, "12.3%"],
  [PERCENT_FORMAT, 0.5, "50%"],
  [undefined, null, ""],
])("%j writes %j as %j", (options, value, text) => {
  expect(createNumberFormatter("en", options)(value)).toBe(text);
});

test("a German page groups digits by points also in an English browser", () => {
  vi.stubGlobal("navigator", { languages: ["en-US", "en"] });
  vi.stubGlobal("document", { documentElement: { lang: "de" } });
  expect(createNumberFormatter()(10_000)).toBe("10.000");
  // "de-CH" shares its first part with the page's "de", so it wins over the bare page language and
  // brings the Swiss separator.
  vi.stubGlobal("navigator", { languages: ["en-US", "de-CH"] });
  expect(createNumberFormatter()(10_000)).toMatch(/^10['’]000$/);
  vi.unstubAllGlobals();
});

test("numbers between English words have the digits that fit there", () => {
  expect(createNumberFormatter("ar-EG")(1234)).toBe("1,234");
});

// Bounds are compared before a unit is chosen: 0.0001 is below 0.001, so the bound itself is
// written, 0.001 × 1000 = 1 μs.
test.each([
  [0.25, {}, "250 μs"],
  [12.345, {}, "12.35 ms"],
  [1500, {}, "1.5 s"],
  [0.0001, { min: 0.001 }, "< 1 μs"],
  [61_000, { max: 60_000 }, "> 60 s"],
])("%j ms within %j is %j", (milliseconds, bounds, text) => {
  expect(createDurationFormatter(bounds, "en")(milliseconds)).toBe(text);
});
