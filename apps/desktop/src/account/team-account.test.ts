/*
 * Drives the enterprise edition's account handling through a test desktop whose requests are
 * answered by a backend called directly as a function. A test opens a server, connects a desktop
 * to it, plays the browser's part of a sign-in and hands the resulting link back as the system
 * would. It then looks at call results, cookies, dialogs and the saved file. The host's fetch
 * handler is the switch between servers and failures, so it has to be set before the step that
 * makes the request. Changes of the account replace the shell, so tests wait for a new one instead
 * of for the call.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { type OwnBackend, openOwnBackend } from "@sievelab/backend";
import { afterAll, expect, onTestFinished, test, vi } from "vitest";
import { createContent, createDraft } from "../test-support/drafts.ts";
import { createTestFolder, TestDesktop } from "../test-support/test-desktop.ts";

// The edition whose user connects it to a server; it is chosen when the shell's code loads.
vi.hoisted(() => {
  // Hoisted code runs before the imports are evaluated, so the variable is already set when the
  // edition is chosen; the reset drops modules that were loaded before it.
  vi.resetModules();
  vi.stubEnv("SIEVELAB_EDITION", "enterprise");
});
// Modules that were evaluated as the enterprise edition must not stay cached for later users of
// the same module registry.
afterAll(() => void vi.resetModules());

const upstream = "https://regex.example.org";

/** A server with one person, whom it takes every browser for. */
async function openServer(): Promise<OwnBackend> {
  // A fresh folder per call keeps the people and sessions of two servers apart, even within one
  // test.
  const server = await openOwnBackend(join(createTestFolder(), "server"), "sievelab-enterprise");
  onTestFinished(() => server.close());
  return server;
}

/** An application that is connected to a server. */
async function connect(server: OwnBackend, profile = createTestFolder()): Promise<TestDesktop> {
  const desktop = new TestDesktop(profile);
  useServer(desktop, server);
  await desktop.run();
  const before = desktop.shell;
  // A successful connection unloads the page that made this call, so its promise is not awaited. A
  // new shell with an active tab shows that the change is over; a failure would show only in that
  // wait.
  void desktop.shell!.runtime.connectToServer(`${upstream}/`).catch(() => {});
  await desktop.until(() => desktop.shell !== before && desktop.model.activeId);
  await desktop.until(() => desktop.active);
  return desktop;
}

function useServer({ host }: TestDesktop, server: OwnBackend): void {
  // The address is not compared with the server's, so two servers can take turns behind the same
  // upstream.
  host.answerFetch = (url, options) => server.fetch(new Request(url, options));
}

/** Starts a sign-in, and goes through with it in the system's browser; gives the link that it ends at. */
async function useBrowser({ host, active, until }: TestDesktop, server: OwnBackend) {
  const { opened } = host.system;
  // The host keeps one list of opened addresses. Emptying it makes the first entry belong to this
  // sign-in and not to an earlier one.
  opened.length = 0;
  const result = active.runtime.signIn();
  // This only marks a rejection as handled while the test is still busy with the link; whoever
  // awaits the returned promise still gets the error.
  result.catch(() => {});
  await until(() => opened.length);
  const answer = await server.fetch(new Request(opened[0]!));
  return { result, link: new URL(answer.headers.get("location")!) };
}

const openLink = ({ host }: TestDesktop, link: URL) =>
  host.application.emit("openUrl", { url: link.href, cancel() {} });

test("the browser's answer signs in; what belongs to no sign-in is ignored", async () => {
  const server = await openServer();
  const desktop = await connect(server);
  const { result, link } = await useBrowser(desktop, server);
  const address = new URL(desktop.host.system.opened[0]!);
  // Only the hash of the verifier may pass through the browser. The verifier itself goes out
  // later, in the request that trades the code.
  expect([...address.searchParams.keys()]).toEqual(["state", "code_challenge"]);
  // The first one goes on.
  expect(await desktop.active.runtime.signIn()).toBe(false);

  // A copy, because the genuine link must keep its state for the second attempt; finishSignIn
  // compares the state with that of the sign-in under way.
  const foreign = new URL(link);
  foreign.searchParams.set("state", "foreign");
  openLink(desktop, foreign);
  openLink(desktop, link);
  expect(await result).toBe(true);
  expect((await desktop.host.request("svlb://editor/api/user/tags")).status).toBe(200);
});

