/*
 * Drives saving in a real browser while the tests play the server. `openEditor` intercepts the
 * save requests, starts the page with the pattern `a+` and returns helpers that push events into
 * it. Most tests take their answers from a list with `shift()`, so the number and order of
 * requests matter, and what is left in the list shows what was never sent. Requests that a test
 * holds back let it decide what happens before an answer arrives.
 */
import type { Route } from "playwright-core";
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";
import { content } from "../../../backend/src/test-support/test-server.ts";

/** Opens an editor whose saves are answered by the test, for Anna or for somebody without an account. */
async function openEditor(answerSave: (route: Route) => Promise<void>, isSignedIn = false) {
  const page = await openModulePage({ reducedMotion: "reduce" });
  // A single `*` does not cross a slash: this catches `/api/workspace` with or without a query,
  // but not `/api/workspace/abc123/1`, which the tests answer separately.
  await page.route("**/api/workspace*", answerSave);
  // The handle keeps the module inside the page, so that `tell` can later call `push` on the same
  // instance that started it.
  const shell = await page.evaluateHandle(() => import("/apps/web/shell/start/page.fixture.ts"));
  await shell.evaluate(
    ({ startPage, newTab, anna }, signedIn) =>
      startPage("workspace", newTab, "/", signedIn ? anna : null),
    isSignedIn,
  );
  const pattern = page.getByRole("textbox", { name: "Regular expression" });
  await pattern.fill("a+");
  return {
    page,
    pattern,
    /** Everything arrives at the same moment. */
    tell: (subscription: string, ...values: unknown[]) =>
      shell.evaluate(
        ({ push }, news) => {
          for (const value of news.values) push(news.subscription, value);
        },
        { subscription, values },
      ),
    // Fits a workspace without a destination, where the save action opens the dialog of choices.
    // "Save to file…" matches the pattern as well, and the server button stands after it, hence
    // `last()`.
    async save() {
      await this.tell("onWorkspaceAction", "save");
      await page
        .getByRole("button", { name: /^Save (to|with)/ })
        .last()
        .click();
    },
  };
}

/**
 * The answer to a successful save by somebody without an account: the first delete code is for the
 * whole workspace, the second for this version.
 */
const saved = {
  ...{ permalinkFragment: "abc123", version: 1, savedToAccount: false, isLibraryEntry: false },
  ...{ permalinkDeleteCode: "all", permalinkVersionDeleteCode: "one" },
};

test("a save that fails says so, the work stays, and the next one succeeds", async () => {
  // One answer more than the test should use: two failures, the first success and one update take
  // four, and the fifth must remain.
  const answers = [503, 413, 200, 200, 200];
  const codes: string[] = [];
  const editor = await openEditor((route) => {
    // The code sent with each save is kept, to compare repeated attempts with a really new save.
    codes.push(route.request().postDataJSON().saveCode);
    return route.fulfill({ status: answers.shift(), json: saved });
  });
  const { page, pattern } = editor;
  const dialog = page.getByRole("dialog", { name: "Save Workspace" });
  const close = () => dialog.getByRole("button", { name: "Close" }).last().click();
  await editor.save();
  await dialog.getByText("Unable to save your workspace.").waitFor();
  await close();
  await editor.save();
  await page.getByText("This workspace is too large to save.").first().waitFor();
  await close();
  expect(await pattern.innerText()).toBe("a+");

  await pattern.fill("aa+");
  await editor.save();
  const links = dialog.getByRole("textbox");
  // The access link takes the focus by itself, so it can be copied without a click.
  await links.first().and(page.locator(":focus")).waitFor();
  const origin = new URL(page.url()).origin;
  expect(await links.evaluateAll((all: HTMLInputElement[]) => all.map((it) => it.value))).toEqual([
    `${origin}/r/abc123/1`,
    `${origin}/delete/all`,
    `${origin}/delete/1/one`,
  ]);
  // A successful save also moves the page to the address of the saved version.
  expect(page.url()).toBe(`${origin}/r/abc123/1`);
  await close();
  // Nothing has changed since.
  await editor.tell("onWorkspaceAction", "save");
  // An unchanged workspace is stopped before anything is sent, so this step takes no answer from
  // the list.
  await page.getByText("This workspace is already saved").first().waitFor();

  // Asked for twice, a save is sent once.
  await pattern.fill("b+");
  await editor.tell("onWorkspaceAction", "save", "save");
  await page
    .getByRole("dialog", { name: "Update Workspace" })
    .getByRole("textbox")
    .first()
    .waitFor();
  // One 200 is left, which proves that the second `save` of the pair caused no request of its own.
  expect(answers).toEqual([200]);
  // The server may have saved before the first answer was lost: only a new code makes another save.
  expect(codes).toEqual([codes[0], codes[0], codes[0], codes[3]]);
  expect(codes[3]).not.toBe(codes[0]);
});

