// `npm run walk -- [--minutes 5] [--seed 1] [--pace 40] [--from Substitution]`: uses the whole
// program as a hurried person would, by chance but repeatably, and says what broke.
//
// `pace` is the pause between two keys in milliseconds, `from` the mode to begin in. Each new fault is
// printed once, with the steps before it and a picture in .cache/walk. Several walks at once, each with
// a seed of its own, keep the machine busy: answers come late and in between, and then things break.
import { mkdirSync, rmSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { parseArgs } from "node:util";
import { root } from "../../scripts/run-step.mjs";
import { setUp } from "../../scripts/set-up.mjs";
import { createProfile, startApplication } from "../support/application.ts";
import { createChance } from "./chance.ts";
import { openMode, takeStep, type Walk } from "./steps.ts";

const { values: settings } = parseArgs({
  options: {
    minutes: { type: "string", default: "5" },
    seed: { type: "string", default: "1" },
    pace: { type: "string", default: "40" },
    from: { type: "string" },
  },
});
if (!(await setUp())) process.exit(1);

/** What the program says when it gave up. */
const apology =
  /.{0,60}(has stopped working|something went wrong|unexpected error|failed to load this).{0,160}/is;

const pictures = join(root, ".cache/walk", settings.seed);
rmSync(pictures, { recursive: true, force: true });
mkdirSync(pictures, { recursive: true });

const profile = createProfile();
const application = await startApplication(profile.folder);
const steps: string[] = [];
const walk: Walk = {
  application,
  editor: await application.getEditor(),
  chance: createChance(Number(settings.seed)),
  pace: Number(settings.pace),
  note: (step) => steps.push(step),
};
/** How often each fault was seen. */
const faults = new Map<string, number>();
let seenErrors = 0;

if (settings.from) await openMode(settings.from, walk);
const end = Date.now() + Number(settings.minutes) * 60_000;
while (Date.now() < end) {
  try {
    await expectWithin(60_000, goOn());
  } catch (error) {
    // The tab was closed while it was looked at.
    if (/detached|navigation|context was destroyed/.test(String(error))) continue;
    await report(`The program did not go on: ${error}`);
    await startAgain();
  }
  const { errors } = walk.application;
  for (; seenErrors < errors.length; seenErrors++) {
    await report(`Error in a page: ${errors[seenErrors]}`);
  }
}

console.log(`\n${steps.length} steps, ${faults.size} different faults`);
for (const [fault, count] of faults) console.log(`  ${count} × ${fault}`);
await walk.application.kill();
await profile.remove();
process.exit(faults.size === 0 ? 0 : 1);

async function goOn(): Promise<void> {
  walk.editor = await walk.application.getEditor();
  await takeStep(walk);
  const words = apology.exec(await walk.editor.locator("body").innerText())?.[0];
  if (!words) return;
  await report(`The page says: ${words.replace(/\n+/g, " | ")}`);
  walk.note("reload the page");
  await walk.editor.evaluate(() => location.reload());
}

async function startAgain(): Promise<void> {
  walk.note("killed, started again");
  await walk.application.kill();
  walk.application = await startApplication(profile.folder);
  seenErrors = 0;
}

async function report(fault: string): Promise<void> {
  const [firstLine = ""] = fault.split("\n");
  // Without what differs each time.
  const name = firstLine.replace(/https?:\S+|\d{3,}/g, "…").slice(0, 160);
  const count = (faults.get(name) ?? 0) + 1;
  faults.set(name, count);
  if (count > 1) return;
  const path = join(pictures, `${faults.size}.png`);
  // A program that hangs gives no picture.
  await walk.application.window.screenshot({ path, timeout: 10_000 }).catch(() => {});
  console.log(`\n✗ ${fault.slice(0, 1200)}`);
  console.log(`  picture ${path}, after:\n    ${steps.slice(-12).join("\n    ")}`);
}

/** Fails when an answer does not come within a limit in milliseconds. */
function expectWithin<Value>(limit: number, answer: Promise<Value>): Promise<Value> {
  const giveUp = async () => {
    await sleep(limit, null, { ref: false });
    throw new Error("no answer");
  };
  return Promise.race([answer, giveUp()]);
}
