/*
 * Runs the random comparison of the fixture inside a real page, since it needs editor views with a
 * DOM.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../../tests/support/browser.ts";

test("editing treats a Windows line break as one character, wherever it happens", async () => {
  const page = await openModulePage();
  const difference = await page.evaluate(async () => {
    const { compareWithUnixLineBreaks } = await import(
      "/apps/web/editor/text-editor/line-endings/windows-line-breaks.fixture.ts"
    );
    // A seed fixes the sequence of steps, so the reported one repeats the failure.
    for (let seed = 1; seed <= 8; seed++) {
      const found = compareWithUnixLineBreaks(seed, 150);
      if (found) return { seed, ...found };
    }
    return null;
  });
  expect(difference).toBeNull();
  expect(page.errors).toEqual([]);
});