test("without a keyring nobody signs in, and a locked one leaves the account as it is", async () => {
  const server = await openServer();
  const profile = createTestFolder();
  const desktop = await connect(server, profile);
  const { result, link } = await useBrowser(desktop, server);
  openLink(desktop, link);
  await result;
  await desktop.quit();
  const file = join(profile, "account.bin");
  const saved = readFileSync(file);
  // The record is JSON with the account in it, so this word would appear if it were written in the
  // clear. Latin-1 turns each byte into one character, so no byte sequence is lost in the search.
  expect(saved.toString("latin1")).not.toContain("signedIn");

  const locked = new TestDesktop(profile);
  useServer(locked, server);
  // Set before the start, because the file is read then. The refusal is remembered in the store,
  // which is why the later sign-in fails too, before a browser opens.
  locked.host.secureStorage.state = "locked";
  await locked.run();
  await locked.until(() => locked.host.dialogs.messages.length);
  const [notice] = locked.host.dialogs.messages;
  expect(notice?.detail).toContain("Your saved account is unchanged.");
  await expect(locked.active.runtime.signIn()).rejects.toThrow("unavailable");
  expect(readFileSync(file)).toEqual(saved);
  await locked.quit();

  // The keyring goes missing only after connecting, since connectToServer asks for secure storage
  // as well.
  const missing = await connect(server);
  missing.host.secureStorage.state = "missing";
  await expect(missing.active.runtime.signIn()).rejects.toThrow(
    "Secure account storage is unavailable.",
  );
});

test("a sign-in ends when the user gives up, refuses, or comes too late", async () => {
  const server = await openServer();
  const desktop = await connect(server);
  const cancelled = await useBrowser(desktop, server);
  await desktop.shell!.runtime.cancelSignIn();
  expect(await cancelled.result).toBe(false);

  const refused = await useBrowser(desktop, server);
  // With the error set, signIn answers false before it looks for a code; the next case has neither
  // and therefore throws.
  refused.link.searchParams.delete("code");
  refused.link.searchParams.set("error", "access_denied");
  openLink(desktop, refused.link);
  expect(await refused.result).toBe(false);

  const incomplete = await useBrowser(desktop, server);
  incomplete.link.searchParams.delete("code");
  openLink(desktop, incomplete.link);
  await expect(incomplete.result).rejects.toThrow("missing its authorization code");

  const late = await useBrowser(desktop, server);
  // The deadline was computed when the browser opened. Only Date.now moves, by 20 minutes, so the
  // timer has not fired and the check after the answer has to reject.
  const clock = vi.spyOn(Date, "now").mockReturnValue(Date.now() + 20 * 60_000);
  openLink(desktop, late.link);
  await expect(late.result).rejects.toThrow("Sign-in timed out. Please try again.");
  clock.mockRestore();
});

test("who has lost their session signs in again and goes on, or is signed out", async () => {
  const server = await openServer();
  const desktop = await connect(server);
  const { host, until } = desktop;
  const first = await useBrowser(desktop, server);
  openLink(desktop, first.link);
  await first.result;

  // Ends the session on the server only. The desktop keeps its cookies and its record, and this
  // mismatch is what makes refreshAccess ask the user.
  const endSession = async () => {
    const cookies = await host.sessions.default.cookies();
    const cookie = cookies.map(({ name, value }) => `${name}=${value}`).join("; ");
    const headers = { cookie };
    await server.fetch(new Request(`${upstream}/api/session`, { method: "DELETE", headers }));
    // Not even what needs no account is answered as if there had never been one.
    expect((await host.request("svlb://editor/api/library")).status).toBe(401);
  };
  await endSession();
  host.system.opened.length = 0;
  host.dialogs.answerMessage = () => 1;
  // Two pages notice it: the user is asked once.
  const { runtime } = desktop.active;
  // Not awaited yet, since the renewal needs the browser's answer from below. The first call to
  // reach #renewSession sets #renewal, and another one that gets there shares that promise instead
  // of asking again.
  const answers = Promise.all([runtime.refreshAccess(), runtime.refreshAccess()]);
  await until(() => host.system.opened.length);
  const page = await server.fetch(new Request(host.system.opened[0]!));
  openLink(desktop, new URL(page.headers.get("location")!));
  for (const { account } of await answers) expect(account).toMatchObject({ signedIn: true });
  expect(host.dialogs.messages.map(({ message }) => message)).toEqual([
    "Your session has ended. Sign in again to go on.",
  ]);
  expect((await host.request("svlb://editor/api/user/tags")).status).toBe(200);

  await endSession();
  // Neither a stray key nor a window that closes signs anybody out.
  host.dialogs.answerMessage = ({ cancelButton }) => cancelButton;
  // Giving no answer leaves the record alone, so the account is still reported although the server
  // has ended its session.
  expect((await runtime.refreshAccess()).account).toMatchObject({ signedIn: true });

  host.dialogs.answerMessage = () => 0;
  const before = desktop.shell;
  void desktop.active.runtime.refreshAccess().catch(() => {});
  await until(() => desktop.shell !== before && desktop.model.activeId);
  expect(desktop.shell!.runtime.bootstrap.access.account).toBe(null);
  // The same request got 401 with the ended session's cookies; 200 shows that signing out has
  // removed them and the pages now ask anonymously.
  expect((await host.request("svlb://editor/api/library")).status).toBe(200);
});

