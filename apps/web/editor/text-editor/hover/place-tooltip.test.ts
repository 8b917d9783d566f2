/*
 * Checks where a tooltip goes, and where its arrow points, for targets near and far from the edges
 * of the window. Each case overrides some of the shared surroundings and names only the results it
 * cares about.
 */
import { expect, test } from "vitest";
import { placeTooltip } from "./place-tooltip.ts";

const surroundings = {
  pointerX: 400,
  width: 200,
  height: 50,
  windowWidth: 800,
  windowHeight: 600,
  sideMargin: 8,
  footMargin: 4,
};
const target = (top: number, left = 390) => ({ left, right: left + 20, top, bottom: top + 20 });

// In the last case 21 pixels are free above and 27 below, so it goes below; its top of 59 is then
// held at 90 - 50 - 4 = 36.
test.each([
  ["above its target", { target: target(300) }, { side: "top", left: 300, top: 241, arrowX: 100 }],
  ["below where there is more room", { target: target(20) }, { side: "bottom", top: 49 }],
  ["kept in the window", { target: target(300), pointerX: 10 }, { left: 8, arrowX: 8 }],
  ["in a window too narrow for it", { target: target(300), windowWidth: 150 }, { left: 8 }],
  [
    "with little room on either side",
    { target: target(30), windowHeight: 90 },
    { side: "bottom", top: 36 },
  ],
])("%s", (_, given, expected) => {
  expect(placeTooltip({ ...surroundings, ...given })).toMatchObject(expected);
});