test("a save that was asked for by a double click tells where the workspace is", async () => {
  const editor = await openEditor((route) => route.fulfill({ json: saved }));
  const { page } = editor;
  // The popup's code is caught here and not passed on, so the dialog is open but has nothing to
  // show yet.
  const dialogCode: Route[] = [];
  await page.route("**/cloud-save-popup*", (route) => void dialogCode.push(route));
  await editor.save();
  await expect.poll(() => dialogCode.length).toBe(1);
  // Stands for the second click of a double click: it lands outside the popup while that is still
  // loading and must not dismiss the dialog.
  await page.mouse.click(5, 5);
  await dialogCode[0]!.continue();
  await page.getByRole("dialog", { name: "Save Workspace" }).getByText("Access Link").waitFor();
});

test("an answer that comes late leaves the next workspace alone", async () => {
  // The save request is held without an answer until the user has moved on to another workspace.
  const requests: Route[] = [];
  const editor = await openEditor(async (route) => {
    requests.push(route);
  });
  const { page, pattern } = editor;
  const dialog = page.getByRole("dialog", { name: "Save Workspace" });
  await editor.save();
  await dialog.getByText("Please wait").waitFor();
  // Escape must not close the dialog while the save is under way; the count on the next line
  // confirms that it is still there.
  await page.keyboard.press("Escape");
  expect(await dialog.count()).toBe(1);
  // Polled, because the code that sends the request is itself imported first and the dialog may
  // show earlier.
  await expect.poll(() => requests.length).toBe(1);

  const next = new URL("/?regex=b", page.url()).href;
  await editor.tell("onNavigate", next);
  await page.getByRole("button", { name: "Discard Changes" }).click();
  await dialog.waitFor({ state: "detached" });
  await expect.poll(() => pattern.innerText()).toBe("b");
  // The wait is set up before the answer is given; started afterwards, it could miss the response.
  const answered = page.waitForResponse("**/api/workspace");
  await requests[0]!.fulfill({ json: saved });
  await answered;
  await page.getByRole("button", { name: "Save & Share" }).click();
  // Had the late answer been applied, the address would have become that of `abc123` and an entry
  // for its version would have appeared.
  expect(page.url()).toBe(next);
  expect(await page.getByRole("button", { name: /Current Version/ }).count()).toBe(0);
  expect(page.errors).toEqual([]);
});

test.each([
  [403, "This workspace belongs to an account"],
  [404, "This workspace was deleted"],
])("a refusal of %d is explained, and a public copy made only when asked", async (status, why) => {
  // The first save succeeds and creates the permalink; the refusal meets the update that follows.
  const answers = [200, status];
  const editor = await openEditor((route) =>
    route.fulfill({ status: answers.shift(), json: saved }),
  );
  const { page, pattern } = editor;
  // Reading the version is refused with the same status, so the page gets a consistent picture if
  // it asks.
  await page.route("**/api/workspace/abc123/1", (route) => route.fulfill({ status }));
  const close = () =>
    page.getByRole("dialog").getByRole("button", { name: "Close" }).last().click();
  await editor.save();
  await page.getByRole("dialog").getByRole("textbox").first().waitFor();
  await close();
  await pattern.fill("secret");
  await editor.tell("onWorkspaceAction", "save");
  await page.getByText(why).waitFor();
  await close();
  // After the refusal the same action no longer updates but opens the choices. The label speaks of
  // a copy, the note says that it would be public, and nothing is sent until the user picks it.
  await editor.tell("onWorkspaceAction", "save");
  await page.getByRole("button", { name: /^Create a copy on .* Public workspace/ }).waitFor();
});

