/*
 * Checks that an unchanged body keeps its save code until `finish` is called, and gets another one
 * after that.
 */
import { expect, test } from "vitest";
import { createSaveCodes } from "./save-codes.ts";

test("what is saved has the same code until the server has answered", () => {
  const codes = createSaveCodes();
  const send = (regex: string) => codes.addTo({ regex }).saveCode;
  const first = send("a");
  expect(first).toMatch(/^[\w-]{43}$/);
  expect(send("a")).toBe(first);
  codes.finish(null);
  expect(send("a")).not.toBe(first);
});
