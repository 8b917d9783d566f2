/*
 * Runs the page's store against the backend in one process, with neither browser nor network. What
 * the store sends passes two variables that the tests reassign: `answer` may reply in the server's
 * place, and what it leaves goes to the backend with the cookies of `user`. Each test begins with
 * a new store, empty storage and nobody signed in, while the backend and what was saved there stay
 * for the whole file. The tests follow a request from its endpoint through the cache to its
 * follow-ups, above all where an answer is late, lost or a refusal.
 */
import { configureStore } from "@reduxjs/toolkit";
import type { RedosAnalysisRequest } from "@sievelab/schemas";
import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { type Caller, content, TestServer } from "../../../backend/src/test-support/test-server.ts";
import { assistantApi, parseRetryAfter } from "../../assistant/asking/assistant-endpoints.ts";
import { getDeleteCodeEntry, LibraryScope, toastManager } from "../../page/index.ts";
import { appReducer } from "../root-state.ts";
import { createStoreListeners } from "../store-listeners.ts";
import { SIGNED_OUT_USER, sessionUpdated } from "../user-slice.ts";
import { buildWorkspaceState, workspaceLoaded } from "../workspace/index.ts";
import { accountApi } from "./account-endpoints.ts";
import { answerRequests } from "./answer-requests.fixture.ts";
import { api } from "./api.ts";
import { detailsApi } from "./detail-changes.ts";
import { libraryApi } from "./library-endpoints.ts";
import { redosApi } from "./redos-analysis.ts";
import { workspaceApi } from "./workspace-endpoints.ts";

const server = new TestServer();
let anna: Caller;
/** Whose cookies the shell adds. */
let user: Caller;
/** Answers in the server's place, if it answers at all. */
let answer: (request: Request) => Response | Promise<Response> | null;
let store: ReturnType<typeof createStore>;

/**
 * A new store for each test also means an empty request cache, so no test is answered from what
 * another one has fetched.
 */
const createStore = () =>
  configureStore({
    reducer: appReducer,
    middleware: (defaults) =>
      defaults().prepend(createStoreListeners().middleware).concat(api.middleware),
  });

// Opened once for the file: what one test saves is still there in the next, so tests go by the
// permalinks they got themselves.
beforeAll(async () => {
  await server.open(":memory:");
  anna = await server.signIn("anna");
});
afterAll(() => server.database.destroy());

beforeEach(() => {
  user = server.nobody;
  answer = () => null;
  store = createStore();
  // Stands in for the browser's storage; like the real one it gives null, not undefined, for a key
  // that is missing.
  const values = new Map<string, string>();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => values.set(key, value),
  });
  vi.stubGlobal("window", new EventTarget());
  // Both variables are read anew at each request, so a test can change them between two requests,
  // or even while one is being answered.
  answerRequests((request) => {
    const headers = { cookie: user.cookie };
    // The given headers replace those of the request, so the cookie is the only one passed on.
    // Only null or undefined from `answer` leads here; a promise counts as an answer.
    return answer(request) ?? server.backend.fetch(new Request(request, { headers }));
  });
});

test("codes of a save without an account are kept as long as they can delete something", async () => {
  const { saveWorkspace, deleteWorkspace } = workspaceApi.endpoints;
  // With null a new workspace is made; with the permalink of an earlier save that one gets its
  // next version.
  const save = (permalinkFragment: string | null) =>
    store.dispatch(saveWorkspace.initiate({ body: { ...content, permalinkFragment } })).unwrap();
  const first = await save(null);
  const { permalinkFragment } = first;
  const second = await save(permalinkFragment);
  // The code for the whole workspace is still that of the first save, while each save has added
  // the code of its own version.
  expect(getDeleteCodeEntry(permalinkFragment)).toEqual({
    permalinkFragment,
    deleteCode: first.permalinkDeleteCode,
    versions: [
      { version: 1, deleteCode: first.permalinkVersionDeleteCode },
      { version: 2, deleteCode: second.permalinkVersionDeleteCode },
    ],
  });
  const remove = (version: number | null, deleteCode: string | null) =>
    store.dispatch(
      deleteWorkspace.initiate({ permalinkFragment, version, deleteCode: deleteCode ?? "" }),
    );
  // Version 2 is left, so the answer is not empty and only the code of version 1 is forgotten.
  await remove(1, first.permalinkVersionDeleteCode);
  expect(getDeleteCodeEntry(permalinkFragment)?.versions).toMatchObject([{ version: 2 }]);
  // The last version takes the workspace with it, and so all codes.
  await remove(2, second.permalinkVersionDeleteCode);
  expect(getDeleteCodeEntry(permalinkFragment)).toBe(null);
});

