/*
 * Types through the keyboard of the window instead of into a named field, so each text lands
 * wherever the focus is. Reading the fields afterwards shows whether the focus and the caret went
 * where they should after a change of mode, a deleted test string, the search, a restart and a new
 * tab. Later steps go on with text typed earlier.
 */
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

test("what one types goes on in the next field when a mode, a tab or a restart takes the last one", async () => {
  const profile = createProfile();
  const first = await startApplication(profile.folder);
  const editor = await first.getEditor();
  const { keyboard } = first.window;
  const read = (name: string) =>
    editor.getByRole("textbox", { name, exact: true }).locator(".cm-line").allInnerTexts();

  const pattern = editor.getByRole("textbox", { name: "Regular expression" });
  // Keys go to whatever has the focus, so typing has to wait until the pattern has it.
  await pattern.and(editor.locator(":focus")).waitFor();
  await keyboard.type("(a)");
  // Before the new mode can be there.
  await keyboard.press("Alt+Shift+Digit2");
  await keyboard.type("<$1>x");
  await keyboard.press("Backspace");
  await keyboard.press("Alt+Shift+Digit3");
  await keyboard.type("$0");
  await keyboard.press("Alt+Shift+Digit2");
  await keyboard.type("!");
  // Backspace took the "x", and "$0" went to the mode in between. The "!" comes last only if the
  // caret is back at the end of `<$1>`.
  await expect.poll(() => read("Replacement")).toEqual(["<$1>!"]);

  await editor.getByRole("textbox", { name: "Test String" }).click();
  await keyboard.type("one");
  await keyboard.press("Alt+Shift+Digit4");
  await keyboard.type("?");
  // The test string had the focus before the change of mode, yet the "?" belongs after "(a)" in
  // the pattern.
  await expect.poll(() => read("Regular expression")).toEqual(["(a)?"]);

  await editor.getByRole("link", { name: "Match" }).click();
  await editor.getByRole("button", { name: "Add test string" }).click();
  await keyboard.type("two");
  await editor.getByRole("tab", { name: "Input 2" }).click({ button: "right" });
  await editor.getByRole("menuitem", { name: "Delete" }).click();
  await editor.getByRole("button", { name: "Delete test string" }).click();
  await editor.getByRole("tab", { name: "Input 2" }).waitFor({ state: "detached" });
  await keyboard.type("!");
  // "two" went with the deleted test string, so the "!" has to follow "one" in the remaining one.
  await expect.poll(() => read("Test String")).toEqual(["one!"]);

  await pattern.click();
  await keyboard.press("Control+f");
  await keyboard.type("one");
  const search = editor.getByRole("textbox", { name: "Find in text" });
  await expect.poll(() => search.inputValue()).toBe("one");
  expect(first.errors).toEqual([]);
  await first.quit();

  const second = await startApplication(profile.folder);
  const restored = await second.getEditor();
  const restoredPattern = restored.getByRole("textbox", { name: "Regular expression" });
  await restoredPattern.and(restored.locator(":focus")).waitFor();
  await second.window.keyboard.type("b");
  // The "b" comes last only if the restart puts the caret after the restored "(a)?".
  await expect.poll(() => restoredPattern.innerText()).toBe("(a)?b");

  await second.shell.getByRole("button", { name: "New tab" }).click();
  const newTab = second.shell.getByRole("tab").nth(1);
  // The new tab has to be selected first, or getEditor could still answer with the page of the old
  // one.
  await newTab.and(second.shell.locator("[aria-selected=true]")).waitFor();
  const added = await second.getEditor();
  await added.getByRole("link", { name: "Text Pipeline" }).click();
  await second.window.keyboard.type("text");
  const input = added.getByRole("textbox", { name: "Input" }).locator(".cm-line");
  await expect.poll(() => input.allInnerTexts()).toEqual(["text"]);
});
