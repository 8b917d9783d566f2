/*
 * Signs in with a keyring prepared for the profile, reaches a quiz task with the keyboard and
 * answers it twice, first wrongly and then rightly. The progress, the statistics and the next task
 * are looked at only after the right answer.
 */
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";
import { addKeyring, signIn } from "../support/sign-in.ts";

test("a task of the quiz is solved at the second try, and compared with everybody's answers", async () => {
  const { folder } = createProfile();
  const { getEditor, errors } = await startApplication(folder, { environment: addKeyring(folder) });
  const page = await getEditor();
  await signIn(page);
  await page.getByRole("link", { name: "Quiz" }).press("Enter");
  // The locator fits only while the link has the focus, so this also checks that the new page has
  // moved the focus there.
  await page.getByRole("link", { name: "Start quiz" }).and(page.locator(":focus")).press("Enter");

  const pattern = page.getByRole("textbox", { name: "Regular expression" });
  await pattern.click();
  // Sent before the half second after which typing is written.
  await pattern.pressSequentially("x");
  await pattern.press("Enter");
  await page.getByText("Not quite yet!").waitFor();
  // Removes the "x", so that the second answer is exactly \d.
  await pattern.press("Backspace");
  await pattern.pressSequentially("\\d");
  await pattern.press("Enter");
  await page.getByText("All tests passed!").waitFor();
  await page.getByText("1 of 18 completed").waitFor();

  await page.getByRole("button", { name: "Compare stats" }).click();
  await page.getByText("You are the first solver.").waitFor();
  await page.getByRole("link", { name: "Next task" }).click();
  await page.getByText("Shorter answers rank higher").waitFor();
  expect(errors).toEqual([]);
});
