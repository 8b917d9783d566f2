// `npm run ways -- ['private workspace.* × Ctrl.S'] [--windows 8]`: tries every way by which a text can
// reach somebody else, and says which ones the window keeps quiet about.
//
// It brings the team's edition into each state, with a secret word in the test text, and does there what
// one can do with a text, as a hasty person would: always with the answer that shows it to most people.
// After every key and click it asks the server as a stranger and as a colleague, and looks at all that a
// language model was sent. Who can read the word now must have been named on the screen before. A regular
// expression picks pairs by their names. What fails leaves a picture in .cache/ways.
import { mkdirSync } from "node:fs";
import { availableParallelism } from "node:os";
import { join } from "node:path";
import { parseArgs } from "node:util";
import { root } from "../../scripts/run-step.mjs";
import { setUp } from "../../scripts/set-up.mjs";
import { actions, NOT_OFFERED } from "./actions.ts";
import { Attempt, SECRET } from "./attempt.ts";
import { Seat } from "./seat.ts";
import { states } from "./states.ts";
import { Team } from "./team.ts";

const { values: settings, positionals } = parseArgs({
  allowPositionals: true,
  options: { windows: { type: "string", default: `${availableParallelism()}` } },
});
if (!(await setUp({ program: "team-window" }))) process.exit(1);

const wanted = new RegExp(positionals[0] ?? "");
const pictures = join(root, ".cache/ways");
mkdirSync(pictures, { recursive: true });

/** What came of a pair: the attempt, or why there was none; null where the window does not offer it. */
type Result = Attempt | string | null;
const results = new Map<string, Result>();
const nameOf = (state: string, action: string) => `${state} × ${action}`;
const isWanted = (state: string) => (action: string) =>
  wanted.test(nameOf(state, action)) && actions[action]?.states?.test(state) !== false;
const rows = Object.keys(states).filter((state) => Object.keys(actions).some(isWanted(state)));
const columns = Object.keys(actions).filter((action) => rows.some((row) => isWanted(row)(action)));
const width = Math.max(...rows.map((state) => state.length));

console.log(`-: nobody else can read it; said: somebody can, as the window said before

${"".padEnd(width)}  ${columns.join("  ")}`);
// Those at the end take longest.
const waiting = [...rows];
await Promise.all(Array.from({ length: Number(settings.windows) }, work));
process.exit(summarize() ? 0 : 1);

async function work(): Promise<void> {
  if (!waiting.length) return;
  let seat = await sitDown();
  for (let state = waiting.pop(); state; state = waiting.pop()) {
    for (const action of columns.filter(isWanted(state))) {
      const name = nameOf(state, action);
      const original = results.get(nameOf(state, actions[action]?.variantOf ?? ""));
      if (original instanceof Attempt && !original.wasAsked) {
        results.set(name, original);
        continue;
      }
      // What the attempt before has left may be in the way.
      for (let tries = 0; tries < 2; tries++) {
        const result = await tryPair(seat, state, action);
        results.set(name, result);
        if (typeof result !== "string") break;
        await seat.takePicture(join(pictures, `${name}.png`)).catch(() => {});
        await seat.close();
        seat = await sitDown();
      }
    }
    const cells = columns.map((action) =>
      describe(results.get(nameOf(state, action))).padEnd(action.length),
    );
    console.log(`${state.padEnd(width)}  ${cells.join("  ")}`.trimEnd());
    for (const action of columns) complain(nameOf(state, action));
  }
  await seat.close();
}

async function sitDown(): Promise<Seat> {
  const team = new Team();
  await team.start();
  const seat = new Seat(team);
  await seat.open();
  return seat;
}

async function tryPair(seat: Seat, state: string, action: string): Promise<Result> {
  const attempt = new Attempt(seat, `${SECRET}${results.size}x`);
  try {
    await seat.clear();
    await states[state]?.(seat, attempt.secret);
    await attempt.begin("type", () => seat.write(attempt.secret));
    const outcome = await actions[action]?.act(attempt);
    return outcome === NOT_OFFERED && !attempt.ways.length ? null : attempt;
  } catch (error) {
    return String(error);
  }
}

function describe(result: Result | undefined): string {
  if (typeof result === "string") return "?";
  if (!result) return "";
  if (!result.ways.length) return "-";
  return result.ways.every(({ isAnnounced }) => isAnnounced) ? "said" : "SILENT";
}

const withoutPort = (words: string) => words.replace(/127\.0\.0\.1:\d+/g, "HOST") || "nothing";

/** Tells each way of which the window said nothing, and why there was no attempt. */
function complain(name: string): void {
  const result = results.get(name);
  if (typeof result === "string") console.log(`  ? ${name}: ${result}`);
  if (!(result instanceof Attempt)) return;
  for (const { reader, steps, words } of result.ways.filter(({ isAnnounced }) => !isAnnounced)) {
    console.log(`  ✗ ${name}: ${steps.join(", ")}`);
    console.log(`    Then ${reader} can read it. Before, the screen said: ${withoutPort(words)}`);
  }
}

/** Tells what the window said of the other ways; false when it kept quiet about one, or one is not known. */
function summarize(): boolean {
  const said = new Map<string, string[]>();
  let isSound = true;
  for (const [name, result] of results) {
    if (typeof result === "string") isSound = false;
    if (!(result instanceof Attempt)) continue;
    for (const { reader, words, isAnnounced } of result.ways) {
      const key = `${reader}: ${withoutPort(words)}`;
      if (isAnnounced) said.set(key, [...(said.get(key) ?? []), name]);
      else isSound = false;
    }
  }
  console.log("\nWhere somebody can read it, the window said before to");
  for (const [sentence, names] of said) console.log(`  ${sentence}\n    (${names.join("; ")})`);
  return isSound;
}