test("who saves into another's workspace is told so once, and of each version that came meanwhile", async () => {
  const asked: string[] = [];
  // The first update is refused with a conflict, the next two are accepted as versions 3 and 4.
  const answers = [
    { status: 409, json: { error: "Version 2 has come since" } },
    { json: { ...saved, version: 3 } },
    { json: { ...saved, version: 4 } },
  ];
  const editor = await openEditor((route) => {
    asked.push(new URL(route.request().url()).search);
    return route.fulfill(answers.shift());
  });
  const { page, pattern } = editor;
  const opened = { permalinkFragment: "abc123", version: 1, isOwner: false, isEditable: true };
  // The order of the spreads matters: `regex` replaces the one in `content`, and `opened` comes
  // last. The result may be edited but belongs to somebody else, which is what makes the dialog
  // ask.
  const workspace = { preferredEditorMode: "match", ...content, regex: "theirs", ...opened };
  await page.route("**/api/workspace/abc123/1", (route) => route.fulfill({ json: workspace }));
  // The list ends with version 2, the one that the notice is to name after the conflict.
  const versions = [1, 2].map((version) => ({ version, preferredEditorMode: "match" }));
  const list = { permalinkFragment: "abc123", versions };
  await page.route("**/api/workspace/abc123", (route) => route.fulfill({ json: list }));
  await editor.tell("onNavigate", new URL("/r/abc123/1", page.url()).href);
  const discard = page.getByRole("button", { name: "Discard Changes" });
  await discard.click();
  // As long as it is there, no key reaches the page.
  await discard.waitFor({ state: "detached" });
  await pattern.getByText("theirs").waitFor();

  await pattern.fill("mine");
  await editor.tell("onWorkspaceAction", "save");
  const update = page.getByRole("button", { name: /^Update Workspace/ });
  await update.getByText("This workspace is not yours.").waitFor();
  // Nothing may be sent before the user has agreed to who reads the version.
  expect(asked).toEqual([]);
  await update.click();
  // The first click was sent for version 1 and refused, so the dialog is back, now with a link to
  // version 2.
  await page.getByRole("link", { name: "Version 2" }).waitFor();
  await update.click();
  const dialog = page.getByRole("dialog", { name: "Update Workspace" });
  await page.waitForURL("**/r/abc123/3");
  await dialog.getByRole("button", { name: "Close" }).last().click();
  // The user has agreed before and no other version has come since, so this save goes straight
  // through to its result.
  await pattern.fill("more");
  await editor.tell("onWorkspaceAction", "save");
  await dialog.getByRole("textbox").first().waitFor();
  // The base moves from the opened version 1 to the announced 2, and then to 3, which the user's
  // own save has created.
  expect(asked).toEqual(["?basedOn=1", "?basedOn=2", "?basedOn=3"]);
});

test("who has signed in since is asked again before others read the next version", async () => {
  // A single answer, for the first save; the update at the end is asked about and not sent.
  const answers = [{ json: saved }];
  const editor = await openEditor((route) => route.fulfill(answers.shift()));
  const { page, pattern } = editor;
  await editor.save();
  const dialog = page.getByRole("dialog", { name: "Save Workspace" });
  await dialog.getByRole("textbox").first().waitFor();
  await dialog.getByRole("button", { name: "Close" }).last().click();
  await page.route("**/api/workspace/abc123/1", (route) =>
    route.fulfill({ json: { ...saved, isEditable: true } }),
  );
  const { anna } = await page.evaluate(() => import("/apps/web/shell/start/page.fixture.ts"));
  await editor.tell("onAccess", { account: anna, allowAnonymousAssistantUsage: false });
  // Waits until the page shows the account, since a save before that would still count as that of
  // the anonymous user.
  await page.getByRole("button", { name: "Anna" }).waitFor();
  await pattern.fill("secret");
  await editor.tell("onWorkspaceAction", "save");
  // An agreement is remembered together with the user's id. Signing in changes the id, so the
  // earlier one no longer matches and the question returns.
  await page.getByRole("button", { name: /^Update Workspace.*Public workspace/ }).waitFor();
  expect(page.errors).toEqual([]);
});

