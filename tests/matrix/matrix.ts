// `npm run matrix -- ['tab menu × .*ctrl'] [--list] [--windows 2] [--minutes 60] [--patience 8]`: looks
// for what makes the window deaf.
//
// It brings the window into each state and does each thing there with a real keyboard and mouse. Then it
// asks: does a letter arrive without a click, after Escape has closed what lies in front? And does one
// arrive after a click into the pattern? A regular expression picks pairs by their names, `--list` only
// names them. `patience` is how long the window may take for anything, in seconds; a busy machine needs
// 20. A pair that fails is tried twice more. Needs what `tests/hands.mjs` needs, and zenity.
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { parseArgs } from "node:util";
import { setUp } from "../../scripts/set-up.mjs";
import { Desk } from "./desk.ts";
import { DEAF, tryPair } from "./keyboard.ts";
import { listPairs, type Pair } from "./pairs.ts";

const { values: settings, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    list: { type: "boolean" },
    windows: { type: "string", default: "2" },
    minutes: { type: "string", default: "10000" },
    patience: { type: "string", default: "8" },
  },
});
const pairs = listPairs(new RegExp(positionals[0] ?? ""));
if (settings.list) {
  for (const { name } of pairs) console.log(name);
  process.exit();
}
if (!(await setUp())) process.exit(1);

const end = Date.now() + Number(settings.minutes) * 60_000;
const again = new Set<Pair>();
const counts = { tried: 0, faults: 0, impossible: 0 };
const folder = mkdtempSync(join(tmpdir(), "sievelab-matrix-"));
const desks = Array.from(
  { length: Number(settings.windows) },
  (_, number) => new Desk(join(folder, String(number)), Number(settings.patience) * 1000),
);
for (const signal of ["SIGINT", "SIGTERM"]) process.once(signal, finish);
await Promise.all(desks.map(work));
finish();

async function work(desk: Desk): Promise<void> {
  await desk.start();
  for (let pair = pairs.shift(); pair && Date.now() < end; pair = pairs.shift()) {
    const results: string[] = [];
    try {
      do {
        const result = await tryPair(desk, pair);
        results.push(result);
        if (result.includes(DEAF)) await desk.start();
      } while (results[0] && results.length < 3);
    } catch (error) {
      await desk.start();
      // The pairs before may have left a flavour that cannot do it.
      if (!again.has(pair)) pairs.unshift(pair);
      else {
        counts.impossible++;
        console.log(`- ${pair.name}: ${error instanceof Error ? error.message : error}`);
      }
      again.add(pair);
      continue;
    }
    counts.tried++;
    const faults = results.filter(Boolean);
    if (faults.length) counts.faults++;
    const result = `${faults.length} of ${results.length}: ${[...new Set(faults)].join(" | ")}`;
    console.log(faults.length ? `✗ ${pair.name}: ${result}` : `✓ ${pair.name}`);
  }
}

function finish(): never {
  const { tried, faults, impossible } = counts;
  console.log(`${tried} pairs tried, ${faults} leave the window deaf, ${impossible} not to be had`);
  for (const desk of desks) desk.stop();
  rmSync(folder, { recursive: true, force: true, maxRetries: 20 });
  process.exit(faults ? 1 : 0);
}