test("a deletion whose answer got lost is finished by the next attempt, and only then", async () => {
  const { deleteWorkspace } = workspaceApi.endpoints;
  const { permalinkFragment, ...first } = await server.nobody.save();
  const second = await server.nobody.save({ permalinkFragment });
  // Gives what is left after a success and the error after a failure; a version of null means the
  // whole workspace.
  const remove = async (version: number | null, deleteCode: string | null) => {
    const deletion = { permalinkFragment, version, deleteCode: deleteCode ?? "" };
    const { data, error } = await store.dispatch(deleteWorkspace.initiate(deletion));
    return data ?? error;
  };
  // Lets the backend carry out one request, then fails as a broken connection does. `answer` is
  // reset before anything is awaited, so the next attempt gets through.
  const loseAnswer = () => {
    answer = async (request) => {
      answer = () => null;
      await server.backend.fetch(request);
      throw new TypeError("Failed to fetch");
    };
  };
  // As long as a real code, so that only its content is wrong.
  const unknown = "x".repeat(first.permalinkVersionDeleteCode!.length);
  expect(await remove(2, unknown)).toMatchObject({ status: 404 });
  loseAnswer();
  expect(await remove(2, second.permalinkVersionDeleteCode)).toMatchObject({
    status: "FETCH_ERROR",
  });
  const left = [{ version: 1, preferredEditorMode: "match" }];
  // Version 2 is already gone, yet the right code gets the same list that the lost answer held. A
  // wrong code goes on getting 404, so a repeated attempt cannot be mistaken for a guess.
  expect(await remove(2, second.permalinkVersionDeleteCode)).toEqual(left);
  expect(await remove(null, unknown)).toMatchObject({ status: 404 });
  loseAnswer();
  await remove(null, first.permalinkDeleteCode);
  expect(await remove(null, first.permalinkDeleteCode)).toEqual([]);
});

test("a claim shows at once in the open workspace", async () => {
  const saved = await server.nobody.save();
  const { permalinkFragment, version } = saved;
  // Read without an account, so these details say that the reader is not the owner; the same data
  // serves below as the outdated answer.
  const data = await server.nobody.read("GET", `/api/workspace/${permalinkFragment}/${version}`);
  const located = { editorMode: "match", identity: "saved" } as const;
  const source = { kind: "saved", data, fallbackFlavor: "pcre2" } as const;
  store.dispatch(workspaceLoaded(buildWorkspaceState(located, source)));
  expect(store.getState().workspace.userDetails.isOwner).toBe(false);

  user = anna;
  const claim = {
    action: "add",
    permalinkFragment,
    deleteCode: saved.permalinkDeleteCode,
  } as const;
  const { claimWorkspaces, getWorkspace } = workspaceApi.endpoints;
  // The page asks anew when somebody signs in: that answer comes late, and knows nothing of the claim.
  let answerLate = (_: Response) => {};
  const lateAnswer = new Promise<Response>((resolve) => {
    answerLate = resolve;
  });
  // Holds back only the first GET. The claim itself and the later GET that asks anew reach the
  // backend.
  answer = ({ method }) => {
    if (method !== "GET") return null;
    answer = () => null;
    return lateAnswer;
  };
  // Not awaited, since its answer comes only after the claim; waiting here would never end.
  void store.dispatch(getWorkspace.initiate({ permalinkFragment, version }, { subscribe: false }));
  await store.dispatch(claimWorkspaces.initiate({ body: [claim] }));
  answerLate(Response.json(data));
  // The claim resolves before its follow-up is done: that one waits for the late answer and then
  // asks again, so the owner shows only after a while.
  await expect.poll(() => store.getState().workspace.userDetails.isOwner).toBe(true);
});

