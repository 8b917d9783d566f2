/*
 * Drives the editor's hooks in a browser page and compares snapshots of the store taken before a
 * tool's edit, after it and after leaving the route.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

test("typing is written before what a tool does, and when its page is left", async () => {
  const page = await openModulePage();
  const seen = await page.evaluate(async () => {
    const { openEditorPage } = await import("/apps/web/store/active-regex/editor-page.fixture.tsx");
    const { type, editor, read, formatterIsReady, leave } = await openEditorPage();
    type("typed");
    const waiting = read();
    // Flushes "typed" and its parse first, then writes the substitution, all before the next read.
    editor.update({ substitution: "by a tool" });
    const updated = read();
    await formatterIsReady();
    type("typed last");
    // Leaving has to write the waiting text before the route's component is gone.
    await leave();
    return { waiting, updated, left: read() };
  });
  expect(seen).toEqual({
    waiting: { regex: "", substString: "", hasParsed: false },
    updated: { regex: "typed", substString: "by a tool", hasParsed: true },
    left: { regex: "typed last", substString: "by a tool", hasParsed: true },
  });
  expect(page.errors).toEqual([]);
});
