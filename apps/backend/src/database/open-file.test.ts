/*
 * Starts whole backends on a workspaces file in a temporary folder and checks what survives when
 * that file is newer, damaged, swapped, copied or shared. Saves and lookups go through the
 * server's own requests, while run and the file functions change the file behind its back. The
 * usual path is to save, keep the names that were answered, disturb the file, start again and ask
 * for each name. Where a test closes a server before touching the file, that order matters: the
 * next start must find the file as the test left it.
 */
import {
  copyFileSync,
  existsSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Database } from "@appthreat/sqlite3";
import { expect, onTestFinished, test } from "vitest";
import { openOwnBackend } from "../own-backend.ts";

function createFile(): string {
  const folder = mkdtempSync(join(tmpdir(), "sievelab-file-"));
  // Vitest runs these callbacks in reverse order, so servers registered later are closed before
  // their folder is deleted.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return join(folder, "workspaces.db");
}

/** Starts the server of whoever has this file. */
async function start(path: string) {
  // The backend gets only the folder, so the file name that createFile gives must be the one it
  // opens there.
  const { fetch, close, warning } = await openOwnBackend(join(path, ".."), "sievelab");
  // Request takes only absolute URLs, hence the host. The fetch called here is the backend's own,
  // not the global one.
  const ask = (address: string, options?: RequestInit) =>
    fetch(new Request(`http://127.0.0.1${address}`, options));
  return {
    warning,
    close,
    // Names an existing workspace, where save passes null to get a new one. Gives the bare status,
    // so that a refusal can be checked too.
    async saveOver(permalinkFragment: string): Promise<number> {
      const workspace = { editorMode: "text-pipeline", initialInput: "", layers: [] };
      const body = JSON.stringify({ ...workspace, permalinkFragment });
      return (await ask("/api/workspace", { method: "POST", body })).status;
    },
    async save(count = 1): Promise<string[]> {
      const names: string[] = [];
      while (names.length < count) {
        // Numbers 0, 9, 18 and so on become long: "0 " 5000 times is 10,000 characters, more than
        // a page of 4096 bytes. Number 1 has only 40.
        const initialInput = `${names.length} `.repeat(names.length % 9 ? 20 : 5000);
        const workspace = { editorMode: "text-pipeline", initialInput, layers: [] };
        const body = JSON.stringify({ ...workspace, permalinkFragment: null });
        const answer = await ask("/api/workspace", { method: "POST", body });
        names.push((await answer.json()).permalinkFragment);
      }
      return names;
    },
    async listLost(names: string[]): Promise<string[]> {
      const lost = [];
      // Each save makes a workspace of its own, so version 1 is the one to ask for.
      for (const name of names) if (!(await ask(`/api/workspace/${name}/1`)).ok) lost.push(name);
      return lost;
    },
    async listEntries(): Promise<string[]> {
      const titles: string[] = [];
      for (let cursor: string | null = ""; cursor !== null; ) {
        const query: string = cursor && `?cursor=${encodeURIComponent(cursor)}`;
        const page = await (await ask(`/api/library${query}`)).json();
        titles.push(...page.data.map(({ title }: { title: string }) => title));
        cursor = page.nextCursor;
      }
      // Sorting makes lists comparable whatever the order of the pages. Doubles stay in, so a
      // library that came back twice would differ.
      return titles.sort();
    },
  };
}

/** Runs statements as another program would. */
async function run(path: string, ...statements: string[]): Promise<void> {
  const database = new Database(path);
  for (const statement of statements) {
    await new Promise<void>((resolve, reject) => {
      database.exec(statement, (error) => (error ? reject(error) : resolve()));
    });
  }
  // Callers read, rename or reopen the file right afterwards, so the connection must be gone by
  // then.
  await new Promise((resolve) => database.close(resolve));
}

/**
 * A migration that this program does not know marks the file as a newer version's. Deleting the
 * row again has the same effect as an update that knows it.
 */
const MAKE_NEWER = "insert into kysely_migration values ('999-later', '2030-01-01')";
const KNOW_IT = "delete from kysely_migration where name = '999-later'";

test("a newer version's file stays as it is, and gets what an older one saved meanwhile", async () => {
  const path = createFile();
  const newer = await start(path);
  const entries = await newer.listEntries();
  const names = await newer.save(3);
  await newer.close();
  await run(path, MAKE_NEWER);
  const bytes = readFileSync(path);
  for (let round = 0; round < 2; round++) {
    const older = await start(path);
    expect(older.warning).toContain("Update SieveLab");
    // It is not deleted.
    expect(await older.saveOver(names[0]!)).toBe(426);
    names.push(...(await older.save(2)));
    // The first three names are in the closed newer file and cannot be reached now. The rest are
    // two in the first round and four in the second.
    expect(await older.listLost(names.slice(3))).toEqual([]);
    await older.close();
  }
  expect(readFileSync(path).equals(bytes)).toBe(true);

  await run(path, KNOW_IT);
  const again = await start(path);
  onTestFinished(again.close);
  expect([await again.listLost(names), again.warning]).toEqual([[], null]);
  expect(await again.listEntries()).toEqual(entries);
});