test("a change shows everywhere before the backend answers, and is taken back when it fails", async () => {
  user = anna;
  const libraryData = { title: "Title", description: "Text", author: null };
  const published = await anna.read("POST", "/api/library", {
    workspaceData: content,
    libraryData,
  });
  const { permalinkFragment } = published;
  const query = { filterFlavors: [], orderBy: "MOST_RECENT", search: "" };
  const page = { scope: LibraryScope.ALL, page: 1, filterTags: [] };
  // A change is shown only in copies that are cached, so each of the four kinds has to be loaded
  // first.
  await Promise.all([
    store.dispatch(workspaceApi.endpoints.getWorkspace.initiate({ permalinkFragment, version: 1 })),
    store.dispatch(accountApi.endpoints.getUserData.initiate(page)),
    store.dispatch(libraryApi.endpoints.getLibraryEntry.initiate({ permalinkFragment })),
    store.dispatch(libraryApi.endpoints.getInfiniteLibraryEntries.initiate(query)),
  ]);
  // Reads the same workspace from the four caches; in both lists it is expected as the first
  // entry.
  const read = () => {
    const state = store.getState();
    const { getWorkspace } = workspaceApi.endpoints;
    const { getUserData } = accountApi.endpoints;
    const { getLibraryEntry, getInfiniteLibraryEntries } = libraryApi.endpoints;
    return [
      getWorkspace.select({ permalinkFragment, version: 1 })(state).data,
      getUserData.select(page)(state).data?.data[0],
      getLibraryEntry.select({ permalinkFragment })(state).data,
      getInfiniteLibraryEntries.select(query)(state).data?.pages[0]?.data[0],
    ];
  };
  const before = read();

  // Reading still works, but every change is refused.
  answer = ({ method }) =>
    method === "GET" ? null : Response.json({ error: "Broken" }, { status: 500 });
  const { favoriteWorkspace, voteLibraryEntry } = detailsApi.endpoints;
  const favorite = store.dispatch(
    favoriteWorkspace.initiate({ permalinkFragment, body: { isFavorite: true } }),
  );
  // Checked before anything is awaited: the copies change while the request is being dispatched.
  expect(read().map((copy) => copy?.isFavorite)).toEqual([true, true, true, true]);
  await favorite;
  // A failed change invalidates nothing, so the old values come from undoing the patches and not
  // from a new fetch.
  expect(read()).toEqual(before);

  const vote = store.dispatch(voteLibraryEntry.initiate({ permalinkFragment, body: { vote: 1 } }));
  // There was no vote before, so nothing is taken off, and upvotes go from 0 to 1.
  expect(read()[3]).toMatchObject({ upvotes: 1, userVote: 1 });
  await vote;
  expect(read()).toEqual(before);
});

test("a list ends where its server leads back", async () => {
  const cursors: (string | null)[] = [];
  answer = ({ url }) => {
    cursors.push(new URL(url).searchParams.get("cursor"));
    // The first two answers both name "b". After the second, "b" is among the cursors already
    // used, so the list ends although `hasMore` is true. A third request would get "a" and go on.
    return Response.json({ data: [], hasMore: true, nextCursor: cursors.length < 3 ? "b" : "a" });
  };
  const { getInfiniteLibraryEntries } = libraryApi.endpoints;
  const query = { filterFlavors: ["java", "go"], orderBy: "RELEVANCE", search: "" };
  const next = { direction: "forward" } as const;
  const load = (options: { direction?: "forward" }) =>
    store.dispatch(getInfiniteLibraryEntries.initiate(query, options));
  await load({});
  await load(next);
  const { hasNextPage } = await load(next);
  expect([cursors, hasNextPage]).toEqual([[null, "b"], false]);
});

