/*
 * Checks the list's place against a window of 800 by 600, with a cursor 20 pixels high.
 */
import { expect, test } from "vitest";
import { placeList } from "./place-list.ts";

const window = { width: 800, height: 600 };
const list = { width: 300, height: 200 };
const cursorAt = (left: number, top: number) => ({ left, right: left, top, bottom: top + 20 });

// Below, the top is 50 + 20 + 4 = 74. Near the bottom, 524 + 200 passes the limit of 592, so the
// list goes above, to 500 - 200 - 4 = 296.
test.each([
  ["below the line", cursorAt(100, 50), list, { left: 100, top: 74 }],
  ["above it near the bottom", cursorAt(100, 500), list, { left: 100, top: 296 }],
  [
    "within the window where neither fits",
    cursorAt(700, 300),
    { width: 300, height: 400 },
    { left: 492, top: 8 },
  ],
  [
    "at the edge when it is too large",
    cursorAt(0, 0),
    { width: 900, height: 700 },
    { left: 8, top: 8 },
  ],
  ["nowhere while the cursor is scrolled away", cursorAt(100, -30), list, null],
  ["nowhere without a cursor", null, list, null],
])("the list stands %s", (_, cursor, size, place) => {
  expect(placeList(cursor, size, window)).toEqual(place);
});
