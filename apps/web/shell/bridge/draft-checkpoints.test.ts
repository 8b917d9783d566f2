/*
 * Tests when drafts of the workspace go to the desktop shell and what they hold. The shell is a
 * stubbed `window.desktopRuntime` that records each draft in `sent` and answers with whatever
 * `receive` returns. The tests change the store or the route, move fake timers on and then read
 * `sent` and `errors`. Store and router are made once and shared, so `beforeEach` goes back to "/"
 * and loads a new workspace.
 */
import { configureStore } from "@reduxjs/toolkit";
import type { DesktopDraftCheckpoint } from "@sievelab/schemas";
import { resolveEditorLocation } from "@sievelab/shared";
import { createMemoryRouter } from "react-router";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  appReducer,
  buildWorkspaceState,
  leftSidebarWidthChanged,
  regexStringChanged,
  workspaceClosed,
  workspaceLoaded,
} from "../../state/index.ts";
import { DesktopEditorBridge } from "./desktop-editor-bridge.ts";
import { startDraftCheckpoints } from "./draft-checkpoints.ts";

/** What the shell was sent, with the id of the request that it answers. */
let sent: [DesktopDraftCheckpoint | null, string | null][];
/** How the shell takes the next drafts. */
let receive: () => Promise<void>;
/**
 * Plays the shell asking for a draft: it is the listener that was handed to `onCheckpoint`.
 */
let request: (id: string) => void;
let errors: string[];
let stop: () => void;

const store = configureStore({ reducer: appReducer });
const router = createMemoryRouter([{ path: "*", handle: { routeId: "regex" } }]);

function loadWorkspace(): void {
  // The place comes from the router's present location, so navigation has to be finished before
  // this is called.
  const place = resolveEditorLocation(router.state.location)!;
  const { settings } = store.getState();
  const source = { kind: "url", settings, searchParams: new URLSearchParams() } as const;
  store.dispatch(workspaceLoaded(buildWorkspaceState(place, source)));
}

beforeEach(async () => {
  // Has to come before the stubs below: `clearTimeout` is read there once, and must already be the
  // fake one to cancel the fake idle callbacks.
  vi.useFakeTimers();
  sent = [];
  errors = [];
  receive = () => Promise.resolve();
  vi.stubGlobal("window", {
    location: new URL("http://view-2.localhost/"),
    desktopRuntime: {
      publishWorkspace() {},
      checkpoint(...draft: (typeof sent)[number]) {
        // Recorded before the answer, so drafts that the shell refuses are in `sent` too.
        sent.push(draft);
        return receive();
      },
      onCheckpoint(listener: typeof request) {
        request = listener;
        return () => {};
      },
    },
  });
  vi.stubGlobal("requestIdleCallback", (run: () => void) => setTimeout(run, 100));
  vi.stubGlobal("cancelIdleCallback", clearTimeout);
  await router.navigate("/");
  loadWorkspace();
  const bridge = new DesktopEditorBridge(store, router);
  const stopObserving = bridge.observe();
  const stopCheckpoints = startDraftCheckpoints(bridge, (message) => errors.push(message));
  stop = () => {
    stopCheckpoints();
    stopObserving();
  };
  // Lets the first, whole draft go out, so each test starts with one entry in `sent`.
  await vi.runAllTimersAsync();
});

afterEach(() => {
  stop();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("a page sends its first draft whole, and then what has changed", async () => {
  expect(sent).toMatchObject([
    [{ pageId: "regex", isDirty: false, workspace: { regex: "" } }, null],
  ]);
  const first = sent[0]![0]!;

  store.dispatch(regexStringChanged("a"));
  // The wait runs from the first change and is not begun anew by the second: the draft leaves
  // after 400 + 199 + 1 = 600 ms and holds the later text, "ab".
  await vi.advanceTimersByTimeAsync(400);
  store.dispatch(regexStringChanged("ab"));
  await vi.advanceTimersByTimeAsync(199);
  expect(sent).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(sent[1]).toMatchObject([{ isDirty: true, workspace: { regex: "ab" } }, null]);

  store.dispatch(leftSidebarWidthChanged(300));
  await vi.runAllTimersAsync();
  expect(sent[2]![0]).toMatchObject({ leftSidebarWidth: 300, workspaceId: first.workspaceId });
  // A draft without `workspace` means that it is unchanged; `workspaceId` still tells which one is
  // meant. After closing, `workspace` is there and null.
  expect(sent[2]![0]).not.toHaveProperty("workspace");

  // Loading again gives a new `workspaceId`, so the workspace is sent again.
  loadWorkspace();
  await vi.runAllTimersAsync();
  expect(sent[3]![0]!.workspace).toMatchObject({ regex: "" });
  expect(sent[3]![0]!.workspaceId).not.toBe(first.workspaceId);

  await router.navigate("/library");
  store.dispatch(workspaceClosed());
  await vi.runAllTimersAsync();
  expect(sent[4]).toMatchObject([
    { url: "http://view-2.localhost/library", workspace: null },
    null,
  ]);
  expect(sent).toHaveLength(5);
});

test("the shell's request is answered at once, also when nothing has changed", async () => {
  // The change comes after request "1", yet its answer holds "a", as the draft is read only once
  // this synchronous stretch is over. Nothing is left for "2", which gets null.
  request("1");
  store.dispatch(regexStringChanged("a"));
  request("2");
  await vi.advanceTimersByTimeAsync(0);
  expect(sent.slice(1)).toMatchObject([
    [{ workspace: { regex: "a" } }, "1"],
    [null, "2"],
  ]);
});

test("a failure is told once, and the next draft is whole", async () => {
  receive = () => Promise.reject(new Error("The disk is full."));
  store.dispatch(leftSidebarWidthChanged(310));
  await vi.runAllTimersAsync();
  store.dispatch(leftSidebarWidthChanged(320));
  await vi.runAllTimersAsync();
  expect(errors).toHaveLength(1);

  receive = () => Promise.resolve();
  store.dispatch(leftSidebarWidthChanged(330));
  await vi.runAllTimersAsync();
  // Only the width has changed, but the shell never took the drafts before, so the workspace comes
  // along again. Once this one is accepted, the next holds changes only.
  expect(sent.at(-1)![0]!.workspace).toMatchObject({ regex: "" });
  store.dispatch(leftSidebarWidthChanged(340));
  await vi.runAllTimersAsync();
  expect(sent.at(-1)![0]).not.toHaveProperty("workspace");
  expect(errors).toHaveLength(1);
});
