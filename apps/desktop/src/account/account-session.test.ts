/*
 * Checks signing in and out of the desktop application against the user's own server, including
 * what survives a restart. Each desktop gets an OwnServer that answers its requests directly, and
 * both keep their files in one profile folder. A second desktop on the same folder therefore plays
 * the next start of the program. The tests act through the pages' runtime and then look at
 * cookies, at account.bin, at dialogs and at the server's answers. Much happens without a promise
 * to await, which is why they often wait with until.
 */
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { OwnServer } from "../network/own-server.ts";
import { createContent, createDraft } from "../test-support/drafts.ts";
import { createTestFolder, TestDesktop } from "../test-support/test-desktop.ts";

/** An application with the server of its user. */
function createDesktop(profile = createTestFolder()): TestDesktop {
  // The server's data lies inside the profile, so a later desktop with the same profile meets the
  // same accounts.
  const server = new OwnServer(join(profile, "server"), () => {});
  onTestFinished(() => server.close());
  const desktop = new TestDesktop(profile);
  // Set before the caller runs the desktop, as requests may go out from the start.
  desktop.host.answerFetch = server.send;
  return desktop;
}

/** Who is signed in, as the shell page was last told. */
function getAccount({ shell }: TestDesktop) {
  // Stays null if there is no shell yet. Otherwise onAccess calls the listener at once with the
  // present state and returns the function that ends the subscription, which is called straight
  // away.
  let account: unknown = null;
  shell?.runtime.onAccess((access) => {
    account = access.account;
  })();
  return account;
}

test("whoever sits at the computer signs in without a browser, and stays signed in", async () => {
  const profile = createTestFolder();
  const desktop = await createDesktop(profile).run();
  const phases: unknown[] = [];
  // The listener is added before signIn, or phases that pass during it would be missed.
  desktop.shell!.runtime.onSignInPhase((phase) => phases.push(phase));
  expect(await desktop.active.runtime.signIn()).toBe(true);
  // No address was handed to the system to open.
  expect(desktop.host.system.opened).toEqual([]);
  // Nothing covers the window for it.
  expect(new Set(phases)).toEqual(new Set([null]));
  expect(getAccount(desktop)).toMatchObject({ signedIn: true });
  // The pages' requests carry the session, and no copy of it is left elsewhere.
  const settings = await desktop.host.request("svlb://editor/api/user/settings");
  expect(settings.status).toBe(200);
  // The same name leads to the same session in memory. The sign-in used it for a while and has to
  // have emptied it.
  expect(await desktop.host.sessions.inMemory("desktop-sign-in").cookies()).toEqual([]);
  await desktop.quit();

  const next = createDesktop(profile);
  // A new test host starts without cookies. They are carried over by hand, as a browser's storage
  // on disk would do it.
  for (const cookie of await desktop.host.sessions.default.cookies()) {
    await next.host.sessions.default.setCookie("http://127.0.0.1", cookie);
  }
  await next.run();
  // Nobody calls signIn this time: the account has to come back from the profile and the cookies.
  await next.until(() => getAccount(next));
});

test("signing out keeps tabs and texts, and leaves nothing of the account", async () => {
  const profile = createTestFolder();
  const desktop = await createDesktop(profile).run();
  await desktop.active.runtime.signIn();
  const { id } = desktop.active;
  desktop.active.draft = createDraft({ workspace: createContent({ regex: "kept" }) });
  // Signing out replaces the shell. The old one is kept to tell when the new one is there.
  const before = desktop.shell;
  // The page that asks is itself replaced, so the outcome of its call says nothing; the waiting
  // below does.
  await desktop.shell!.runtime.signOut().catch(() => {});
  await desktop.until(() => desktop.shell !== before && desktop.model.activeId);
  await desktop.until(() => desktop.active.handoff?.tab.workspace);
  // The tab is the same one, and its text was handed over to the new page.
  expect(desktop.active.id).toBe(id);
  expect(desktop.active.handoff?.tab.workspace?.regex).toBe("kept");
  expect(desktop.shell!.runtime.bootstrap.access.account).toBe(null);
  expect(existsSync(join(profile, "account.bin"))).toBe(false);
  expect(await desktop.host.sessions.default.cookies()).toEqual([]);
  // The application's own requests are anonymous again, so the server refuses the settings that it
  // gave out while signed in.
  expect((await desktop.host.request("svlb://editor/api/user/settings")).status).toBe(401);
});

