/*
 * Checks how the workspace state follows saves, loads, deletions and changed details. One test
 * hands actions straight to the reducer; two tables send requests through a store with a faked
 * backend, so the slice's matchers meet the actions that RTK Query really dispatches. Those tables
 * start from the same open permalink, version 2 of "abc123", and compare the workspace once the
 * request has settled.
 */
import { configureStore } from "@reduxjs/toolkit";
import { createApi, fakeBaseQuery } from "@reduxjs/toolkit/query";
import { expect, test } from "vitest";
import { appReducer } from "../root-state.ts";
import { type LoadedWorkspace, workspaceLoaded } from "./workspace-actions.ts";
import { type PermalinkChange, permalinkChanged, workspaceReducer } from "./workspace-slice.ts";
import { createWorkspaceState, getWorkspaceTitle, type WorkspaceState } from "./workspace-state.ts";

/**
 * Also the expected state once the open permalink is deleted, since `open` takes its editor mode
 * from here.
 */
const created = createWorkspaceState("match");
const open: WorkspaceState = {
  ...created,
  identity: "saved:abc123:2",
  saveDestination: "cloud",
  userDetails: { isOwner: true, isFavorite: false },
  libraryDetails: { title: "Library", description: "d", author: null },
  permalinkDetails: {
    ...created.permalinkDetails,
    fragment: "abc123",
    version: 2,
    isPrivate: true,
    isEditable: true,
    title: "Mine",
    tags: ["t"],
    permalinkDeleteCode: "code",
  },
};

/**
 * The editor mode differs from the "match" of `open`, so the test can tell that
 * `persistedEditorMode` comes from the reply.
 */
const reply: Omit<PermalinkChange, "mode"> = {
  permalinkFragment: "new456",
  version: 1,
  permalinkDeleteCode: "all",
  permalinkVersionDeleteCode: "one",
  savedToAccount: true,
  isLibraryEntry: false,
  snapshot: { key: "saved:new456:1", dirty: true },
  editorMode: "extraction",
};

test("a new permalink belongs to the user alone, a new version keeps all details", () => {
  const saved = workspaceReducer(
    open,
    permalinkChanged({ ...reply, mode: "save", saveMode: "locked" }),
  );
  expect(saved).toMatchObject({
    identity: "saved:new456:1",
    persistedEditorMode: "extraction",
    userDetails: { isOwner: true, isFavorite: false },
    libraryDetails: { title: null },
  });
  // `toEqual` shows that nothing of the old permalink leaks in: `isPrivate` was true, the title
  // "Mine" and the tags ["t"], and all three are reset.
  expect(saved.permalinkDetails).toEqual({
    fragment: "new456",
    version: 1,
    isPrivate: false,
    isLocked: true,
    isEditable: true,
    isLibraryEntry: false,
    permalinkDeleteCode: "all",
    permalinkVersionDeleteCode: "one",
    tags: [],
    title: null,
  });

  const update = { ...reply, permalinkFragment: "abc123", version: 3, mode: "update" } as const;
  const updated = workspaceReducer(open, permalinkChanged(update));
  expect(updated.libraryDetails).toEqual(open.libraryDetails);
  // The reply's `permalinkDeleteCode`, "all", is passed over on an update: "code" from `open`
  // stays, along with the title and tags.
  expect(updated.permalinkDetails).toEqual({
    ...open.permalinkDetails,
    version: 3,
    permalinkVersionDeleteCode: "one",
  });
});

/** A client of the backend whose answers are written down here. */
function createBackend(answer: { data: unknown } | { error: { status: number | string } }) {
  // RTK Query's matchers go by reducer path and endpoint name, not by the api object, so endpoints
  // named like the real ones under the default path reach the slice's handlers.
  const api = createApi({
    baseQuery: fakeBaseQuery<{ status: number | string }>(),
    endpoints: (build) => {
      const mutation = () => build.mutation<unknown, unknown>({ queryFn: () => answer });
      return {
        getWorkspace: build.query<unknown, unknown>({ queryFn: () => answer }),
        deleteWorkspace: mutation(),
        claimWorkspaces: mutation(),
        favoriteWorkspace: mutation(),
        lockWorkspace: mutation(),
        setWorkspaceTags: mutation(),
        updateLibraryEntry: mutation(),
      };
    },
  });
  const store = configureStore({
    reducer: { app: appReducer, api: api.reducer },
    middleware: (defaults) =>
      defaults({ serializableCheck: false, immutableCheck: false }).concat(api.middleware),
  });
  const state = store.getState().app;
  store.dispatch(workspaceLoaded({ ...state, workspace: open } satisfies LoadedWorkspace));
  return {
    // What `initiate` returns resolves for a failed request too, so the rows with an error need no
    // catch.
    ask: (endpoint: keyof typeof api.endpoints, request: unknown): PromiseLike<unknown> =>
      endpoint === "getWorkspace"
        ? store.dispatch(api.endpoints.getWorkspace.initiate(request))
        : store.dispatch(api.endpoints[endpoint].initiate(request)),
    getWorkspace: () => store.getState().app.workspace,
  };
}

