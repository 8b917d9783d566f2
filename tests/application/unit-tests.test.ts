/*
 * Builds five unit tests against a pattern with two named groups, then narrows the pattern, widens
 * it again and restarts the application on the same profile folder. The assertion of each test is
 * derived from its text, and the summary's count is awaited after each change before anything else
 * is read. The order of the names fixes the test numbers, the indexes into the exported results
 * and the list expected after the restart.
 */
import type { Frame } from "playwright-core";
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

const names = ["Lovelace, Ada", "Hopper, Grace", "O'Neill, Anna", "de Bruijn, Nico", "Cher"];

/** Adds a test for a text: with a first name it is to be found, else nothing is. */
async function addTest(editor: Frame, text: string): Promise<void> {
  await editor.getByRole("button", { name: "Add unit test" }).first().click();
  // A locator is resolved anew at each use, so the focus has to be inside the new test's item
  // whenever a later step looks for something in it.
  const test = editor.getByRole("listitem").filter({ has: editor.locator(":focus") });
  await test.getByRole("textbox", { name: "Test string" }).fill(text);
  const choose = async (select: string, option: string) => {
    await test.getByRole("combobox", { name: select, exact: true }).click();
    await editor.getByRole("option", { name: option, exact: true }).click();
  };
  // "Lovelace, Ada" gives "Ada", while "Cher" has no comma and gives undefined, which leads to the
  // test that expects no match.
  const firstName = text.split(", ")[1];
  if (!firstName) {
    await choose("Assertion", "does not match");
    return;
  }
  // The option carries the group's name, so a pattern whose second group is called first has to be
  // in the editor by now.
  await choose("Assertion target", "capture group 2 (first)");
  await choose("Assertion", "equals");
  await test.getByRole("textbox", { name: "Expected value" }).fill(firstName);
}

test("unit tests say what a change of the pattern breaks, and are there after a restart", async () => {
  const profile = createProfile();
  const first = await startApplication(profile.folder);
  const editor = await first.getEditor();
  const pattern = editor.getByRole("textbox", { name: "Regular expression" });
  const summary = editor.getByRole("region", { name: "Unit Test Summary" });
  const readFailures = () => summary.getByRole("listitem").getByRole("button").allInnerTexts();

  await pattern.fill("^(?<last>.+), (?<first>\\w+)$");
  await editor.getByRole("link", { name: "Unit Tests" }).click();
  // The tests are added one after another because addTest finds its item by the focus, which two
  // running at once would take from each other.
  for (const text of names) await addTest(editor, text);
  await summary.getByText("5 / 5 passed").first().waitFor();

  // A last name of \w+ cannot take the apostrophe in "O'Neill" or the space in "de Bruijn", so
  // tests 3 and 4 find no match. A single \w captures "A" and "G" instead of "Ada" and "Grace", so
  // tests 1 and 2 fail on the value. "Cher" still does not match, which leaves 1 of 5.
  await pattern.fill("^(?<last>\\w+), (?<first>\\w)");
  await summary.getByText("1 / 5 passed").first().waitFor();
  expect(await readFailures()).toEqual([
    "Test 1 · Group 2 (first) did not equal the expected value.",
    "Test 2 · Group 2 (first) did not equal the expected value.",
    "Test 3 · The regex did not match the subject string.",
    "Test 4 · The regex did not match the subject string.",
  ]);
  await editor.getByRole("button", { name: "Export Results" }).click();
  const dialog = editor.getByRole("dialog", { name: "Export Unit Test Results" });
  const results = JSON.parse(await dialog.locator("pre").innerText());
  expect(results[0]).toMatchObject({ status: "failed", expected: "Ada", actual: "A" });
  expect(results[4]).toMatchObject({ status: "passed", expected: false });
  await first.window.keyboard.press("Escape");

  // Even without the closing $ the greedy \w+ runs to the end of each first name, so all five pass
  // again.
  await pattern.fill("^(?<last>.+), (?<first>\\w+)");
  await summary.getByText("5 / 5 passed").first().waitFor();
  // The first run has to end before the second opens the same folder, from which the tests are
  // restored.
  await first.quit();

  const second = await startApplication(profile.folder);
  const restored = await second.getEditor();
  await restored.getByText("5 / 5 passed").first().waitFor();
  const titles = await restored
    .getByRole("region", { name: "Unit Tests" })
    .getByRole("listitem")
    .allInnerTexts();
  // Each title is reduced to the name it contains, so the comparison covers number and order but
  // not the remaining text. A title without a known name becomes undefined and fails.
  expect(titles.map((title) => names.find((name) => title.includes(name)))).toEqual(names);
  expect([...first.errors, ...second.errors]).toEqual([]);
});
