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
  const errors: string[] = [];
  const shell = {
    /** How the shell takes the next draft. */
    receive: () => Promise.resolve(),
    request: (_id: string) => {},
  };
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
  onTestFinished(startDraftCheckpoints(page.bridge, (message) => errors.push(message)));
  await vi.runAllTimersAsync();
  return { ...page, shell, sent, errors };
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
  await vi.advanceTimersByTimeAsync(199);
  expect(sent).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(sent[1]).toMatchObject([{ isDirty: true, workspace: { regex: "ab" } }, null]);

  store.dispatch(leftSidebarWidthChanged(300));
  await vi.runAllTimersAsync();
  expect(sent[2]![0]).toMatchObject({ leftSidebarWidth: 300, workspaceId: first.workspaceId });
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
  expect(sent.slice(1)).toMatchObject([
    [{ workspace: { regex: "a" } }, "1"],
    [null, "2"],
  ]);
});

test("a failure is told once, and the next draft is whole", async () => {
  const { store, shell, sent, errors } = await openSavedPage();
  shell.receive = () => Promise.reject(new Error("The disk is full."));
  for (const width of [310, 320]) {
    store.dispatch(leftSidebarWidthChanged(width));
    await vi.runAllTimersAsync();
  }
  expect(errors).toHaveLength(1);

  shell.receive = () => Promise.resolve();
  store.dispatch(leftSidebarWidthChanged(330));
  await vi.runAllTimersAsync();
  expect(sent.at(-1)![0]!.workspace).toMatchObject({ regex: "" });
  store.dispatch(leftSidebarWidthChanged(340));
  await vi.runAllTimersAsync();
  expect(sent.at(-1)![0]).not.toHaveProperty("workspace");
  expect(errors).toHaveLength(1);
});
