/*
 * Checks that marks are keyed by match index.
 */
import { expect, test } from "vitest";
import { match } from "../shared/test-runs.ts";
import { openEngine } from "./open-engine.ts";

const engine = await openEngine();

test("each match has its own mark", () => {
  const getMarks = (regex: string) => match(engine, [regex, "g", "zxyx"]).packedMatchResult.marks;
  // The z is match 0 and its branch sets no mark, so key 0 is absent.
  expect(getMarks("(*MARK:a)x|(*MARK:bé)y|z")).toEqual({ 1: "a", 2: "bé", 3: "a" });
  expect(getMarks("x")).toEqual({});
});
