/*
 * Runs DraftCheckpoints against a real session in a temporary folder, while the tests play the
 * pages of an in-memory host. A request reaches a page as an id, and the test answers by handing
 * that id to `receive` with a draft or null. What was written is then read from the session's tab.
 */
import { join } from "node:path";
import { MemoryHost } from "@sievelab/desktop-host";
import { expect, onTestFinished, test, vi } from "vitest";
import { createContent, createDraft } from "../test-support/drafts.ts";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { DraftCheckpoints } from "./draft-checkpoints.ts";
import { restoreSession } from "./restore-session.ts";

async function openCheckpoints() {
  const { session } = await restoreSession(join(createTestFolder(), "session"));
  const { id } = await session.add("svlb://editor/");
  const host = new MemoryHost();
  const checkpoints = new DraftCheckpoints(session, host.unwritten);
  const createPage = () => host.createView({ developerTools: false }).page;
  const page = createPage();
  checkpoints.setReady(page, true);
  // The id is there as soon as `request` or `requestAll` returns, since both send before they
  // first wait.
  const lastRequest = () => page.sent.at(-1)?.value;
  return { session, id, checkpoints, page, createPage, lastRequest };
}

test("a request ends when the answer is written", async () => {
  const { session, id, checkpoints, page, lastRequest } = await openCheckpoints();
  const asked = checkpoints.requestAll();
  // Only `asked` is awaited: `receive` passes its write to the request, which therefore ends no
  // earlier than that write.
  void checkpoints.receive(page, id, createDraft(), lastRequest());
  await asked;
  expect(session.requireTab(id).snapshotFileName).not.toBeNull();
});

test("a page that answers too late fails the request and is refused", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const { id, checkpoints, page, lastRequest } = await openCheckpoints();
  const asked = expect(checkpoints.request(page)).rejects.toThrow(
    "An editor did not return its current draft. Keep the tab open and try again.",
  );
  vi.advanceTimersByTime(10_000);
  await asked;
  // The timer has taken the id out of the pending requests, so the answer is refused although it
  // comes from the page that was asked.
  await expect(checkpoints.receive(page, id, null, lastRequest())).rejects.toThrow(
    "Unknown draft request.",
  );
});

test("nobody waits for a page that is gone, or that answers no requests", async () => {
  const { checkpoints, page, createPage } = await openCheckpoints();
  const asked = checkpoints.request(page);
  checkpoints.setReady(page, false);
  await asked;
  await checkpoints.request(page);
  await checkpoints.request(createPage());
  await checkpoints.request(null);
});

test("only the page that was asked can answer, and the shell page has no drafts", async () => {
  const { id, checkpoints, page, createPage, lastRequest } = await openCheckpoints();
  const asked = checkpoints.request(page);
  // The page is compared before the request is completed, so this attempt leaves it open for the
  // right page below.
  await expect(checkpoints.receive(createPage(), id, null, lastRequest())).rejects.toThrow(
    "Unknown draft request.",
  );
  const shell = createPage();
  await expect(checkpoints.receive(shell, null, createDraft(), null)).rejects.toThrow(
    "Invalid draft checkpoint.",
  );
  // A null draft gives back the last write before the tab id is looked at, so the tab id may be
  // null too.
  await checkpoints.receive(page, null, null, lastRequest());
  await asked;
});

test("of what comes while a draft is written only the newest is, with the content that it has", async () => {
  const { session, id, checkpoints, page } = await openCheckpoints();
  const written = vi.spyOn(session, "checkpoint");
  const { workspace: _, ...metadata } = createDraft({ leftSidebarWidth: 300 });
  const send = (draft: unknown) => checkpoints.receive(page, id, draft, null);
  const draftOf = (regex: string) => createDraft({ workspace: createContent({ regex }) });
  // All four arrive before the first write begins, as that waits for a promise: "a" is queued,
  // "ab" and "abc" replace it in turn, and the metadata takes over the content "abc". One write
  // then stores "abc" with the width 300.
  const sent = [draftOf("a"), draftOf("ab"), draftOf("abc"), metadata].map(send);
  await Promise.all(sent);
  const tab = session.requireTab(id);
  expect((await session.loadTab(tab)).workspace?.regex).toBe("abc");
  expect(tab.leftSidebarWidth).toBe(300);
  expect(written).toHaveBeenCalledTimes(1);
});

test("metadata fails with the content that it belongs to", async () => {
  const { session, id, checkpoints, page } = await openCheckpoints();
  await checkpoints.receive(page, id, createDraft(), null);
  const invalid = { ...createDraft(), workspace: { ...createContent(), flavor: "perl" } };
  const { workspace: _, ...metadata } = createDraft({ isDirty: false });
  await expect(checkpoints.receive(page, id, invalid, null)).rejects.toThrow("Invalid draft");
  // The refused content leaves the page marked as unwritten. Metadata alone would call the tab
  // unchanged while its newest content is not stored; a complete draft, as below, lifts the mark.
  await expect(checkpoints.receive(page, id, metadata, null)).rejects.toThrow("Invalid draft");
  expect(session.requireTab(id).isDirty).toBe(true);
  await checkpoints.receive(page, id, createDraft({ isDirty: false }), null);
  expect(session.requireTab(id).isDirty).toBe(false);
});
