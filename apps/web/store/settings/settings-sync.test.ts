/*
 * Plays windows on several computers against one in-memory server and checks which settings win.
 * `openWindow` builds a store on a computer's storage, signs somebody in and takes in the account;
 * a test then dispatches changes and moves the fake clock past the sending delay. Storage and
 * server outlive a window, and through them one visit affects the next. The stories cover merging
 * between computers and people, and the tests after them cover timing, failures, overlapping
 * requests and language.
 */
import { configureStore } from "@reduxjs/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "../../page/index.ts";
import { appReducer } from "../root-state.ts";
import { createStoreListeners } from "../store-listeners.ts";
import { SIGNED_OUT_USER, sessionUpdated } from "../user-slice.ts";
import type { Settings } from "./settings.ts";
import { settingsReset, settingsUpdated } from "./settings-slice.ts";
import { persistSettings } from "./settings-storage.ts";
import { syncSettings } from "./settings-sync.ts";

const HOUR = 3_600_000;

const reportShellError = vi.fn();

beforeEach(() => {
  // The sending delay, the retries and `Date.now` all follow this clock, so nothing happens later
  // unless a test moves it.
  vi.useFakeTimers();
  vi.stubGlobal("window", {
    desktopRuntime: { reportShellError, bootstrap: { upstream: "https://regex.example.org" } },
  });
  vi.spyOn(console, "warn").mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  // The spy is made once for all the tests, so its calls have to be dropped between them.
  reportShellError.mockClear();
});

/** A server with the settings of two people, whose clock is wrong. */
function createServer(clockError = 0) {
  const accounts: Record<number, Partial<Settings>> = { 1: {}, 2: {} };
  return {
    isReachable: true,
    accounts,
    received: [] as Partial<Settings>[],
    async answer<Answer>(work: () => Answer): Promise<Answer> {
      // Checked before the work is done, so an offline request neither changes the account nor
      // shows up in `received`.
      if (!this.isReachable) throw new Error("offline");
      return work();
    },
    change(userId: number, changes: Partial<Settings>) {
      return this.answer(() => {
        this.received.push(changes);
        // The server stamps changes by its own clock, which may run ahead of or behind that of the
        // computers.
        const updatedAt = Date.now() + clockError;
        accounts[userId] = { ...accounts[userId], ...changes, updatedAt };
      });
    },
  };
}

/** Opens the window of a computer, which keeps what is in its storage. */
async function openWindow(
  server: ReturnType<typeof createServer>,
  storage: Map<string, string>,
  userId: number | null,
  draw = () => {},
) {
  // Replaces the storage of the window opened before, so a test should be done with that window by
  // now.
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
  });
  const listeners = createStoreListeners();
  const store = configureStore({
    reducer: appReducer,
    middleware: (defaults) => defaults().prepend(listeners.middleware),
  });
  // Has to come before the account is read: where nothing is remembered about accounts, the
  // restored settings are what counts as chosen here.
  persistSettings(store);
  const takeAccountSettings = syncSettings(store, listeners, {
    read: () => server.answer(() => server.accounts[userId ?? 0] ?? {}),
    change: (changes) => server.change(userId ?? 0, changes),
  });
  // Comes after `syncSettings`, which starts to listen for the drawing, and before the account is
  // read, whose language then comes too late.
  draw();
  const user = { ...SIGNED_OUT_USER, userId, signedIn: userId !== null };
  // The exchange ends at once while nobody is signed in, so the session must be in the store
  // first.
  store.dispatch(sessionUpdated({ user, allowAnonymousAssistantUsage: false }));
  // Offline, the first read fails; the window still opens with what its storage held.
  await takeAccountSettings().catch(() => {});
  return store;
}

/** Somebody opens the window of a computer, changes settings, sees what they are then, and goes. */
interface Visit {
  at: "desk" | "laptop";
  by: "Anna" | "Ben" | "nobody";
  isOffline?: true;
  changes?: Partial<Settings> | "reset";
  /**
   * Matched as a part of the settings; what a visit does not name is not checked.
   */
  sees: Partial<Settings>;
}

const PEOPLE = { Anna: 1, Ben: 2, nobody: null };
const anna = { at: "desk", by: "Anna" } as const;
const annaOnTheWay = { at: "laptop", by: "Anna" } as const;
const nobody = { at: "desk", by: "nobody" } as const;
const PUBLIC: Partial<Settings> = { saveMode: "public" };
const LOCKED: Partial<Settings> = { saveMode: "locked" };
const PRIVATE: Partial<Settings> = { saveMode: "private" };
const AUTO: Partial<Settings> = { theme: "auto" };
const LIGHT: Partial<Settings> = { theme: "light" };
const DARK: Partial<Settings> = { theme: "dark" };

