/*
 * Times a text pipeline in the running application against a chain of shell commands that does the
 * same to the same log. The list of steps feeds both sides: its layers go into a workspace file
 * that the application opens, its commands into one bash script. In each round the commands run
 * first, then a switch of the first layer makes the pipeline run again while the page records its
 * frames. The medians become ratios to the commands, to a resting frame and to the memory before
 * the rounds.
 */
import { execFileSync } from "node:child_process";
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { PipelineLayer } from "@sievelab/schemas";
import { createProfile, startApplication } from "../../../tests/support/application.ts";
import { getMedian } from "../../../tests/support/key-times.ts";
import type { WithoutKey } from "../page/index.ts";

const ROUNDS = 5;
/** In milliseconds; by then the workers of a long text have ended. */
const REST = 12_000;
/** Of a window in which nothing happens, in milliseconds. */
const RESTING_FRAME = 1000 / 60;

/**
 * The DOM types of TypeScript do not know this method, which browsers offer only to pages that are
 * cross-origin isolated.
 */
declare global {
  interface Performance {
    measureUserAgentSpecificMemory(): Promise<{ bytes: number }>;
  }
}

/** An access log of about 10 MB. */
const log = Array.from({ length: 100_000 }, (_, index) => {
  const minute = String(Math.floor(index / 60) % 60).padStart(2, "0");
  const second = String(index % 60).padStart(2, "0");
  // The statuses come in the order 200, 502, 404, 304, a quarter of the lines each. The filter for
  // 304 thus removes 25,000 lines and leaves 75,000.
  const status = [200, 304, 404, 502][(index * 7) % 4];
  const agent = ["Mozilla/5.0 (X11; Linux x86_64)", "curl/8.5.0"][index % 2];
  // Order numbers repeat after 9973 lines and statuses after 4, so lines without address and time
  // repeat after 39,892. Less the quarter with 304, that makes 29,919 different lines, enough for
  // the last step to cut them to 25,000.
  const request = `GET /orders/${(index * 31) % 9973} HTTP/1.1`;
  return `10.0.${index % 13}.${index % 251} - - [10/Oct/2025:13:${minute}:${second} +0000] "${request}" ${status} 4321 "${agent}"\n`;
}).join("");

const common = { name: null, disabled: false } as const;
const regex = { ...common, type: "regex", flavor: "pcre2", flags: "gm", delimiter: "/" } as const;
const replace = { ...regex, operation: "replace", settings: {} } as const;
const filter = { ...regex, operation: "filter-lines" } as const;
const text = { ...common, type: "text" } as const;

/** Ten layers, each with the program that does the same. */
const steps: [layer: WithoutKey<PipelineLayer>, command: string][] = [
  [
    { ...replace, regex: "(\\d+\\.){3}\\d+", substitution: "host" },
    "sed -E 's/([0-9]+\\.){3}[0-9]+/host/g'",
  ],
  [{ ...replace, regex: "\\[[^\\]]*\\] ", substitution: "" }, "sed -E 's/\\[[^]]*\\] //g'"],
  [{ ...text, operation: "trim-lines", settings: {} }, "sed -E 's/^\\s+//; s/\\s+$//'"],
  [{ ...text, operation: "remove-empty-lines", settings: {} }, "sed '/^$/d'"],
  [{ ...filter, regex: '" 304 ', settings: { mode: "remove" } }, "grep -v '\" 304 '"],
  [{ ...filter, regex: "orders\\/\\d+ ", settings: { mode: "keep" } }, "grep -E 'orders/[0-9]+ '"],
  [{ ...text, operation: "case-transform", settings: { case: "lowercase" } }, "tr A-Z a-z"],
  [{ ...text, operation: "sort-lines", settings: { direction: "ascending" } }, "sort"],
  [{ ...text, operation: "unique-lines", settings: {} }, "uniq"],
  [
    { ...text, operation: "limit-lines", settings: { from: "first", count: 25_000 } },
    "head -n 25000",
  ],
];

/** Stands before the others: switched on and off, it has them all run again. */
const first: WithoutKey<PipelineLayer> = {
  ...text,
  name: "First",
  operation: "limit-lines",
  settings: { from: "first", count: 1_000_000 },
};

