/*
 * Checks the rounding, the removal of duplicates and the lower limit of the count.
 */
import { expect, test } from "vitest";
import { spreadTicks } from "./slider-ticks.ts";

// The second row computes 0, 0.5, 1, 1.5 and 2, which round to 0, 1, 1, 2 and 2.
test.each([
  [{ min: 0.5, max: 10, step: 0.25 }, 5, [0.5, 2.88, 5.25, 7.63, 10]],
  [{ min: 0, max: 2, step: 1 }, 5, [0, 1, 2]],
  [{ min: 0, max: 10, step: 1 }, 1, []],
])("the ticks of %j by %i are %j", (scale, count, ticks) => {
  expect(spreadTicks(scale, count)).toEqual(ticks);
});