/**
 * Visits run in order on shared storages. In the third story the desk chooses dark offline, when
 * it last knew auto; the account has light by the next visit, so light stays. Without that change
 * elsewhere, dark would have been sent. `saveMode` is the exception: private wins over locked, and
 * locked over public, whichever side chose it.
 */
const stories: [string, Visit[]][] = [
  [
    "two computers keep each other's changes",
    [
      { ...anna, changes: PRIVATE, sees: PRIVATE },
      { ...annaOnTheWay, changes: DARK, sees: { ...PRIVATE, ...DARK } },
      { ...anna, sees: { ...PRIVATE, ...DARK } },
    ],
  ],
  [
    "what is changed offline arrives later, and takes nothing else along",
    [
      { ...anna, changes: LIGHT, sees: LIGHT },
      { ...anna, isOffline: true, changes: PRIVATE, sees: PRIVATE },
      { ...annaOnTheWay, changes: DARK, sees: { ...PUBLIC, ...DARK } },
      { ...anna, sees: { ...PRIVATE, ...DARK } },
      { ...annaOnTheWay, sees: { ...PRIVATE, ...DARK } },
    ],
  ],
  [
    "what another computer has changed meanwhile stays",
    [
      { ...anna, sees: AUTO },
      { ...anna, isOffline: true, changes: DARK, sees: DARK },
      { ...annaOnTheWay, changes: LIGHT, sees: LIGHT },
      { ...anna, sees: LIGHT },
    ],
  ],
  [
    "of two ways to save the more private one stays, wherever it was chosen",
    [
      { ...anna, sees: PUBLIC },
      { ...anna, isOffline: true, changes: PRIVATE, sees: PRIVATE },
      { ...annaOnTheWay, changes: LOCKED, sees: LOCKED },
      { ...anna, sees: PRIVATE },
      { ...anna, isOffline: true, changes: PUBLIC, sees: PUBLIC },
      { ...annaOnTheWay, changes: LOCKED, sees: LOCKED },
      { ...anna, sees: LOCKED },
    ],
  ],
  [
    "a reset changes what was not the default here, and nothing that is newer elsewhere",
    [
      { ...anna, changes: DARK, sees: DARK },
      { ...anna, isOffline: true, changes: "reset", sees: { ...PUBLIC, ...AUTO } },
      { ...annaOnTheWay, changes: PRIVATE, sees: { ...PRIVATE, ...DARK } },
      { ...anna, sees: { ...PRIVATE, ...AUTO } },
      { ...annaOnTheWay, changes: "reset", sees: { ...PUBLIC, ...AUTO } },
      { ...anna, sees: { ...PUBLIC, ...AUTO } },
    ],
  ],
  [
    "what is changed while nobody is signed in gives way to the account",
    [
      { ...anna, changes: { ...PRIVATE, ...DARK }, sees: PRIVATE },
      { ...nobody, changes: "reset", sees: { ...PUBLIC, ...AUTO } },
      { ...anna, sees: { ...PRIVATE, ...DARK } },
      { at: "laptop", by: "nobody", changes: LIGHT, sees: LIGHT },
      { ...annaOnTheWay, sees: { ...PRIVATE, ...DARK } },
    ],
  ],
  [
    "what was not sent before signing out is sent after signing in again",
    [
      { ...anna, sees: PUBLIC },
      { ...anna, isOffline: true, changes: PRIVATE, sees: PRIVATE },
      { ...nobody, changes: DARK, sees: DARK },
      { ...anna, sees: { ...PRIVATE, ...AUTO } },
      { ...annaOnTheWay, sees: PRIVATE },
    ],
  ],
  [
    "the first account takes in what was chosen before there was one",
    [
      { ...nobody, changes: DARK, sees: DARK },
      { ...anna, sees: DARK },
      { ...annaOnTheWay, sees: DARK },
    ],
  ],
  [
    "another account takes in what was chosen after the first one's end, and nothing older",
    [
      { ...anna, changes: { ...DARK, wrapLines: false }, sees: DARK },
      { ...nobody, changes: { textSize: "large" }, sees: { ...DARK, textSize: "large" } },
      { at: "desk", by: "Ben", sees: { ...AUTO, wrapLines: true, textSize: "large" } },
      { ...anna, sees: { ...DARK, wrapLines: false, textSize: "medium" } },
    ],
  ],
  [
    "another account keeps its way to save, whatever the first one chooses later",
    [
      { ...anna, changes: PRIVATE, sees: PRIVATE },
      { at: "desk", by: "Ben", sees: PRIVATE },
      { ...anna, changes: PUBLIC, sees: PUBLIC },
      { at: "desk", by: "Ben", sees: PRIVATE },
    ],
  ],
  [
    "another account gets nothing of the first one",
    [
      { ...anna, changes: LIGHT, sees: LIGHT },
      { ...anna, isOffline: true, changes: { wrapLines: false }, sees: LIGHT },
      { at: "desk", by: "Ben", changes: PRIVATE, sees: { ...PRIVATE, ...AUTO, wrapLines: true } },
      { at: "laptop", by: "Ben", sees: { ...PRIVATE, ...AUTO, wrapLines: true } },
      { ...anna, sees: { ...PUBLIC, ...LIGHT, wrapLines: false } },
      { ...annaOnTheWay, sees: { ...PUBLIC, ...LIGHT, wrapLines: false } },
    ],
  ],
];

