/*
 * Tests what the saving code decides in three places: what a draft link may hold, which save
 * command is offered after a refused save, and which delete code proves the right to a saved
 * workspace. The first two tests drive a real store through its actions and read the outcome from
 * its state, so reducers and selectors are exercised together. Requests and localStorage are
 * replaced, so the answers are fixed by each test.
 */
import { configureStore } from "@reduxjs/toolkit";
import type { SavedWorkspace } from "@sievelab/schemas";
import { afterEach, expect, test, vi } from "vitest";
import { content } from "../../../backend/src/test-support/test-server.ts";
import { answerRequests } from "../../store/backend/answer-requests.fixture.ts";
import {
  api,
  appReducer,
  buildWorkspaceState,
  regexStringChanged,
  substStringChanged,
  workspaceEditorModeChanged,
  workspaceLoaded,
} from "../../store/index.ts";
import { createWorkspaceClaim } from "./claim-workspace-section.tsx";
import { createDraftLink } from "./draft-link.ts";
import { selectSaveCommand } from "./save-commands.ts";
import { sendWorkspace } from "./send-workspace.ts";

// Without this, the localStorage stub of one claim case would still stand when the next test
// starts.
afterEach(() => vi.unstubAllGlobals());

test("a draft link carries what its mode needs, up to 2048 characters", () => {
  const { dispatch, getState } = configureStore({ reducer: appReducer });
  const createLink = () => createDraftLink("https://example.org", getState());
  dispatch(regexStringChanged("a b"));
  // The link in match mode below leaves this substitution out, although the store holds it; only
  // the change of mode brings it in, with "$" as %24 and "&" as %26.
  dispatch(substStringChanged("$0&"));
  const pattern = "regex=a+b&testString=&flags=gm&flavor=pcre2&delimiter=%2F";
  expect(createLink()).toBe(`https://example.org/?${pattern}`);
  dispatch(workspaceEditorModeChanged("substitution"));
  expect(createLink()).toBe(`https://example.org/substitution?${pattern}&substitution=%240%26`);

  // A "c" needs no escaping, so each one lengthens the link by exactly one. The link above has 111
  // characters, which leaves room for 1937; one more gives 2049 and no link at all.
  const room = 2048 - (createLink()?.length ?? 0);
  dispatch(regexStringChanged(`a b${"c".repeat(room)}`));
  expect(createLink()).toHaveLength(2048);
  dispatch(regexStringChanged(`a b${"c".repeat(room + 1)}`));
  expect(createLink()).toBe(null);
});

test.each([
  ["closed", 403],
  ["deleted", 404],
])("when a workspace has been %s, the next save makes a copy", async (_, status) => {
  // Every request gets this status, also the refetch that sendWorkspace makes after a 403 or 404.
  // That second failure is swallowed there, so the rejection checked below carries the status of
  // the save itself.
  answerRequests(() => Response.json({}, { status }));
  const store = configureStore({
    reducer: appReducer,
    middleware: (defaults) => defaults().concat(api.middleware),
  });
  const data = {
    ...{ permalinkFragment: "abc123", version: 1, isEditable: true, isOwner: false },
    ...content,
  } as unknown as SavedWorkspace;
  const located = { editorMode: "match", identity: "saved" } as const;
  const source = { kind: "saved", data, fallbackFlavor: "pcre2" } as const;
  store.dispatch(workspaceLoaded(buildWorkspaceState(located, source)));
  expect(selectSaveCommand(store.getState()).label).toBe("Save to cloud");
  const save = { mode: "update", state: store.getState() } as const;
  await expect(sendWorkspace(store, save, () => true)).rejects.toMatchObject({ status });
  // The save has failed, yet the label must differ: the store has learned that the permalink can
  // no longer be updated.
  expect(selectSaveCommand(store.getState()).label).toBe("Save a cloud copy");
});

test.each([
  [{ permalinkDeleteCode: "all" }, null, { deleteCode: "all" }],
  [{}, "kept", { deleteCode: "kept" }],
  [{}, null, { version: 2, versionDeleteCode: "one" }],
])("a save with %j and the stored code %s is claimed by %j", (codes, stored, proof) => {
  const entry = { permalinkFragment: "abc123", deleteCode: stored, versions: [] };
  // Answers the same list whatever key is asked for.
  vi.stubGlobal("localStorage", { getItem: () => JSON.stringify([entry]) });
  const saved = {
    ...{ permalinkFragment: "abc123", version: 2, savedToAccount: false, isLibraryEntry: false },
    ...{ permalinkDeleteCode: null, permalinkVersionDeleteCode: "one", ...codes },
  };
  expect(createWorkspaceClaim(saved)).toEqual({
    action: "add",
    permalinkFragment: "abc123",
    ...proof,
  });
});