test("a server that was away when somebody signed out ends their session later", async () => {
  const server = await openServer();
  const desktop = await connect(server);
  const { host, until } = desktop;
  const { result, link } = await useBrowser(desktop, server);
  openLink(desktop, link);
  await result;
  // Read before signing out, which clears the cookies; afterwards the server can only be asked
  // about this session with the copy.
  const [{ name, value } = { name: "", value: "" }] = await host.sessions.default.cookies();
  const askWithSession = () => {
    const headers = { cookie: `${name}=${value}` };
    return server.fetch(new Request(`${upstream}/api/user/tags`, { headers }));
  };
  // The spy must be in place before the sign-out, so that the interval started by the failed
  // request is recorded.
  const timers = vi.spyOn(globalThis, "setInterval");
  onTestFinished(() => timers.mockRestore());
  const before = desktop.shell;
  host.answerFetch = () => Promise.reject(new Error("refused"));
  void desktop.shell!.runtime.signOut().catch(() => {});
  await until(() => desktop.shell !== before && desktop.model.activeId);
  expect((await askWithSession()).status).toBe(200);

  useServer(desktop, server);
  // The callback is found by its delay of 60,000 ms and called by hand, which saves waiting a
  // minute. The server has to be reachable again by then.
  const [retry] = timers.mock.calls.find(([, delay]) => delay === 60_000)!;
  await retry();
  expect((await askWithSession()).status).toBe(401);
});

test("somebody else who signs in finds the tabs, but nothing of the other account", async () => {
  const [annas, bens] = [await openServer(), await openServer()];
  const desktop = await connect(annas);
  const anna = await useBrowser(desktop, annas);
  openLink(desktop, anna.link);
  await anna.result;
  desktop.active.draft = createDraft({ workspace: createContent({ regex: "kept" }) });
  const { id } = desktop.active;
  const before = { shell: desktop.shell, cookies: await desktop.host.sessions.default.cookies() };

  // Anna is not signed out first. Her user ID is still in the record when Ben's session arrives,
  // and the difference sends signInWithCode to switchAccount instead of simply accepting the
  // session.
  useServer(desktop, bens);
  const ben = await useBrowser(desktop, bens);
  openLink(desktop, ben.link);
  await desktop.until(() => desktop.shell !== before.shell && desktop.model.activeId);
  await desktop.until(() => desktop.active.handoff?.tab.workspace);
  expect(desktop.active.id).toBe(id);
  expect(desktop.active.handoff?.tab.workspace?.regex).toBe("kept");
  const cookies = await desktop.host.sessions.default.cookies();
  // Exactly one cookie with another value: Anna's was cleared before Ben's was copied in.
  expect(cookies).toHaveLength(1);
  expect(cookies[0]?.value).not.toBe(before.cookies[0]?.value);
});

test("the server is remembered with the account, and never the public one", async () => {
  const server = await openServer();
  const profile = createTestFolder();
  const desktop = await connect(server, profile);
  const { connectToServer } = desktop.shell!.runtime;
  // This address parses, so it is refused by what normalizeUpstream makes of it; the next one has
  // no scheme and already fails URL.canParse.
  await expect(connectToServer("http://127.0.0.1:47474")).rejects.toThrow(
    "Enter the address of your enterprise server.",
  );
  await expect(connectToServer("regex.example.org")).rejects.toThrow("Enter the address");
  await expect(connectToServer("http://regex.example.org")).rejects.toThrow("Use HTTPS");
  const { answerFetch } = desktop.host;
  // The new server is asked before anything is changed, so a failed attempt leaves this shell and
  // its connection in use for the next one.
  desktop.host.answerFetch = () => Promise.reject(new Error("refused"));
  await expect(connectToServer("https://nobody.example.org")).rejects.toThrow(
    "Could not connect to nobody.example.org.",
  );
  desktop.host.answerFetch = async () => new Response("<!doctype html>");
  await expect(connectToServer("https://wifi.example.org")).rejects.toThrow(
    "Could not connect to wifi.example.org. Check the server address",
  );
  // Node's fetch reports a network failure as a TypeError with the real reason in its cause, and
  // the message for the user is taken from there.
  const cause = { code: "SELF_SIGNED_CERT_IN_CHAIN", message: "self-signed certificate" };
  desktop.host.answerFetch = () => Promise.reject(new TypeError("fetch failed", { cause }));
  // This is the current server, yet it is asked again: connectToServer returns early only when
  // somebody is signed in there.
  await expect(connectToServer("https://regex.example.org")).rejects.toThrow(
    "The certificate of regex.example.org is not trusted: self-signed certificate.",
  );
  desktop.host.answerFetch = answerFetch;
  await desktop.quit();
  const next = new TestDesktop(profile);
  useServer(next, server);
  // Nobody signed in with this profile. The server is remembered all the same, because changing to
  // no account saves a record with a null account in this edition.
  expect((await next.run()).shell!.runtime.bootstrap.upstream).toBe(upstream);
});