// Every story runs twice, with the server an hour ahead and an hour behind. An outcome that hung
// on comparing the times of server and computer would fail in one of the two.
test.each(
  stories.flatMap(([name, visits]) => [HOUR, -HOUR].map((error) => ({ name, visits, error }))),
)("$name, also when the server's clock is wrong by $error ms", async ({ visits, error }) => {
  const server = createServer(error);
  const storages = { desk: new Map<string, string>(), laptop: new Map<string, string>() };
  for (const [index, { at, by, isOffline, changes, sees }] of visits.entries()) {
    // Set before the window opens, so an offline visit already fails to read the account and not
    // just to send to it.
    server.isReachable = !isOffline;
    const store = await openWindow(server, storages[at], PEOPLE[by]);
    if (changes) store.dispatch(changes === "reset" ? settingsReset() : settingsUpdated(changes));
    // Longer than the sending delay of 1000 ms and far shorter than the retry delay of 60,000 ms:
    // a change is tried once in each visit.
    await vi.advanceTimersByTimeAsync(1500);
    expect(store.getState().settings, `visit ${index + 1}`).toMatchObject(sees);
    // Ends the window: a failed exchange leaves a retry timer, which belongs to a store that is
    // gone.
    vi.clearAllTimers();
  }
});

test("settings of an earlier version give way to the account, but not to save in public", async () => {
  const server = createServer();
  // The account's time 5 is earlier than the stored 9, yet its light theme wins, so the newer time
  // does not decide.
  server.accounts[1] = { ...PUBLIC, ...LIGHT, updatedAt: 5 };
  // There is no record under `account-settings`, so all of this counts as chosen before the first
  // account. The text size, which the account lacks, is taken in; the theme gives way; the private
  // way to save stays.
  const stored = { ...PRIVATE, ...DARK, textSize: "large", unsent: DARK, updatedAt: 9 };
  const storage = new Map([["settings", JSON.stringify(stored)]]);
  const store = await openWindow(server, storage, 1);
  const expected = { ...PRIVATE, ...LIGHT, textSize: "large" };
  expect(store.getState().settings).toMatchObject(expected);
  // Opening is enough to send this: the exchange that reads the account goes straight on to send,
  // without the delay for changes.
  expect(server.accounts[1]).toMatchObject(expected);
});

test("a burst is sent once, and counts whatever another computer has sent before it", async () => {
  const server = createServer();
  const store = await openWindow(server, new Map(), 1);
  // Goes to the server directly, and the window does not read it, since nothing has failed since
  // its last read.
  await server.change(1, { textSize: "large", wrapLines: false });
  server.received.length = 0;
  for (const textSize of ["large", "medium", "small"] as const) {
    store.dispatch(settingsUpdated({ textSize }));
    // Each change comes 900 ms after the one before and cancels its delay of 1000 ms, so the count
    // starts again. After the loop 900 ms of the last delay are over, and the 100 ms below
    // complete it.
    await vi.advanceTimersByTimeAsync(900);
  }
  expect(server.received).toEqual([]);
  await vi.advanceTimersByTimeAsync(100);
  // The size replaces the other computer's large, while `wrapLines`, which was not changed here,
  // is not sent and stays false there.
  expect(server.received).toEqual([{ textSize: "small" }]);
  expect(server.accounts[1]).toMatchObject({ textSize: "small", wrapLines: false });
});

