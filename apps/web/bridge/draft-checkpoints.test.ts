/*
 * Pins down when a page's draft goes to the shell and how much of it goes. A helper opens a page
 * on fake timers, records what each checkpoint call passes and lets the first draft through, so
 * the tests start with that draft as entry 0. They then change the store or the address, or play a
 * request of the shell, move the clock and look at the entries that follow.
 */
import type { DesktopDraftCheckpoint } from "@sievelab/schemas";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { leftSidebarWidthChanged, regexStringChanged, workspaceClosed } from "../store/index.ts";
import { startDraftCheckpoints } from "./draft-checkpoints.ts";
import { openTestPage } from "./test-page.fixture.ts";

beforeEach(() => {
  vi.useFakeTimers();
  return () => {
    vi.useRealTimers();
  };
});

/** A page whose first draft the shell has. */
async function openSavedPage() {
  /** What the shell was sent, with the id of the request that it answers. */
  const sent: [DesktopDraftCheckpoint | null, string | null][] = [];
  // Both members are looked up at each call, so a test can swap `receive` midway; `request` does
  // nothing until the checkpoints register their listener.
  const shell = {
    /** How the shell takes the next draft. */
    receive: () => Promise.resolve(),
    request: (_id: string) => {},
  };
  // Idle time comes after 100 ms, before the 500 ms limit runs out, so a lone change is sent after
  // 600 ms: 500 of gathering and 100 of waiting.
  vi.stubGlobal("requestIdleCallback", (run: () => void) => setTimeout(run, 100));
  vi.stubGlobal("cancelIdleCallback", clearTimeout);
  const page = openTestPage({
    checkpoint(...draft) {
      sent.push(draft);
      return shell.receive();
    },
    onCheckpoint(listener) {
      shell.request = listener;
      return () => {};
    },
  });
  onTestFinished(startDraftCheckpoints(page.bridge));
  await vi.runAllTimersAsync();
  return { ...page, shell, sent };
}

test("a page sends its first draft whole, and then what has changed", async () => {
  const { store, router, loadWorkspace, sent } = await openSavedPage();
  expect(sent).toMatchObject([
    [{ pageId: "regex", isDirty: false, workspace: { regex: "" } }, null],
  ]);
  const first = sent[0]![0]!;

  store.dispatch(regexStringChanged("a"));
  await vi.advanceTimersByTimeAsync(400);
  store.dispatch(regexStringChanged("ab"));
  // 400 + 199 = 599 ms after "a": the second change has not restarted the wait, and one more
  // millisecond sends both as "ab".
  await vi.advanceTimersByTimeAsync(199);
  expect(sent).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(sent[1]).toMatchObject([{ isDirty: true, workspace: { regex: "ab" } }, null]);

  store.dispatch(leftSidebarWidthChanged(300));
  await vi.runAllTimersAsync();
  expect(sent[2]![0]).toMatchObject({ leftSidebarWidth: 300, workspaceId: first.workspaceId });
  // The workspace is still the same object under the same id, so the metadata goes alone.
  expect(sent[2]![0]).not.toHaveProperty("workspace");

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

test("a draft is sent also while key presses keep the page from its timers", async () => {
  const { store, sent } = await openSavedPage();
  const clock = vi.spyOn(performance, "now");
  // The first change sets the due time to 500. At 900 the limit of 500 + 500 is not yet passed; at
  // 1100 it is, so that change itself sends the draft without any timer firing.
  for (const [now, regex] of [
    [0, "a"],
    [900, "ab"],
    [1100, "abc"],
  ] as const) {
    clock.mockReturnValue(now);
    store.dispatch(regexStringChanged(regex));
  }
  clock.mockRestore();
  await vi.advanceTimersByTimeAsync(0);
  expect(sent[1]).toMatchObject([{ workspace: { regex: "abc" } }, null]);
});

test("the shell's request is answered at once, also when nothing has changed", async () => {
  const { store, shell, sent } = await openSavedPage();
  store.dispatch(regexStringChanged("a"));
  shell.request("1");
  await vi.advanceTimersByTimeAsync(0);
  shell.request("2");
  await vi.advanceTimersByTimeAsync(0);
  // The first request cancels the waiting timer and takes the change with it; the second finds no
  // difference but still needs its answer, hence null with the id.
  expect(sent.slice(1)).toMatchObject([
    [{ workspace: { regex: "a" } }, "1"],
    [null, "2"],
  ]);
});

test("after a failure the shell gets the whole draft again", async () => {
  const { store, shell, sent } = await openSavedPage();
  // A rejection clears the submitted draft, so the next comparison has nothing to go by and yields
  // the whole draft, although the content is unchanged.
  shell.receive = () => Promise.reject(new Error("The disk is full."));
  store.dispatch(regexStringChanged("a"));
  await vi.runAllTimersAsync();
  shell.receive = () => Promise.resolve();
  shell.request("1");
  await vi.runAllTimersAsync();
  expect(sent.at(-1)).toMatchObject([{ workspace: { regex: "a" } }, "1"]);
  store.dispatch(leftSidebarWidthChanged(340));
  await vi.runAllTimersAsync();
  expect(sent.at(-1)![0]).not.toHaveProperty("workspace");
});

test("a change is sent also when the answer to the one before it has not come", async () => {
  const { store, shell, sent } = await openSavedPage();
  // The draft counts as submitted before the answer comes, so a promise that never settles holds
  // up nothing.
  shell.receive = () => new Promise(() => {});
  for (const regex of ["a", "ab"]) {
    store.dispatch(regexStringChanged(regex));
    await vi.advanceTimersByTimeAsync(1000);
    expect(sent.at(-1)![0]!.workspace).toMatchObject({ regex });
  }
});
