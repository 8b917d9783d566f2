/*
 * Drives the editor from a typed pattern through formatting, undo, redo and code generation,
 * checking that the substitution of one text stays the same. The steps build on each other: the
 * redo leaves the formatted pattern in place, and the code generator is opened on that. The error
 * list is read last, so it covers the whole run.
 */
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

test("a formatted pattern replaces as before, in the editor and as a program", async () => {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  const editor = await application.getEditor();
  const pattern = editor.getByRole("textbox", { name: "Regular expression" });
  const result = editor.getByRole("textbox", { name: "Substitution result" });
  await editor.getByRole("textbox", { name: "Test String" }).fill("Lovelace, Ada");
  await editor.getByRole("link", { name: "Substitution" }).click();
  await pattern.fill(String.raw`(\w+), (\w+)`);
  await editor.getByRole("textbox", { name: "Replacement" }).fill("$2 $1");
  await expect.poll(() => result.innerText()).toBe("Ada Lovelace");

  await pattern.press("Shift+Alt+F");
  await editor.getByRole("button", { name: "Enable and format" }).click();
  await editor.getByText("The pattern was successfully formatted.").waitFor();
  // The x flag makes bare whitespace in a pattern meaningless, so the space that has to match is
  // now escaped, and the spaces added around it match nothing.
  expect(await pattern.innerText()).toBe(String.raw`(\w+) ,\  (\w+)`);
  const flags = editor.getByRole("button", { name: "Regex options" });
  await expect.poll(() => flags.innerText()).toMatch(/x$/);
  // One undo has to take back the text and the flag together: with x still on, the plain space
  // would no longer match.
  await pattern.press("Control+z");
  await expect.poll(() => flags.innerText()).not.toMatch(/x$/);
  expect(await pattern.innerText()).toBe(String.raw`(\w+), (\w+)`);
  await pattern.press("Control+y");
  await expect.poll(() => flags.innerText()).toMatch(/x$/);
  await editor.getByText("1 replacement", { exact: true }).waitFor();
  expect(await result.innerText()).toBe("Ada Lovelace");

  await editor.getByRole("button", { name: "Generate Code" }).click();
  const dialog = editor.getByRole("dialog", { name: "Code Generator" });
  await dialog.getByRole("combobox", { name: "Language" }).click();
  const search = editor.getByRole("combobox", { name: "Search languages..." });
  await search.fill("py");
  // Enter may only follow once the search has listed Python as an option.
  await editor.getByRole("option", { name: "Python", selected: false }).waitFor();
  await search.press("Enter");
  // String.raw keeps both backslashes, so the generated source must itself contain two before each
  // g.
  await dialog.getByText(String.raw`substitution = "\\g<2> \\g<1>"`).waitFor();
  expect(application.errors).toEqual([]);
});