test("what a server out of reach has missed is sent by itself when it is back", async () => {
  const server = createServer();
  const store = await openWindow(server, new Map(), 1);
  server.received.length = 0;
  server.isReachable = false;
  store.dispatch(settingsUpdated(PRIVATE));
  // The first attempt fails after 1000 ms, which sets a retry for 61,000 ms.
  await vi.advanceTimersByTimeAsync(5000);
  store.dispatch(settingsUpdated(DARK));
  // The second change fails at 6000 ms and moves the retry to 66,000 ms. Further ones follow at
  // 126,000 and 186,000 ms; they fail without a message, because a retry swallows its error.
  await vi.advanceTimersByTimeAsync(200_000);
  // Once for each change, not for each attempt.
  const message = "Could not sync settings to your account.";
  expect(reportShellError.mock.calls).toEqual([[message], [message]]);
  server.isReachable = true;
  await vi.advanceTimersByTimeAsync(200_000);
  // The retry at 246,000 ms sends both changes in one request, and a success sets no further
  // retry.
  expect(server.received).toEqual([{ ...PRIVATE, ...DARK }]);
});

test("a change whose answer got lost gives way to the user's next one", async () => {
  const server = createServer();
  const store = await openWindow(server, new Map(), 1);
  // Bound before the spy takes its place, so that the server really stores the change although the
  // window is told that it failed.
  const change = server.change.bind(server);
  const lose = vi.spyOn(server, "change").mockImplementation(async (...request) => {
    await change(...request);
    throw new Error("offline");
  });
  store.dispatch(settingsUpdated(DARK));
  await vi.advanceTimersByTimeAsync(1500);
  lose.mockRestore();
  // The failure makes the window read the account again, which now holds dark. That came from this
  // window and must not pass for another computer's choice, or it would win over light.
  store.dispatch(settingsUpdated(LIGHT));
  await vi.advanceTimersByTimeAsync(1500);
  expect(store.getState().settings).toMatchObject(LIGHT);
  expect(server.accounts[1]).toMatchObject(LIGHT);
});

test("nothing is sent while something else is still on its way", async () => {
  const server = createServer();
  const store = await openWindow(server, new Map(), 1);
  // Holds what ends each request, so that the test decides when an answer arrives.
  const answers: (() => void)[] = [];
  const change = vi
    .spyOn(server, "change")
    .mockImplementation(() => new Promise<void>((resolve) => void answers.push(resolve)));
  store.dispatch(settingsUpdated(DARK));
  await vi.advanceTimersByTimeAsync(1500);
  store.dispatch(settingsUpdated({ ...LIGHT, ...PRIVATE }));
  // The delay of the second change is over by now, but its exchange waits in the queue behind the
  // unanswered one.
  await vi.advanceTimersByTimeAsync(1500);
  expect(change).toHaveBeenCalledOnce();
  answers[0]?.();
  // Moves no time, but lets the waiting promises run: the first exchange ends and the next begins.
  await vi.advanceTimersByTimeAsync(0);
  // The answer to dark must clear only dark from the unsent choices. Light was chosen while it was
  // on its way and would otherwise be lost.
  expect(change).toHaveBeenLastCalledWith(1, { ...LIGHT, ...PRIVATE });
});

test("a drawn window keeps its language, and speaks that of the account from its next start on", async () => {
  const server = createServer();
  server.accounts[1] = { language: "GERMAN", ...DARK };
  const storage = new Map<string, string>();
  // Reports the window as drawn before the account's language is known.
  const store = await openWindow(server, storage, 1, () => appEvents.emit("initialView:ready"));
  const languages = { language: "ENGLISH", nextLanguage: "GERMAN" };
  expect(store.getState().settings).toMatchObject({ ...DARK, ...languages });
  store.dispatch(settingsUpdated(LIGHT));
  await vi.advanceTimersByTimeAsync(1500);
  // Sending the theme must not carry along the English that the window still shows.
  expect(server.accounts[1]).toMatchObject({ language: "GERMAN", ...LIGHT });
  // The storage holds the next language in place of the shown one, so this window starts in
  // German. It is not drawn when it reads the account, and no language is left waiting.
  const next = await openWindow(server, storage, 1);
  expect(next.getState().settings).toMatchObject({ language: "GERMAN", nextLanguage: null });
});