/** Compares a pipeline with the programs that people chain in a terminal, in turns. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const profile = createProfile();
  const logFile = join(profile.folder, "access.log");
  const workspaceFile = join(profile.folder, "log.svlb");
  writeFileSync(logFile, log);
  // Both files must be there before the start, as the application gets the workspace as a
  // parameter.
  writeFileSync(workspaceFile, createWorkspaceFile());
  const application = await startApplication(profile.folder, { parameters: [workspaceFile] });
  try {
    const editor = await application.getEditor();
    // The first run, made by opening the workspace, is not timed. It has to end before the memory
    // is measured, so that both measurements follow a finished run.
    await editor.getByText("Pipeline completed").waitFor();
    await editor.waitForTimeout(REST);
    const memoryBefore = await editor.evaluate(measureMemory);

    const runs: number[] = [];
    const frames: number[] = [];
    const commands: number[] = [];
    let lines = "";
    for (let round = 0; round < ROUNDS; round++) {
      const start = performance.now();
      // Blocks until the commands have ended, so they do not compete with the pipeline for the
      // processor.
      lines = runCommands(logFile);
      commands.push(performance.now() - start);
      // Not awaited yet: the page has to be listening before the click that starts the run. The
      // right click that opens the menu raises no click event, so the clock starts with the menu
      // item.
      const run = editor.evaluate(recordRun);
      await editor.getByRole("tab", { name: "First" }).click({ button: "right" });
      // The layer starts out enabled, so round 0 disables it, round 1 enables it, and so on. Its
      // limit of 1,000,000 exceeds the 100,000 lines, so the result is the same either way.
      await editor.getByRole("menuitem", { name: round % 2 ? "Enable" : "Disable" }).click();
      const { time, frames: runFrames } = await run;
      runs.push(time);
      frames.push(...runFrames);
    }
    // Makes sure that both sides did the same work: the last row of the trace, freed of its
    // thousands separators, must show the count from wc, such as "→ 25000".
    const last = editor.getByRole("table", { name: "Execution trace" }).getByRole("row").last();
    const counted = (await last.innerText()).replaceAll(",", "");
    if (!counted.includes(`→ ${lines}`)) throw new Error(`${lines} lines, but not in: ${counted}`);

    await editor.waitForTimeout(REST);
    const memory = await editor.evaluate(measureMemory);
    const [run, command] = [getMedian(runs), getMedian(commands)];
    const megabytes = (bytes: number) => `${(bytes / 1e6).toFixed(0)} MB`;
    // Less is better in all three. A median frame of 33.3 ms, for instance, gives a ratio of 2
    // against the resting 16.7 ms.
    return [
      {
        name: "a log of 10 MB through ten layers",
        ratio: run / command,
        note: `${run.toFixed(0)} ms; sed, grep, sort and uniq take ${command.toFixed(0)} ms`,
      },
      {
        name: "a frame of the window meanwhile",
        ratio: getMedian(frames) / RESTING_FRAME,
        note: `the longest one took ${Math.max(...frames).toFixed(0)} ms`,
      },
      {
        name: "the memory of the page afterwards",
        ratio: memory / memoryBefore,
        note: `${megabytes(memory)}, before ${megabytes(memoryBefore)}`,
      },
    ];
  } finally {
    // Ends the application before the folder with its open files is removed.
    await application.kill();
    await profile.remove();
  }
}

/** Gives the number of lines that are left. */
function runCommands(logFile: string): string {
  // The redirection stands before the first command and feeds it; only the commands after it are
  // joined by pipes. The status is that of wc, so it does not matter if head stops reading before
  // uniq has written everything.
  const commands = [`< '${logFile}'`, ...steps.map(([, command]) => command), "wc -l"];
  // Signs and not bytes, as in the layers.
  const env = { ...process.env, LC_ALL: "C.UTF-8" };
  const script = `${commands[0]} ${commands.slice(1).join(" | ")}`;
  return execFileSync("bash", ["-c", script], { env, encoding: "utf8" }).trim();
}

function createWorkspaceFile(): string {
  // The order has to match that of the commands, with the additional layer in front. Keys are
  // given here by position, so that layer is "layer-0".
  const layers = [first, ...steps.map(([layer]) => layer)];
  const workspace = {
    regex: "",
    flags: "gm",
    delimiter: "/",
    flavor: "pcre2",
    substString: "",
    extractionString: "",
    testStrings: [{ key: "text", name: null, value: null, disabled: false }],
    selectedTestStringKey: "text",
    persistedEditorMode: "text-pipeline",
    unitTests: [],
    pipeline: {
      initialInput: log,
      layers: layers.map((layer, index) => ({ key: `layer-${index}`, ...layer })),
      selectedLayerKey: null,
    },
  };
  return JSON.stringify({ format: "sievelab-workspace", version: 1, workspace });
}

/** Waits for a click that starts a run. Gives the time until all layers have run, and that of each frame. */
async function recordRun(): Promise<{ time: number; frames: number[] }> {
  const start = await new Promise<number>((resolve) => {
    // In the capture phase the time is taken before the handlers of the menu item itself run.
    const options = { capture: true, once: true };
    document.addEventListener("click", () => resolve(performance.now()), options);
  });
  const frames: number[] = [];
  // Right after the click the tabs can still show the success of the previous run. Only once one
  // of them has shown something else does success everywhere mean the end.
  let hasBegun = false;
  for (let last = start; ; ) {
    const now = await new Promise<number>((resolve) =>
      requestAnimationFrame(() => resolve(performance.now())),
    );
    frames.push(now - last);
    last = now;
    const tabs = [...document.querySelectorAll("[role=tab]")].slice(2);
    const isDone = tabs.every((tab) => tab.getAttribute("data-status") === "success");
    hasBegun ||= !isDone;
    if (hasBegun && isDone) return { time: now - start, frames };
  }
}

/** Of the page and its workers, in bytes, after what nobody needs has been cleared away. */
async function measureMemory(): Promise<number> {
  const { bytes } = await performance.measureUserAgentSpecificMemory();
  return bytes;
}