test.each([
  ["goes on when they have signed in again", 7, true],
  ["is not saved by somebody else who signs in", 8, undefined],
])("what a user saves after their session has ended %s", async (_, userId, savedToAccount) => {
  // Its session is deleted at once, so the cookie is no longer valid while the store below still
  // counts the user as signed in.
  const ended = await server.signIn("anna");
  await ended.ask("DELETE", "/api/session");
  user = ended;
  const account = { ...SIGNED_OUT_USER, userId: 7, signedIn: true };
  store.dispatch(sessionUpdated({ user: account, allowAnonymousAssistantUsage: false }));
  // Anna's valid cookies are in place in both cases, so a repeated save would succeed. With 8 in
  // place of 7 the user differs, the save is not sent again, and there is no data.
  const refreshAccess = async () => {
    user = anna;
    return { account: { ...account, userId } };
  };
  vi.stubGlobal("window", { desktopRuntime: { refreshAccess } });
  const body = { ...content, permalinkFragment: null };
  const { saveWorkspace } = workspaceApi.endpoints;
  const { data } = await store.dispatch(saveWorkspace.initiate({ body }));
  expect(data?.savedToAccount).toBe(savedToAccount);
});

const analysis: Omit<RedosAnalysisRequest, "pattern"> = {
  parserOptions: { flavor: "pcre2", flags: "", delimiter: "/" },
  redosOptions: { minimumSeverity: "low" },
};

test("a pattern that is no longer shown is not sent, and a real failure is told once", async () => {
  const toasts = vi.spyOn(toastManager, "add").mockReturnValue("");
  vi.spyOn(console, "error").mockReturnValue();
  // One status for each request that is sent, for "b" to "g" in turn; "a" never takes one.
  const statuses = [200, 503, 500, 500, 200, 500];
  const sent: string[] = [];
  answer = ({ url }) => {
    sent.push(url);
    return Response.json({ status: "analyzed" }, { status: statuses[sent.length - 1] });
  };
  const analyze = (pattern: string) =>
    store.dispatch(redosApi.endpoints.analyzeRegexRedos.initiate({ ...analysis, pattern }));
  const first = analyze("a");
  // Nobody uses "a" any more and its result is kept for 0 seconds, so it is aborted during the
  // delay, before it is sent.
  first.unsubscribe();
  const second = analyze("b");
  expect((await first).error).toBeDefined();
  expect((await second).data).toEqual({ status: "analyzed" });
  expect(sent).toHaveLength(1);
  // A 503 counts as a missing server and stays silent. Then "d" is told, "e" is not, the success
  // of "f" resets that, and "g" is told again.
  await analyze("c");
  expect(toasts).not.toHaveBeenCalled();
  await analyze("d");
  await analyze("e");
  expect(toasts).toHaveBeenCalledOnce();
  await analyze("f");
  await analyze("g");
  expect(toasts).toHaveBeenCalledTimes(2);
});

test.each([
  [429, null, "Too many AI requests. Try again shortly.", 60_000],
  [429, "2.5", "Too many AI requests. Try again shortly.", 2500],
  [503, "120", "The AI assistant is temporarily unavailable. Try again later.", 120_000],
  [503, "soon", "The AI assistant is temporarily unavailable. Try again later.", null],
  [500, null, "The AI request failed. Try again.", null],
])("the assistant's failure %s with %s says what to do", async (status, retry, message, wait) => {
  // Stops the clock so that the cooldown can be compared exactly: "2.5" gives 1,002,500, which is
  // 16 minutes and 42.5 seconds after the epoch.
  vi.spyOn(Date, "now").mockReturnValue(1_000_000);
  // The body is not JSON, as from a proxy, so the message has to come from the status.
  answer = () => new Response("<html>", { status, headers: retry ? { "retry-after": retry } : {} });
  const { error } = await store.dispatch(assistantApi.endpoints.getAssistantUsage.initiate());
  const cooldown = wait === null ? null : new Date(1_000_000 + wait).toISOString();
  expect(error).toEqual({ status, message, cooldown });
  vi.restoreAllMocks();
});

// The clock stands at 5000. A date before it, as 2000, gives the present and not the past; twenty
// nines are more seconds than a Date can hold and give null.
test.each([
  [" 0 ", 5000],
  ["Thu, 01 Jan 1970 00:00:02 GMT", 5000],
  ["Thu, 01 Jan 1970 00:00:09 GMT", 9000],
  ["9".repeat(20), null],
  ["", null],
])("a Retry-After of %j is the time %s", (value, time) => {
  expect(parseRetryAfter(value, 5000)).toBe(time);
});
