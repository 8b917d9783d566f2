/*
 * Pins that escaped terminators become distinct code units in first-seen order, and that an
 * unescaped one throws.
 */
import { expect, it } from "vitest";
import { lineTerminatorCodeUnits } from "./line-terminators.ts";

it("lists every code unit once", () => {
  expect(lineTerminatorCodeUnits(["\\n", "\\r\\n"])).toEqual([10, 13]);
  expect(lineTerminatorCodeUnits(undefined)).toBeUndefined();
  expect(() => lineTerminatorCodeUnits(["\n"])).toThrow("Unknown line terminator: \n");
});
