/*
 * Compares pairs of timings and reports each pair as a ratio, with the plain times in a note.
 * `bench` runs three measurements one after another: library pages at two sizes, an own server
 * opened in a temporary folder, and saved workspaces asked for over HTTP at a fixed rate. The
 * first and the last each start a Postgres, fill it with generated rows and stop it again. Work
 * that runs in rounds is judged by its median, the network requests by their 99th percentile. An
 * unexpected answer throws, so a broken backend gives no figures at all.
 */
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { Agent, get } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { serve } from "@hono/node-server";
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
  // Without the compare function, `sort` would order the numbers as text. With 9 rounds this takes
  // index 4, the exact middle; with 30 it takes index 15, the upper of the two middle ones.
  return times.sort((a, b) => a - b)[Math.floor(rounds / 2)]!;
}

/**
 * Postgres makes the rows itself, so 100,000 of them need no traffic. All three tables get the
 * same fragments, the number padded to six digits: 1 becomes "000001". `lpad` also cuts longer
 * texts, so a count above 999,999 would give duplicates.
 */
async function fillLibrary(database: Database, count: number): Promise<void> {
  const numbers = sql`generate_series(1, ${sql.lit(count)}) as n`;
  await sql`insert into workspaces
    select lpad(n::text, 6, '0'), null, 0, 0, 'w' || n, 1 from ${numbers}`.execute(database);
  await sql`insert into versions select lpad(n::text, 6, '0'), 1, 'match',
    '{"regex":"a+","flags":"g","delimiter":"/","flavor":"java"}', '{}', 'v' || n, null, n
    from ${numbers}`.execute(database);
  // The remainders spread the votes without chance, so every run meets the same library: entry 100
  // gets 3 upvotes and 7 downvotes.
  await sql`insert into library_entries (fragment, version, editor_mode, flavor, title, description,
    search_text, upvotes, downvotes, published_at, changed_at)
    select lpad(n::text, 6, '0'), 1, 'match', 'java', 'Entry ' || n, 'Text', 'entry ' || n || '\n',
    n % 97, n % 31, n, n from ${numbers}`.execute(database);
  // Refreshes the planner's statistics; right after a bulk insert it could otherwise choose its
  // plans by outdated estimates.
  await sql`analyze`.execute(database);
}

/** Measures a page in the middle of a library. */
async function measurePage(count: number): Promise<number> {
  const postgres = startPostgres();
  const database = await openDatabase(postgres.address);
  try {
    await fillLibrary(database, count);
    const backend = createBackend(database, "sievelab", () => {});
    // The third member moves with the size, 500 for 1,000 entries and 50,000 for 100,000.
    const cursor = encodeURIComponent(JSON.stringify([0.5, 40, count / 2, "000000"]));
    return await measure(async () => {
      const page = await backend.request(`/api/library?cursor=${cursor}`);
      // Reading the body belongs to the measured time, and a short page must not pass for a fast
      // one.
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
  // All nine rounds open the same folder, so the median tells of opening it again, not of the very
  // first time.
  const first = await measure(async () => {
    const backend = await openOwnBackend(folder, "sievelab");
    await ask(backend);
    await backend.close();
  }, 9);
  // Opened outside the measured work, so that `later` holds nothing but the request.
  const backend = await openOwnBackend(folder, "sievelab");
  const later = await measure(() => ask(backend));
  await backend.close();
  rmSync(folder, { recursive: true });
  return { first, later };
}

/** How many requests a second a team's server must bear, and for how many seconds they come. */
const REQUEST_RATE = 500;
const REQUEST_SECONDS = 4;

/** Asks for saved workspaces over the network, at a steady rate whether answers come or not. */
async function measureWorkspaces(): Promise<{ seconds: number; slowest: number }> {
  const postgres = startPostgres();
  const database = await openDatabase(postgres.address);
  await fillLibrary(database, 1000);
  const { fetch: answer } = createBackend(database, "sievelab", () => {});
  const server = serve({ fetch: answer, hostname: "127.0.0.1", port: 0 });
  // As many connections as a proxy in front keeps.
  const agent = new Agent({ keepAlive: true, maxSockets: 100 });
  try {
    // Port 0 lets the system choose a free port, which is known only once the server listens.
    await once(server, "listening");
    const { port } = server.address() as AddressInfo;
    const count = REQUEST_RATE * REQUEST_SECONDS;
    const start = performance.now();
    // All 2,000 requests are planned from one start: number 250 is due after 500 ms. Time counts
    // from the planned moment, so waiting for one of the 100 connections counts too, and a server
    // that falls behind cannot hide it.
    const times = await Promise.all(
      Array.from({ length: count }, async (_, index) => {
        const planned = (1000 * index) / REQUEST_RATE;
        await setTimeout(planned);
        // Runs from "000001" to "001000", the rows that `fillLibrary` made, and then begins again.
        const fragment = String((index % 1000) + 1).padStart(6, "0");
        const path = `/api/workspace/${fragment}/1`;
        const [response] = await once(get({ agent, host: "127.0.0.1", port, path }), "response");
        // The agent can use a connection again only when the body has been read to its end.
        await text(response);
        if (response.statusCode !== 200) throw new Error(`${path}: ${response.statusCode}`);
        return performance.now() - start - planned;
      }),
    );
    const seconds = (performance.now() - start) / 1000;
    // Of 2,000 sorted times this is index 1980, so 19 may be slower still.
    return { seconds, slowest: times.sort((a, b) => a - b)[Math.floor(0.99 * count)]! };
  } finally {
    // The kept connections go first, since the server cannot finish closing while they are open.
    agent.destroy();
    server.close();
    await database.destroy();
    postgres.stop();
  }
}

const inMilliseconds = (time: number) => `${time.toFixed(1)} ms`;

export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  // Awaited in turn: two measurements at once would slow each other down.
  const [small, large] = [await measurePage(1000), await measurePage(100_000)];
  const { first, later } = await measureOwnServer();
  const { seconds, slowest } = await measureWorkspaces();
  return [
    {
      name: `answering ${REQUEST_RATE} requests a second for saved workspaces, to sending them`,
      ratio: seconds / REQUEST_SECONDS,
      note: `no error, 99 of 100 within ${inMilliseconds(slowest)}`,
    },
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
