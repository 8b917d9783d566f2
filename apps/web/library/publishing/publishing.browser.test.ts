/*
 * Runs the publish dialog in a browser against a faked library route, which first answers with 503
 * and then with a fragment. A draft is followed through Escape, which keeps it, and after the
 * failed attempt through Cancel, which empties it. The second attempt must then carry the save
 * code of the first.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

test("what was typed for an entry outlives the dialog, and one publication stays one", async () => {
  const page = await openModulePage({ reducedMotion: "reduce" });
  const codes: string[] = [];
  const answers = [{ status: 503 }, { json: { permalinkFragment: "abc123" } }];
  await page.route("**/api/library", (route) => {
    codes.push(route.request().postDataJSON().saveCode);
    return route.fulfill(answers.shift());
  });
  const shell = await page.evaluateHandle(() => import("/apps/web/shell/start/page.fixture.ts"));
  await shell.evaluate(({ startPage, newTab, anna }) => startPage("workspace", newTab, "/", anna));
  await page.getByRole("textbox", { name: "Regular expression" }).fill("a+");
  await page.getByRole("textbox", { name: "Test string" }).fill("secret");

  const open = page.getByRole("button", { name: "Publish to Library" });
  const dialog = page.getByRole("dialog", { name: "Publish to the Community Library" });
  const description = dialog.getByPlaceholder("Description of workspace");
  await open.click();
  await dialog.getByText("Whoever can read it also gets: Test strings (1)").waitFor();
  await dialog.getByPlaceholder("Title of workspace").fill("Letters");
  await description.fill("Written in an hour.");
  await page.keyboard.press("Escape");
  // The popup has to be gone before it is opened again; otherwise the description read below could
  // come from the old one and not from the kept draft.
  await dialog.waitFor({ state: "detached" });
  await open.click();
  expect(await description.inputValue()).toBe("Written in an hour.");

  const publish = dialog.getByRole("button", { name: "Publish" });
  await publish.click();
  await page.getByText("The server cannot be reached.").first().waitFor();
  await dialog.getByRole("button", { name: "Cancel" }).click();
  await open.click();
  expect(await description.inputValue()).toBe("");
  await dialog.getByPlaceholder("Title of workspace").fill("Letters");
  await description.fill("Again.");
  await publish.click();
  await page.getByText("Your workspace has been published").first().waitFor();
  // The code is random, so the first one serves as the expected value. Comparing the whole list
  // also proves that exactly two requests were made.
  expect(codes).toEqual([codes[0], codes[0]]);
});