test("an account that was deleted on the server is signed out here", async () => {
  const desktop = await createDesktop().run();
  await desktop.active.runtime.signIn();
  // This goes to the server past the account handling of the application, which learns of it at
  // the next refresh.
  await desktop.host.request("svlb://editor/api/user", { method: "DELETE" });
  const before = desktop.shell;
  // Not awaited, because the refresh ends in a new shell, as signing out does.
  void desktop.active.runtime.refreshAccess(true).catch(() => {});
  await desktop.until(() => desktop.shell !== before && desktop.model.activeId);
  expect(desktop.shell!.runtime.bootstrap.access.account).toBe(null);
});

test("nobody needs a keyring for their own server, nor who has lost the one they had", async () => {
  const profile = createTestFolder();
  const desktop = createDesktop(profile);
  // The state has to be set before run, so that it holds from the start.
  desktop.host.secureStorage.state = "missing";
  await desktop.run();
  expect(await desktop.active.runtime.signIn()).toBe(true);
  await desktop.quit();

  // Without a keyring no cookie outlives the program.
  const next = createDesktop(profile);
  // No cookies are copied to this host, unlike in the test of the first sign-in. The account still
  // has to return, with a session that the server accepts.
  next.host.secureStorage.state = "locked";
  await next.run();
  await next.until(() => getAccount(next));
  expect((await next.host.request("svlb://editor/api/user/tags")).status).toBe(200);
  // A locked keyring is no reason for a message here, since nothing needs it.
  expect(next.host.dialogs.messages).toEqual([]);
});

test("a record that an earlier version encrypted is read as long as there is its key", async () => {
  const profile = createTestFolder();
  const file = join(profile, "account.bin");
  const first = await createDesktop(profile).run();
  await first.active.runtime.signIn();
  // The record is plain text by now. Encrypting it with the host's storage gives the form that an
  // earlier version left behind.
  const encrypted = await first.host.secureStorage.encrypt(readFileSync(file, "utf8"));
  await first.quit();
  // Written after the first desktop has quit, so that it can't overwrite the file any more.
  writeFileSync(file, encrypted);
  const second = createDesktop(profile);
  await second.run();
  await second.until(() => getAccount(second));
  await second.quit();

  // The same record in a fresh profile, but with the keyring locked: it can't be read, which has
  // to lead to a message and must not stand in the way of a new sign-in.
  const other = createTestFolder();
  writeFileSync(join(other, "account.bin"), encrypted);
  const locked = createDesktop(other);
  locked.host.secureStorage.state = "locked";
  await locked.run();
  await locked.until(() => locked.host.dialogs.messages.length);
  expect(await locked.active.runtime.signIn()).toBe(true);
});

test("an account that cannot be read is forgotten, with a notice", async () => {
  const profile = createTestFolder();
  // Neither a readable record nor something that could be decrypted.
  writeFileSync(join(profile, "account.bin"), "damaged");
  const desktop = await createDesktop(profile).run();
  await desktop.until(() => desktop.host.dialogs.messages.length);
  expect(desktop.host.dialogs.messages[0]?.detail).toBe(
    "The app cannot read your saved account. Sign in again. Your local drafts are kept.",
  );
  // The file is removed, so the next start doesn't stumble over it again.
  expect(existsSync(join(profile, "account.bin"))).toBe(false);
});
