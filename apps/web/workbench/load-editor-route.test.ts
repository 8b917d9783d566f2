import { configureStore } from "@reduxjs/toolkit";
import { RouterContextProvider } from "react-router";
import { expect, test } from "vitest";
import {
  appReducer,
  regexStringChanged,
  storeRouterContext,
  workspaceLoaded,
} from "../store/index.ts";
import { loadEditorRoute } from "./load-editor-route.ts";

function openPage() {
  const store = configureStore({ reducer: appReducer });
  const context = new RouterContextProvider(new Map([[storeRouterContext, store]]));
  return {
    store,
    load(address: string): Response | null {
      const url = new URL(address, "http://view-2.localhost");
      return loadEditorRoute({ context, url, request: new Request(url), params: {}, pattern: "" });
    },
    read() {
      const { regexEditor, workspace } = store.getState();
      return [regexEditor.regex, workspace.editorMode];
    },
  };
}

test("another mode keeps the workspace, another query opens a new one", () => {
  const { store, load, read } = openPage();
  expect([load("/?regex=a"), ...read()]).toEqual([null, "a", "match"]);
  store.dispatch(regexStringChanged("ab"));
  expect([load("/substitution?regex=a"), ...read()]).toEqual([null, "ab", "substitution"]);
  expect([load("/extraction?regex=c"), ...read()]).toEqual([null, "c", "extraction"]);
});

test("a restored permalink opens in the kind of editor that it was saved in", () => {
  const { store, load } = openPage();
  load("/");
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
  expect(load("/r/abc123/3?x=1")?.headers.get("location")).toBe("/p/abc123/3?x=1");
  expect(load("/p/abc123/3")).toBeNull();
});
