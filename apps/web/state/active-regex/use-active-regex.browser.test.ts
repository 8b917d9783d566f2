/*
 * Drives the editor hooks in a browser page and reads the store at each step: scheduled edits stay
 * out of it until an update or leaving the route writes them.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

test("typing is written before what a tool does, and when its page is left", async () => {
  const page = await openModulePage();
  const seen = await page.evaluate(async () => {
    const { openEditorPage } = await import("/apps/web/state/active-regex/editor-page.fixture.tsx");
    const { store, getShown, leave } = await openEditorPage();
    const read = () => {
      const { regex, substString } = store.getState().regexEditor;
      return [regex, substString];
    };
    const editor = getShown()?.editor;
    editor?.schedule({ regex: "typed", substitution: "typed" });
    const waiting = read();
    const { capability } = getShown() ?? {};
    // The waiting edit goes in first and the update over it: `regex` ends as "by a tool", while
    // the substitution keeps "typed".
    editor?.update({ regex: "by a tool" });
    const updated = read();
    editor?.schedule({ regex: "typed last" });
    await leave();
    return { waiting, updated, capability, left: read() };
  });
  expect(seen).toEqual({
    waiting: ["", ""],
    updated: ["by a tool", "typed"],
    capability: {
      status: "disabled",
      message: "Please insert a regular expression in order to use this feature",
    },
    left: ["typed last", "typed"],
  });
  expect(page.errors).toEqual([]);
});
