/*
 * Checks how the engine treats unnamed groups, reversed matches and exhausted limits, the last by
 * the error number in the message.
 */
import { expect, test } from "vitest";
import { fillMemory, match } from "../shared/test-runs.ts";
import { openEngine } from "./open-engine.ts";

const engine = await openEngine();

test("names are left out where no group has one", () => {
  expect(match(engine, ["(a)", "", "a"]).packedMatchResult).not.toHaveProperty("groupNames");
});

test("\\K in a lookahead can put the start of a match behind its end", () => {
  const { offsets } = match(engine, ["(?=ab\\K)", "g", "abab"]).packedMatchResult;
  // The first match looks ahead from 0, and \K moves its start to 2 while its end stays at 0.
  expect(Array.from(offsets)).toEqual([2, 0, 4, 2]);
});

test("a match that nests too deeply is given up", () => {
  expect(() => match(engine, ["(?:a|b)*", "", "ab".repeat(600_000)])).toThrow("-21");
});

test("matches that do not fit in the memory are an error", async () => {
  const full = await openEngine();
  const text = "a".repeat(200_000);
  // Without g at most one match is reported; with g the same text gives 200,000, one for each
  // letter.
  match(full, ["a", "", text]);
  fillMemory(full.module);
  expect(() => match(full, ["a", "g", text])).toThrow("-2147483648");
});
