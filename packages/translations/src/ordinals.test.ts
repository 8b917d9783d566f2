import { expect, test } from "vitest";
import { formatOrdinal } from "./ordinals.ts";

test("ordinals are those of English", () => {
  const places = [0, 1, 2, 3, 4, 11, 12, 13, 21, 22, 23, 100, 101, 111, 112, -1];
  expect(places.map(formatOrdinal).join(" ")).toBe(
    "0th 1st 2nd 3rd 4th 11th 12th 13th 21st 22nd 23rd 100th 101st 111th 112th -1th",
  );
});
