/*
 * Checks on short texts how `replaceExactly` treats text and pattern anchors.
 */
import { expect, test } from "vitest";
import { replaceExactly } from "./source-files.ts";

test("a source is changed only where the place is found as often as said", () => {
  expect(replaceExactly("a(b) a(b)", "call c", "a(b)", "c($&)", 2)).toBe("c($&) c($&)");
  expect(replaceExactly("int f(int x)", "rename", /int (\w+)\(/, "int my_$1(")).toBe(
    "int my_f(int x)",
  );
  // Without a count one place is expected, so two stop the change.
  expect(() => replaceExactly("a(b) a(b)", "call c", "a(b)", "c")).toThrow(
    '"call c": its place was found 2 times, not 1',
  );
});
