/*
 * Checks how a selection cuts the runs of a pattern into marks, each written as its class and
 * range.
 */
import { expect, test } from "vitest";
import { paintTokens } from "./syntax-painting.ts";

/**
 * The first run has no style, so it gets a mark only where it is selected.
 */
const runs = [
  { string: "ab", style: undefined, position: { start: 0, end: 2 } },
  { string: "(?:", style: "x", position: { start: 2, end: 5 } },
  { string: "(", style: "y", position: { start: 5, end: 6 } },
];

test.each([
  [null, ["x 2–5", "y 5–6"]],
  [{ start: 1, end: 4 }, ["selected 1–2", "x selected 2–4", "x 4–5", "y 5–6"]],
  [{ start: 3, end: 4 }, ["x 2–3", "x selected 3–4", "x 4–5", "y 5–6"]],
  [{ start: 5, end: 9 }, ["x 2–5", "y selected 5–6"]],
])("with %j selected", (selection, painted) => {
  const marks = paintTokens(runs, selection, 6).map(
    ({ from, to, value }) => `${value.spec.class} ${from}–${to}`,
  );
  expect(marks).toEqual(painted);
});
