/*
 * Checks the wording of layer effects with a formatter that puts numbers in angle brackets, which
 * shows that the counts pass through it.
 */
import { expect, test } from "vitest";
import type { LayerEffect } from "../../store/pipeline/index.ts";
import { formatLayerEffect } from "./layer-labels.ts";

test.each<[LayerEffect | null, string]>([
  [{ type: "replacements", count: 0 }, "<0> replacements"],
  [{ type: "extractions", count: 1 }, "<1> match extracted"],
  [{ type: "filtered", kept: 1, removed: 1 }, "<1> kept / <1> removed"],
  [null, "—"],
])("%j", (effect, expected) => {
  expect(formatLayerEffect(effect, (value) => `<${value}>`)).toBe(expected);
});