// The cases are an account that chose private, one that has chosen nothing, which means public,
// and one whose settings cannot be read. The last must end up private, not at the public default.
test.each([
  [{ json: { saveMode: "private" } }, "private"],
  [{ json: {} }, "public"],
  [{ status: 503 }, "private"],
])("with the account's settings answered by %j a new workspace is %s", async (answer, mode) => {
  const modes: string[] = [];
  const editor = await openEditor((route) => {
    modes.push(route.request().postDataJSON().saveMode);
    return route.fulfill({ json: { ...saved, savedToAccount: true } });
  }, true);
  const { page } = editor;
  // Has to be in place before the save action, because the popup asks for the settings when it
  // mounts.
  await page.route("**/api/user/settings", (route) => route.fulfill(answer));
  await editor.tell("onWorkspaceAction", "save");
  // The button's name joins label and note, so the mode is checked as the user reads it. The click
  // waits until the button is enabled, which happens once the settings request has ended.
  await page.getByRole("button", { name: new RegExp(`^Save to .*${mode} workspace`, "i") }).click();
  await page.getByRole("dialog", { name: "Save Workspace" }).getByRole("textbox").first().waitFor();
  // The mode that is sent has to agree with the one that the button announced.
  expect(modes).toEqual([mode]);
});

test("a title that is typed while an account takes the workspace in stays", async () => {
  const editor = await openEditor((route) => route.fulfill({ json: saved }));
  const { page } = editor;
  // Requests for the saved version are collected unanswered, so that a stale answer can be
  // delivered in the middle of typing.
  const questions: Route[] = [];
  await page.route("**/api/workspace/abc123/1", (route) => void questions.push(route));
  await page.route("**/api/workspace/claim", (route) => route.fulfill({ json: [] }));
  await editor.save();
  const dialog = page.getByRole("dialog", { name: "Save Workspace" });
  await dialog.getByRole("textbox").first().waitFor();
  const { anna } = await page.evaluate(() => import("/apps/web/shell/start/page.fixture.ts"));
  await editor.tell("onAccess", { account: anna, allowAnonymousAssistantUsage: false });
  // Signing in makes the page ask about the version; this request must be out before the claim, or
  // its answer would not be outdated.
  await expect.poll(() => questions.length).toBe(1);
  await dialog.getByRole("button", { name: "Save to account" }).click();

  const title = dialog.getByPlaceholder("Insert a personal title");
  await title.click();
  // Typed key by key into whatever has the focus: if the field were replaced or reset meanwhile,
  // the second half would be lost and "My own" would not come out.
  await page.keyboard.type("My ");
  // Asked before the account had it.
  await questions[0]!.fulfill({ json: { permalinkFragment: "abc123", version: 1 } });
  await expect.poll(() => questions.length).toBe(2);
  await page.keyboard.type("own");
  expect(await title.inputValue()).toBe("My own");
  expect(await dialog.getByRole("button", { name: "Save title and tags" }).isEnabled()).toBe(true);
});

test("a failure to take the workspace into an account is gone with the next try", async () => {
  const editor = await openEditor((route) => route.fulfill({ json: saved }));
  const { page } = editor;
  // The first claim fails and the second succeeds, each started by a click of its own.
  const answers = [{ status: 500 }, { json: [] }];
  await page.route("**/api/workspace/claim", (route) => route.fulfill(answers.shift()));
  await page.route("**/api/workspace/abc123/1", (route) => route.fulfill({ status: 503 }));
  await editor.save();
  const claim = page.getByRole("button", { name: "Save to account" });
  await claim.waitFor();
  const { anna } = await page.evaluate(() => import("/apps/web/shell/start/page.fixture.ts"));
  await editor.tell("onAccess", { account: anna, allowAnonymousAssistantUsage: false });
  const failure = page.getByText("Unable to continue. Please try again.");
  await claim.click();
  await failure.waitFor();
  // The button must still be usable after the failure, for the retry goes through the same one.
  await claim.click();
  await page.getByText("Workspace added to your account.").waitFor();
  // The success message alone is not enough: the error of the first attempt has to leave the page
  // as well.
  await failure.waitFor({ state: "detached" });
});