type Endpoint = Parameters<ReturnType<typeof createBackend>["ask"]>[0];
/**
 * `isPrivate` stays true: losing access clears rights, title and tags but keeps the privacy and
 * lock flags.
 */
const lostAccess = {
  userDetails: { isOwner: false, isFavorite: false },
  permalinkDetails: { isEditable: false, isPrivate: true, title: null, tags: [] },
};
const third = { permalinkFragment: "abc123", version: 3 };
const second = { permalinkFragment: "abc123", version: 2 };

// `open` shows version 2, so answers about version 3 must change nothing. A deletion with a null
// or absent version covers the open one too. In the first row the answer has no `isOwner`, which
// therefore falls to false, while `isPrivate` is kept. Of the errors here, 403 takes access away;
// 500 and a failed fetch leave the state as it was.
test.each<[Endpoint, unknown, Parameters<typeof createBackend>[0], object]>([
  [
    "getWorkspace",
    second,
    { data: { ...second, isFavorite: true, title: "New", libraryTitle: "Newer" } },
    {
      libraryDetails: { title: "Newer" },
      userDetails: { isOwner: false, isFavorite: true },
      permalinkDetails: { title: "New", isPrivate: true },
    },
  ],
  ["getWorkspace", third, { data: { ...third, isFavorite: true } }, open],
  ["getWorkspace", second, { error: { status: 403 } }, lostAccess],
  ["getWorkspace", third, { error: { status: 403 } }, open],
  ["getWorkspace", second, { error: { status: 500 } }, open],
  ["getWorkspace", second, { error: { status: "FETCH_ERROR" } }, open],
  ["deleteWorkspace", { ...second, version: null }, { data: [] }, created],
  ["deleteWorkspace", third, { data: [] }, open],
  [
    "claimWorkspaces",
    {},
    {
      data: [
        { ...third, action: "delete" },
        { ...second, action: "add" },
      ],
    },
    open,
  ],
  ["claimWorkspaces", {}, { data: [{ permalinkFragment: "abc123", action: "delete" }] }, created],
])("%s of %j answered with %j", async (endpoint, request, answer, expected) => {
  const backend = createBackend(answer);
  await backend.ask(endpoint, request);
  expect(backend.getWorkspace()).toMatchObject(expected);
});

test.each<[Endpoint, object, object]>([
  ["favoriteWorkspace", { isFavorite: true }, { userDetails: { isFavorite: true } }],
  ["lockWorkspace", { isLocked: true }, { permalinkDetails: { isLocked: true, title: "Mine" } }],
  ["setWorkspaceTags", { tags: ["x"] }, { permalinkDetails: { tags: ["x"] } }],
  ["updateLibraryEntry", { title: "L" }, { libraryDetails: { title: "L" } }],
])(
  "%s with %j changes the open permalink alone, and only once done",
  async (endpoint, body, change) => {
    // The same change is tried on the open permalink, on another one, and with a failure; the last
    // two must leave `open` as it was.
    const changes = [
      { permalinkFragment: "abc123", answer: { data: null }, expected: change },
      { permalinkFragment: "other1", answer: { data: null }, expected: open },
      { permalinkFragment: "abc123", answer: { error: { status: 500 } }, expected: open },
    ];
    for (const { permalinkFragment, answer, expected } of changes) {
      // Each case needs a new store, or the first change would still be there for the next.
      const backend = createBackend(answer);
      await backend.ask(endpoint, { permalinkFragment, body });
      expect(backend.getWorkspace()).toMatchObject(expected);
    }
  },
);

test.each([
  ["Mine", "Library", "Mine"],
  ["", "Library", "Library"],
  [null, "", null],
])("permalink title %j and library title %j", (title, libraryTitle, expected) => {
  // An empty title counts as missing, so "" gives way to "Library", and null with "" ends as null.
  const permalinkDetails = { ...open.permalinkDetails, title };
  const libraryDetails = { ...open.libraryDetails, title: libraryTitle };
  expect(getWorkspaceTitle({ permalinkDetails, libraryDetails })).toBe(expected);
});
