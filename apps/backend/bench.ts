import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { sql } from "kysely";
import { createBackend } from "./src/backend.ts";
import { openDatabase } from "./src/database/open-database.ts";
import type { Database } from "./src/database/tables.ts";
import { openOwnBackend } from "./src/own-backend.ts";
import { startPostgres } from "./src/test-support/start-postgres.ts";

/** The middle of several times, in milliseconds. */
async function measure(work: () => Promise<unknown>, rounds = 30): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < rounds; round++) {
    const start = performance.now();
    await work();
    times.push(performance.now() - start);
  }
  return times.sort((a, b) => a - b)[Math.floor(rounds / 2)]!;
}

async function fillLibrary(database: Database, count: number): Promise<void> {
  const numbers = sql`generate_series(1, ${sql.lit(count)}) as n`;
  await sql`insert into workspaces
    select lpad(n::text, 6, '0'), null, 0, 0, 'w' || n, 1 from ${numbers}`.execute(database);
  await sql`insert into versions select lpad(n::text, 6, '0'), 1, 'match',
    '{"regex":"a+","flags":"g","delimiter":"/","flavor":"java"}', '{}', 'v' || n, null, n
    from ${numbers}`.execute(database);
  await sql`insert into library_entries (fragment, version, editor_mode, flavor, title, description,
    search_text, upvotes, downvotes, published_at, changed_at)
    select lpad(n::text, 6, '0'), 1, 'match', 'java', 'Entry ' || n, 'Text', 'entry ' || n || '\n',
    n % 97, n % 31, n, n from ${numbers}`.execute(database);
  await sql`analyze`.execute(database);
}

/** Measures a page in the middle of a library. */
async function measurePage(count: number): Promise<number> {
  const postgres = startPostgres();
  const database = await openDatabase(postgres.address);
  try {
    await fillLibrary(database, count);
    const backend = createBackend(database, "sievelab", () => {});
    const cursor = encodeURIComponent(JSON.stringify([0.5, 40, count / 2, "000000"]));
    return await measure(async () => {
      const page = await backend.request(`/api/library?cursor=${cursor}`);
      if ((await page.json()).data.length !== 20) throw new Error("The page is not full.");
    });
  } finally {
    await database.destroy();
    postgres.stop();
  }
}

async function measureOwnServer(): Promise<{ first: number; later: number }> {
  const folder = mkdtempSync(join(tmpdir(), "sievelab-bench-"));
  const ask = async (backend: Awaited<ReturnType<typeof openOwnBackend>>) =>
    (await backend.fetch(new Request("http://127.0.0.1/api/library"))).text();
  const first = await measure(async () => {
    const backend = await openOwnBackend(folder, "sievelab");
    await ask(backend);
    await backend.close();
  }, 9);
  const backend = await openOwnBackend(folder, "sievelab");
  const later = await measure(() => ask(backend));
  await backend.close();
  rmSync(folder, { recursive: true });
  return { first, later };
}

const inMilliseconds = (time: number) => `${time.toFixed(1)} ms`;

export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const [small, large] = [await measurePage(1000), await measurePage(100_000)];
  const { first, later } = await measureOwnServer();
  return [
    {
      name: "a page of a library of 100,000 entries, to one of 1,000",
      ratio: large / small,
      note: inMilliseconds(large),
    },
    {
      name: "opening a person's own server and asking it, to asking again",
      ratio: first / later,
      note: `${inMilliseconds(first)}, then ${inMilliseconds(later)}`,
    },
  ];
}
