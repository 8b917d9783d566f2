/*
 * Runs the route loader against a real store, without drawing a page, and checks which workspace
 * is open afterwards or which response sends the visitor on. The store that openPage builds lives
 * through several loads, so a test can follow one visitor from address to address. The last test
 * answers the requests itself and folds returned and thrown responses into one short text to
 * compare.
 */
import { configureStore } from "@reduxjs/toolkit";
import { RouterContextProvider } from "react-router";
import { expect, test } from "vitest";
import { answerRequests } from "../store/backend/answer-requests.fixture.ts";
import {
  api,
  appReducer,
  regexStringChanged,
  storeRouterContext,
  workspaceLoaded,
} from "../store/index.ts";
import { loadEditorRoute } from "./load-editor-route.ts";

function openPage() {
  const store = configureStore({
    reducer: appReducer,
    middleware: (defaults) => defaults().concat(api.middleware),
  });
  // The loader takes its store from the router context, so this has to be the same store that read
  // looks at.
  const context = new RouterContextProvider(new Map([[storeRouterContext, store]]));
  return {
    store,
    async load(address: string): Promise<Response | null> {
      const url = new URL(address, "http://view-2.localhost");
      return loadEditorRoute({ context, url, request: new Request(url), params: {}, pattern: "" });
    },
    read() {
      const { regexEditor, workspace } = store.getState();
      return [regexEditor.regex, workspace.editorMode];
    },
  };
}

test("another mode keeps the workspace, another query opens a new one", async () => {
  const { store, load, read } = openPage();
  expect([await load("/?regex=a"), ...read()]).toEqual([null, "a", "match"]);
  store.dispatch(regexStringChanged("ab"));
  // The address still says "a" while the store holds the edited "ab". Reading "ab" here proves
  // that the change of mode did not load the workspace again.
  expect([await load("/substitution?regex=a"), ...read()]).toEqual([null, "ab", "substitution"]);
  expect([await load("/extraction?regex=c"), ...read()]).toEqual([null, "c", "extraction"]);
});

test("a restored permalink opens in the kind of editor that it was saved in", async () => {
  const { store, load } = openPage();
  await load("/");
  const state = store.getState();
  store.dispatch(
    workspaceLoaded({
      ...state,
      workspace: {
        ...state.workspace,
        identity: "saved:abc123:3",
        persistedEditorMode: "text-pipeline",
      },
    }),
  );
  // The open workspace has the identity of this address, so no request is needed: only the saved
  // mode decides. The second address already fits the pipeline and passes with null.
  expect((await load("/r/abc123/3?x=1"))?.headers.get("location")).toBe("/p/abc123/3?x=1");
  expect(await load("/p/abc123/3")).toBeNull();
});

const versions = [
  { version: 3, preferredEditorMode: "extraction" },
  { version: 4, preferredEditorMode: "text-pipeline" },
];

test.each([
  ["/r/abc123/3", "308 /r/abc123/3/extraction"],
  ["/r/abc123/3/unit-tests", "opened"],
  ["/r/abc123/3/extraction", "opened"],
  ["/p/abc123/3", "308 /r/abc123/3/extraction"],
  ["/r/abc123/latest/substitution?x=1", "302 /p/abc123/4?x=1"],
  ["/r/abc123", "302 /p/abc123/4"],
  ["/r/abc123/9", "404"],
  ["/r/secret/1", "403"],
  ["/r/secret", "403"],
  ["/r/later1/3", "426"],
])("the permalink %s: %s", async (address, expected) => {
  answerRequests(({ url }) => {
    // The path starts with a slash, so item 0 is empty and the fragment is item 3. A request
    // without item 4 asks for the list of versions.
    const [, , , fragment, version] = new URL(url).pathname.split("/");
    if (fragment === "secret") return Response.json(null, { status: 403 });
    if (!version) return Response.json({ permalinkFragment: fragment, versions });
    const saved = versions.find((item) => item.version === Number(version));
    const content = { regex: "a+", flags: "", delimiter: "/", flavor: "java", testStrings: [] };
    const contentVersion = fragment === "later1" ? 99 : undefined;
    const more = { permalinkFragment: fragment, contentVersion, unitTests: [] };
    return saved
      ? Response.json({ ...saved, ...content, ...more })
      : Response.json(null, { status: 404 });
  });
  const { load, store } = openPage();
  // Redirects are returned but failures are thrown, so both are caught into one value. Null means
  // that the loader let the page open.
  const answer = await load(address).catch((failure: Response) => failure);
  const location = answer?.headers.get("location");
  expect(answer ? [answer.status, location].filter(Boolean).join(" ") : "opened").toBe(expected);
  const { regexEditor, workspace } = store.getState();
  // A redirect or a failure must leave the store as it was: no regex and no destination.
  expect(regexEditor.regex).toBe(expected === "opened" ? "a+" : "");
  expect(workspace.saveDestination).toBe(expected === "opened" ? "cloud" : null);
});
