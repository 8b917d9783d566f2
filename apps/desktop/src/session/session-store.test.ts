/*
 * Runs the session store against real files in test folders and checks what a later start would
 * find there. Many tests open a session, change its tabs, tamper with the index or the drafts on
 * disk, and then restore the same folder into a second session to compare tabs, texts and
 * warnings. The index lists the tabs while the drafts lie in files beside it, so one can be
 * damaged or put back without the other. Store calls are awaited because they end after their
 * write was tried.
 */
import { createHash } from "node:crypto";
import {
  cpSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { UnwrittenFiles } from "@sievelab/desktop-host";
import { expect, test, vi } from "vitest";
import { getEdition } from "../app/edition.ts";
import { createContent, createDraft, recoveryDetails } from "../test-support/drafts.ts";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { DraftFiles } from "./draft-files.ts";
import { restoreSession } from "./restore-session.ts";
import { SessionPersistence } from "./session-persistence.ts";
import { SessionStore } from "./session-store.ts";

const upstream = "http://127.0.0.1:47474";
/**
 * The regex serves as the mark of a draft: drafts made here differ in nothing else, and
 * `readTexts` reads it back.
 */
const draftOf = (regex: string) => createDraft({ workspace: createContent({ regex }) });
const readIndex = (folder: string) => JSON.parse(readFileSync(join(folder, "index.json"), "utf8"));
const listDrafts = (folder: string) => readdirSync(join(folder, "drafts"));

/**
 * Gives the ids in tab order, taken once: a tab that a test adds later is not among them. The
 * first tab added becomes the active one, since the store had none before.
 */
async function openSession(tabs = 0) {
  const folder = join(createTestFolder(), "session");
  const unwritten = new UnwrittenFiles();
  const { session } = await restoreSession(folder, unwritten);
  for (let count = 0; count < tabs; count++) await session.add("svlb://editor/");
  return { folder, session, unwritten, ids: session.state.tabs.map((tab) => tab.id) };
}

test("a fresh profile starts with an empty index", async () => {
  const { folder } = await openSession();
  expect(readFileSync(join(folder, "index.json"), "utf8")).toBe(
    `{"upstream":"${upstream}","activeId":null,"tabs":[],"version":1}`,
  );
});

const tab = { id: "a", url: "svlb://editor/", isDirty: false, destination: null };
const stored = { ...tab, snapshotFileName: null };
/**
 * The smallest index with one tab; the cases below spread it and spoil one thing at a time.
 */
const index = { version: 1, upstream, activeId: "a", tabs: [stored] };

test("a file that the page still asks about is there for the tab's next page", async () => {
  const { session } = await openSession();
  const { id } = await session.add("svlb://editor/", { importPath: "/notes.txt" });
  await session.checkpoint(id, createDraft({ isImporting: true }));
  expect(session.requireTab(id).importPath).toBe("/notes.txt");
  // This draft has no `isImporting`, which the store takes as the end of the import, so it drops
  // the path. The checkpoint before said true and kept it.
  await session.checkpoint(id, createDraft());
  expect(session.requireTab(id).importPath).toBeUndefined();
});

test("who signs out leaves the pages of the account, and no other", async () => {
  const { session, ids } = await openSession(2);
  const urls = ["svlb://editor/account/mine", "svlb://editor/library?search=date"];
  // The store judges by `pageId`, not by the address, so the checkpoint has to report both for the
  // tab to count as an account page.
  await session.checkpoint(ids[0]!, createDraft({ pageId: "account", url: urls[0] }));
  await session.checkpoint(ids[1]!, createDraft({ pageId: "library", url: urls[1] }));
  await session.leaveAccountPages();
  expect(session.state.tabs.map((tab) => tab.url)).toEqual(["svlb://editor/", urls[1]]);
});

/**
 * Without the `m` flag `$` matches at the very end, so the folder has to be the last line of the
 * warning.
 */
const preserved = /preserved at:\n(.*)$/;

test.each<[string, object | string | null, string[], boolean]>([
  // [what, the index, the tabs that are there, whether nothing is missing]
  ["from a newer version", { ...index, extra: 1, tabs: [{ ...stored, extra: 1 }] }, ["a"], true],
  ["without tabs", { ...index, activeId: null, tabs: [] }, [], true],
  ["with an active tab that is not there", { ...index, activeId: "b" }, ["a"], true],
  ["with no active tab", { ...index, activeId: null }, ["a"], true],
  ["with two tabs of one id", { ...index, tabs: [stored, stored] }, ["a"], false],
  [
    "with a tab at a foreign address",
    {
      ...index,
      tabs: [
        { ...stored, url: "file:///x" },
        { ...stored, id: "b" },
      ],
    },
    ["b"],
    false,
  ],
  [
    "with a draft outside its folder",
    { ...index, tabs: [{ ...stored, snapshotFileName: "../index.json" }] },
    [],
    false,
  ],
  ["of another version", { ...index, version: 2 }, [], false],
  ["cut in half", JSON.stringify(index).slice(0, 50), [], false],
  ["that is missing beside drafts", null, [], false],
])("an index %s gives its sound tabs and loses none", async (_, content, ids, isWhole) => {
  // The expected ids also settle the active tab: it is the first of them, or null when there is
  // none. An index whose active id "b" has no tab therefore gives "a", without a warning.
  const folder = join(createTestFolder(), "session");
  // The empty folder matters to the case without an index: that one has to warn although a profile
  // with neither starts silently.
  mkdirSync(join(folder, "drafts"), { recursive: true });
  // A string is written as it stands, so that the half index stays broken JSON; an object is
  // serialized first.
  const text = typeof content === "string" ? content : JSON.stringify(content);
  if (content !== null) writeFileSync(join(folder, "index.json"), text);
  vi.spyOn(console, "warn").mockReturnValue();
  const { session, warning } = await restoreSession(folder);
  expect(session.state.tabs.map(({ id }) => id)).toEqual(ids);
  expect(session.state.activeId).toBe(ids[0] ?? null);
  expect(warning === null).toBe(isWhole);
  // Only an index that existed can have been set aside. The copy must equal the damaged text to
  // the letter, so that nothing in it is lost.
  if (warning && content !== null) {
    const [, place = ""] = preserved.exec(warning) ?? [];
    expect(readFileSync(join(place, "index.json"), "utf8")).toBe(text);
  }
});

/**
 * Gives the texts in tab order, with undefined for a tab that has no workspace. One draft that
 * cannot be read makes the whole call fail.
 */
async function readTexts(session: SessionStore) {
  const drafts = await Promise.all(session.state.tabs.map((tab) => session.loadTab(tab)));
  return drafts.map(({ workspace }) => workspace?.regex);
}

test("beside an older index each tab has its newest draft, and later tabs are found again", async () => {
  const { folder, session, ids } = await openSession(1);
  await session.checkpoint(ids[0]!, draftOf("Monday"));
  const monday = readFileSync(join(folder, "index.json"));
  await session.checkpoint(ids[0]!, draftOf("Tuesday"));
  for (const text of ["first", "second"]) {
    const { id } = await session.add("svlb://editor/substitution");
    await session.checkpoint(id, draftOf(text));
  }
  // Only the index goes back to Monday; the drafts written since stay in their folder. It still
  // names the first tab, but knows nothing of the two added later.
  writeFileSync(join(folder, "index.json"), monday);

  const { session: restored, warning } = await restoreSession(folder);
  expect(warning).toMatch(/^Drafts were found/);
  // The tab in the index comes first, with its newer draft instead of the one the index names. The
  // found ones follow, newest first: "second" before "first".
  expect(await readTexts(restored)).toEqual(["Tuesday", "second", "first"]);
  const { tabs } = restored.state;
  expect(tabs.map(({ name }) => name)).toEqual([undefined, "Found again", "Found again"]);
  expect(tabs.every(({ isDirty }) => isDirty)).toBe(true);
  // Closes "second". The next start must neither find it again nor warn, which shows that the
  // recovered tabs are now in the index like others.
  await restored.remove([tabs[1]!.id]);
  const next = await restoreSession(folder);
  expect([await readTexts(next.session), next.warning]).toEqual([["Tuesday", "first"], null]);
});

test("drafts of an older version are found again when the index is damaged", async () => {
  const folder = join(createTestFolder(), "session");
  mkdirSync(join(folder, "drafts"), { recursive: true });
  writeFileSync(join(folder, "index.json"), "{");
  const draft = JSON.stringify(createContent({ regex: "old", persistedEditorMode: "unit-tests" }));
  // Such a draft is named by the SHA-256 of its own text, so the name has to be computed from
  // exactly the string that is written.
  const name = createHash("sha256").update(draft).digest("hex");
  writeFileSync(join(folder, "drafts", `${name}.json`), draft);
  vi.spyOn(console, "warn").mockReturnValue();
  const { session } = await restoreSession(folder);
  expect(await readTexts(session)).toEqual(["old"]);
  // No index is left to give an address, so it comes from the editor mode stored in the draft:
  // "unit-tests" becomes the path `/unit-tests`.
  expect(session.state.tabs[0]?.url).toBe("svlb://editor/unit-tests");
});

test("drafts that an older version moved away with a damaged index come back once", async () => {
  const { folder, session, ids } = await openSession(1);
  await session.checkpoint(ids[0]!, draftOf("moved"));
  writeFileSync(join(folder, "index.json"), "");
  // The folder itself is gone after this; the restore has to look at the sibling with the
  // `.unreadable-` suffix to find the draft.
  renameSync(folder, `${folder}.unreadable-1`);
  const { session: next } = await restoreSession(folder);
  expect(await readTexts(next)).toEqual(["moved"]);
  // Closing the tab has to last: another start must not fetch the same draft from the moved folder
  // a second time.
  await next.remove([next.state.tabs[0]!.id]);
  expect(await readTexts((await restoreSession(folder)).session)).toEqual([]);
});

test("of two programs with one folder, neither takes the other's tabs, nor opens what the other closed", async () => {
  const { folder, session: first, ids } = await openSession(2);
  const [shared, closed] = ids as [string, string];
  await first.checkpoint(shared, draftOf("shared"));
  await first.checkpoint(closed, draftOf("closed"));
  // Both sessions now hold the same two tabs in memory and write to one index. Each then adds a
  // tab of its own and gives the shared one a different draft.
  const { session: second } = await restoreSession(folder);
  for (const [session, text] of [
    [first, "first"],
    [second, "second"],
  ] as const) {
    const { id } = await session.add("svlb://editor/");
    await session.rename(id, text);
    await session.checkpoint(id, draftOf(text));
    await session.checkpoint(shared, draftOf(`shared, ${text}`));
  }
  await first.remove([closed]);
  await second.select(shared);
  const { session } = await restoreSession(folder);
  const texts = await readTexts(session);
  // Neither version of the shared draft may win silently: one stays in its tab and the other comes
  // back as a tab of its own. "closed" must not appear. Sorting leaves the tab order out of the
  // comparison.
  expect(texts.sort()).toEqual(["first", "second", "shared, first", "shared, second"]);
  const names = session.state.tabs.map(({ name }) => name);
  // The default sort puts capitals before small letters and undefined last. The undefined name is
  // that of the shared tab, which nobody named.
  expect(names.sort()).toEqual(["Found again", "first", "second", undefined]);
});

test("a tab whose draft is missing says so, and opens once that is back", async () => {
  const { folder, session, ids } = await openSession(1);
  await session.checkpoint(ids[0]!, draftOf("late"));
  // Takes both folders away but leaves the index, so the tab is still listed while its draft
  // cannot be read.
  const move = (from: string, to: string) => {
    for (const name of ["drafts", "kept"]) renameSync(join(from, name), join(to, name));
  };
  const elsewhere = createTestFolder();
  move(folder, elsewhere);
  const { session: restored } = await restoreSession(folder);
  await expect(readTexts(restored)).rejects.toThrow("The draft of this tab is missing.");
  move(elsewhere, folder);
  // The same session reads again without a restart, so an earlier failure must not be remembered.
  expect(await readTexts(restored)).toEqual(["late"]);
});

test.each<[string, string | null, string | null]>([
  ["web", "https://elsewhere.example", upstream],
  ["web", `${upstream}/x`, upstream],
  ["web", null, upstream],
  ["enterprise", "https://elsewhere.example", "https://elsewhere.example"],
  ["enterprise", upstream, null],
  ["enterprise", "http://elsewhere.example", null],
  ["enterprise", null, null],
])("in the edition %s a session of the server %s goes on with %s", async (name, saved, next) => {
  // The web edition goes on with its own server whatever was saved, while the enterprise edition
  // keeps the foreign https address and otherwise has none. In each case the tab survives without
  // a warning.
  const folder = join(createTestFolder(), "session");
  mkdirSync(folder);
  writeFileSync(join(folder, "index.json"), JSON.stringify({ ...index, upstream: saved }));
  const { session, warning } = await restoreSession(folder, undefined, getEdition(name));
  expect([session.state.upstream, session.state.tabs.length, warning]).toEqual([next, 1, null]);
});

test("each tab has a draft of its own, which goes with it, and which the same draft leaves alone", async () => {
  const { folder, session, ids } = await openSession(2);
  const [a, b] = ids as [string, string];
  await session.checkpoint(a, draftOf("same"));
  await session.checkpoint(b, draftOf("same"));
  const drafts = listDrafts(folder);
  // Equal content still makes two files. With one shared file, closing the first tab would take
  // the draft of the second away.
  expect(drafts).toHaveLength(2);
  await session.checkpoint(b, draftOf("same"));
  expect(listDrafts(folder)).toEqual(drafts);
  await session.remove([a]);
  expect(listDrafts(folder)).toHaveLength(1);
  await session.remove([b]);
  expect(listDrafts(folder)).toHaveLength(0);
});

test("a damaged draft file is written anew when the same draft comes again", async () => {
  const { folder, session, ids } = await openSession(1);
  await session.checkpoint(ids[0]!, draftOf("same"));
  // There is one tab, so the first file listed is its draft. Comparing the new draft with the last
  // one alone would not reveal this damage.
  writeFileSync(join(folder, "drafts", listDrafts(folder)[0]!), "{");
  await session.checkpoint(ids[0]!, draftOf("same"));
  const { workspace } = await session.loadTab(session.requireTab(ids[0]!));
  expect(workspace?.regex).toBe("same");
});

test("metadata alone keeps the draft, and a page without a workspace has none", async () => {
  const { session, ids } = await openSession(1);
  const id = ids[0]!;
  // Leaving `workspace` out means that only metadata changed, and the store keeps the draft. The
  // null further down means that the page has no workspace, and the draft goes.
  const { workspace: _, ...metadata } = createDraft({
    ...{ isDirty: false, leftSidebarWidth: 200, visibleDetails: ["quickref"] },
  });
  await session.checkpoint(id, draftOf("kept"));
  await session.checkpoint(id, metadata);
  const restored = await session.loadTab(session.requireTab(id));
  expect(restored).toMatchObject({
    ...{ workspace: { regex: "kept" }, leftSidebarWidth: 200, visibleDetails: ["quickref"] },
  });
  // The kept draft belongs to "page:1", the default of `createDraft`. Metadata of another
  // workspace would be joined to the wrong text, so the store refuses it.
  await expect(session.checkpoint(id, { ...metadata, workspaceId: "page:2" })).rejects.toThrow(
    "The workspace changed before its draft metadata could be saved.",
  );
  await session.checkpoint(id, createDraft({ workspace: null }));
  expect(session.requireTab(id).snapshotFileName).toBeNull();
});

test.each([
  ["the active tab", [1], 2, [0, 2, 3]],
  ["the active tab and those to its right", [1, 2, 3], 0, [0]],
  ["tabs to its left", [0], 1, [1, 2, 3]],
  ["every tab", [0, 1, 2, 3], null, []],
])("closing %s", async (_, closed, active, left) => {
  // The numbers in the table are places in this list of four. Place 1 is active before closing:
  // closing it alone activates place 2 on its right, and closing 1 to 3 leaves nothing there, so
  // place 0 follows.
  const { session, ids } = await openSession(4);
  await session.select(ids[1]!);
  await session.remove(closed.map((place) => ids[place]!));
  expect(session.state.activeId).toBe(active === null ? null : ids[active]);
  expect(session.state.tabs.map((kept) => kept.id)).toEqual(left.map((place) => ids[place]));
});

test("tabs that an order leaves out follow in their old order", async () => {
  const { folder, session, ids } = await openSession(4);
  const [a, b, c, d] = ids as [string, string, string, string];
  // Tab d sorts at 0 and b at 1, while a and c share 2, the length of the list. The sort is
  // stable, so a stays before c.
  await session.reorder([d, b]);
  expect(readIndex(folder).tabs.map((kept: { id: string }) => kept.id)).toEqual([d, b, a, c]);
});

test("a full disk leaves the old drafts as they were, and gets every change once it has room", async () => {
  const { folder, session, ids, unwritten } = await openSession(2);
  const [id, closed] = ids as [string, string];
  await session.checkpoint(id, draftOf("old"));
  const before = readFileSync(join(folder, "index.json"), "utf8");
  // Every write to this device fails as on a full disk.
  symlinkSync("/dev/full", join(folder, "index.json.tmp"));
  // The checkpoint reports the failure, but the calls after it resolve although nothing reaches
  // the disk: the store changes its state in memory all the same.
  await expect(session.checkpoint(id, draftOf("new"))).rejects.toThrow("The disk is full");
  await session.rename(id, "named");
  await session.remove([closed]);
  const { id: added } = await session.add("svlb://editor/");
  await session.reorder([added]);
  expect(readFileSync(join(folder, "index.json"), "utf8")).toBe(before);

  rmSync(join(folder, "index.json.tmp"));
  // Runs the retry that the store registered. It writes the newest state, so this one write
  // carries the draft, the name, the closed tab, the new tab and the order.
  await unwritten.repeat();
  expect(unwritten.error).toBeNull();
  const { session: restored } = await restoreSession(folder);
  expect(await readTexts(restored)).toEqual([undefined, "new"]);
  const names = restored.state.tabs.map((tab) => [tab.id, tab.name]);
  expect(names).toEqual([
    [added, undefined],
    [id, "named"],
  ]);
  expect(listDrafts(folder)).toHaveLength(1);
});

test("a clock that was set back makes no older draft the newest", async () => {
  const { folder, session, ids } = await openSession(1);
  const backup = join(createTestFolder(), "backup");
  await session.checkpoint(ids[0]!, draftOf("first"));
  cpSync(folder, backup, { recursive: true });
  // At time 0 the next two drafts look older than "first", so the clock alone would choose
  // wrongly.
  const clock = vi.spyOn(Date, "now").mockReturnValue(0);
  for (const text of ["second", "third"]) await session.checkpoint(ids[0]!, draftOf(text));
  clock.mockRestore();
  // Copies over the folder without emptying it: the index and the first draft return to their old
  // state, while the later draft files remain beside them.
  cpSync(backup, folder, { recursive: true });
  expect((await readTexts((await restoreSession(folder)).session))[0]).toBe("third");
});

test("an older copy of the folder gets again what the program still has", async () => {
  const { folder, session, ids } = await openSession(1);
  const backup = join(createTestFolder(), "backup");
  await session.checkpoint(ids[0]!, draftOf("Monday"));
  cpSync(folder, backup, { recursive: true });
  await session.checkpoint(ids[0]!, draftOf("Tuesday"));
  const { id } = await session.add("svlb://editor/");
  await session.checkpoint(id, draftOf("new"));
  // Empties the folder first, so the later drafts are really gone and can come only from the
  // running program.
  rmSync(folder, { recursive: true });
  cpSync(backup, folder, { recursive: true });

  // Nothing changed in memory, yet `save` hands on a new state object, which makes the store write
  // again.
  await session.save();
  const { session: restored } = await restoreSession(folder);
  expect(await readTexts(restored)).toEqual(["Tuesday", "new"]);
  await restored.checkpoint(id, draftOf("newer"));
  // This session still holds "new" for the tab that the other one changed since. Its save must not
  // put that over "newer".
  await session.save();
  expect(await readTexts((await restoreSession(folder)).session)).toEqual(["Tuesday", "newer"]);
});

test("a draft for which the disk has no room keeps no other from it", async () => {
  const { folder, session, ids } = await openSession(2);
  const [huge, small] = ids as [string, string];
  await session.checkpoint(huge, draftOf("old"));
  vi.spyOn(DraftFiles.prototype, "write").mockRejectedValueOnce(new Error("The disk is full."));
  await expect(session.checkpoint(huge, draftOf("huge"))).rejects.toThrow("The disk is full.");
  const write = vi.spyOn(DraftFiles.prototype, "write");
  // The huge draft is still waiting and is tried again in this write, where it takes the single
  // rejection. The small one gets to the disk, though its checkpoint fails because the state as a
  // whole is not saved.
  write.mockRejectedValueOnce(new Error("The disk is full."));
  await expect(session.checkpoint(small, draftOf("small"))).rejects.toThrow("The disk is full.");
  expect(await readTexts((await restoreSession(folder)).session)).toEqual(["old", "small"]);
  await session.save();
  expect(await readTexts((await restoreSession(folder)).session)).toEqual(["huge", "small"]);
});

test("a change of server closes what is saved there, but keeps unsaved changes", async () => {
  const persistence = new SessionPersistence(join(createTestFolder(), "session"));
  const session = new SessionStore(
    persistence,
    null,
    new UnwrittenFiles(),
    getEdition("enterprise"),
  );
  const address = "svlb://editor/r/abc123/2/substitution";
  const add = async (changes: Parameters<typeof createDraft>[0]) => {
    const { id } = await session.add(address);
    await session.checkpoint(id, createDraft({ url: address, ...changes }));
    return id;
  };
  // The store starts without a server here, so naming the first one closes nothing.
  await session.setUpstream("https://one.example");
  await add({ destination: "cloud", isDirty: false });
  // Without a destination the address decides: its permalink makes this a tab of the server, which
  // closes. The next tab has the same address, but its destination "file" keeps it open.
  await add({ destination: null, isDirty: false });
  const file = await add({ destination: "file", isDirty: false });
  const permalink = { ...recoveryDetails.permalink, fragment: "abc123", version: 2 };
  const workspace = { ...createContent({ regex: "kept" }), ...recoveryDetails, permalink };
  const dirty = await add({ destination: "cloud", isDirty: true, workspace });
  await session.setUpstream("https://two.example");

  expect(session.state.tabs.map((kept) => kept.id)).toEqual([file, dirty]);
  const kept = session.requireTab(dirty);
  // The address loses `/r/abc123/2` but keeps the editor mode. The workspace likewise loses its
  // permalink, user and library details, so only plain content is left.
  expect(kept).toMatchObject({ url: "svlb://editor/substitution", destination: null });
  expect((await session.loadTab(kept)).workspace).toEqual(createContent({ regex: "kept" }));
});