test("what an earlier version has set aside comes back once this one can read it", async () => {
  const path = createFile();
  const first = await start(path);
  const entries = await first.listEntries();
  const names = await first.save(3);
  await first.close();
  await run(path, MAKE_NEWER);
  // Any ending will do: listAside goes by what stands before it.
  const aside = `${path}.unreadable-1`;
  renameSync(path, aside);
  const meanwhile = await start(path);
  names.push(...(await meanwhile.save(2)));
  await meanwhile.close();
  expect(existsSync(aside)).toBe(true);

  await run(aside, KNOW_IT);
  const last = await start(path);
  onTestFinished(last.close);
  expect([await last.listLost(names), last.warning]).toEqual([[], null]);
  expect(await last.listEntries()).toEqual(entries);
  expect(existsSync(aside)).toBe(false);
});

test.each<[damage: string, change: (path: string, bytes: Buffer) => void]>([
  ["cut off", (path, { length }) => truncateSync(path, Math.floor(length * 0.8))],
  [
    "overwritten in places",
    (path, bytes) => {
      // Counts pages of 4096 bytes. With 200 pages, part 0.2 gives page 40, so bytes 163,840 up to
      // 167,936 are overwritten. From five pages on, the first one with the file's header is
      // spared.
      const count = bytes.length / 4096;
      for (const part of [0.2, 0.5, 0.8]) {
        const start = Math.floor(count * part) * 4096;
        bytes.fill(7, start, start + 4096);
      }
      writeFileSync(path, bytes);
    },
  ],
])("of a file that was %s the rest comes back", async (_, change) => {
  const path = createFile();
  const first = await start(path);
  const entries = await first.listEntries();
  const names = await first.save(100);
  await first.close();
  change(path, readFileSync(path));
  const next = await start(path);
  onTestFinished(next.close);
  expect(next.warning).toContain("What could still be read is back");
  // Damage may cost workspaces, but at least 41 of the 100 must come back.
  expect((await next.listLost(names)).length).toBeLessThan(60);
  expect(await next.listEntries()).toEqual(entries);
});

test("an older copy beside the changes of a killed program is whole", async () => {
  const path = createFile();
  const first = await start(path);
  const names = await first.save(100);
  await first.close();
  copyFileSync(path, `${path}-older`);
  // Earlier versions kept their changes in this way; what they had moved into the file is missing here.
  const later = new Database(path);
  const runLater = (statement: string) =>
    new Promise<void>((resolve, reject) => {
      later.exec(statement, (error) => (error ? reject(error) : resolve()));
    });
  // Vacuum rewrites the file, so its pages no longer match those of the older copy.
  await runLater("pragma journal_mode = wal; delete from versions where rowid % 3 = 0; vacuum;");
  // The checkpoint moves all changes so far into the file and empties the log; the second delete
  // then stands in the log alone.
  await runLater("pragma wal_checkpoint(truncate); delete from versions where rowid % 5 = 0");
  // Must be read before closing, because SQLite clears the log away when the last connection
  // closes.
  const changes = readFileSync(`${path}-wal`);
  await new Promise((resolve) => later.close(resolve));
  renameSync(`${path}-older`, path);
  writeFileSync(`${path}-wal`, changes);

  const next = await start(path);
  onTestFinished(next.close);
  // The log fits the vacuumed file, not this one. openWithChanges has to fall back on the copy it
  // made before trying, so even the deleted versions are there.
  expect([await next.listLost(names), next.warning]).toEqual([[], null]);
});

test("a copy of the one file has all that was answered, also while the program runs", async () => {
  const path = createFile();
  const running = await start(path);
  onTestFinished(running.close);
  const names = await running.save(20);
  const copy = createFile();
  // Copies the main file alone: a save that was still in a journal or log beside it would count as
  // lost.
  copyFileSync(path, copy);
  const other = await start(copy);
  onTestFinished(other.close);
  expect([await other.listLost(names), other.warning]).toEqual([[], null]);
});

test("two programs save into one file, and follow it when a copy takes its place", async () => {
  const path = createFile();
  const [one, other] = [await start(path), await start(path)];
  onTestFinished(one.close);
  onTestFinished(other.close);
  // Both save at the same time, and each must then find all 40 names, also those the other one
  // wrote.
  const names = (await Promise.all([one.save(20), other.save(20)])).flat();
  expect([await one.listLost(names), await other.listLost(names)]).toEqual([[], []]);

  copyFileSync(path, `${path}-copy`);
  // This save comes after the copy was taken and goes with the replaced file, so its name is not
  // kept.
  await one.save();
  renameSync(`${path}-copy`, path);
  names.push(...(await one.save()), ...(await other.save()));
  expect([await one.listLost(names), await other.listLost(names)]).toEqual([[], []]);
});
