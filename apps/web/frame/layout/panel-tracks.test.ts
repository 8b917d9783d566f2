/*
 * Checks the strings for grid rows and the weights computed from measured heights, without a DOM.
 */
import { expect, test } from "vitest";
import { getDragTracks, getPanelTracks, getWeights } from "./panel-tracks.ts";

test("the lightest panel gets one fraction of the free height", () => {
  expect(getPanelTracks(["a", "b", "c"], { b: 0.5 }, false)).toBe(
    "minmax(var(--panel-minimum), 2fr) var(--panel-gap) minmax(var(--panel-minimum), 1fr)" +
      " var(--panel-gap) minmax(var(--panel-minimum), 2fr)",
  );
  // The 0.2 of `a` doesn't count, as its height follows its content; `b` is the lightest of the
  // rest, so 3 / 3 gives 1fr.
  expect(getPanelTracks(["a", "b"], { a: 0.2, b: 3 }, true)).toBe(
    "var(--content-track) var(--panel-gap) minmax(var(--panel-minimum), 1fr)",
  );
});

test("a drag leaves all panels but two as they are", () => {
  const panels = [
    ["a", 100],
    ["b", 200],
    ["c", 300],
  ] as const;
  expect(getDragTracks(panels, 1)).toBe(
    "100px var(--panel-gap) var(--drag-track) var(--panel-gap)" +
      " calc(var(--drag-pair-height) - var(--drag-track))",
  );
});

// The weights of `a` and `b` add up to 4, and 300 of 400 pixels make 3 of it. `other` has no panel
// here and is left out.
test("new weights keep the sum of the old ones", () => {
  expect(
    getWeights(
      [
        ["a", 300],
        ["b", 100],
      ],
      { a: 1, b: 3, other: 7 },
    ),
  ).toEqual({ a: 3, b: 1 });
  expect(getWeights([["a", 0]], {})).toEqual({});
});
