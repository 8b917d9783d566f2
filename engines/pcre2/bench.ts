import { execFile, execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { promisify } from "node:util";
import { provideArchives, unpackArchive } from "../build/archives.ts";
import { cacheFolder, distFolder } from "../build/folders.ts";
import { readSources } from "../build/source-files.ts";
import { LIBRARY_FLAGS, LIBRARY_UNITS, readLibrary, recipe } from "./recipe.ts";

interface Case {
  name: string;
  /** Pattern and text are ASCII. */
  pattern: string;
  text: string;
  repeat: number;
  options: number;
  /** How often a round runs the pattern over the text. */
  runs: number;
  /** Each run compiles the pattern anew, as after a keystroke in it. */
  compiles: boolean;
}

const UTF_AND_UCP = 0x000a0000;
const once = { options: 0, runs: 1, compiles: false };

const CASES: Case[] = [
  { ...once, name: "300,000 words", pattern: "\\w+", text: "foo 12 bar 34 ", repeat: 75_000 },
  {
    ...once,
    name: "100,000 dates with three groups",
    pattern: "(\\d{4})-(\\d\\d)-(\\d\\d)",
    text: "on 2024-05-17; ",
    repeat: 100_000,
  },
  {
    ...once,
    name: "100,000 dates in Unicode mode",
    pattern: "(\\d{4})-(\\d\\d)-(\\d\\d)",
    text: "on 2024-05-17; ",
    repeat: 100_000,
    options: UTF_AND_UCP,
  },
  { ...once, name: "backtracking", pattern: "(a+)+b", text: "aaaaaaaaaaaaaaaacb", repeat: 1 },
  {
    name: "keystrokes over a short text",
    pattern: "(\\w+)@(\\w+)\\.com",
    text: "write to me@home.com or you@there.com today, please. ",
    repeat: 4,
    options: 0,
    runs: 200,
    compiles: true,
  },
];

const ROUNDS = 15;

/** Compares the module with the same sources compiled by gcc: the ratio is our time by the native one. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const native = await buildNative();
  const module = await loadModule();
  return CASES.map((it) => {
    // In turns, so that a busy moment of the machine hits both.
    const turns = [0, 1, 2].map(() => ({
      native: runNative(native, it),
      ours: runModule(module, it),
    }));
    if (turns.some(({ native, ours }) => native.matches !== ours.matches)) {
      throw new Error(`PCRE2, ${it.name}: the module and the native build differ in their matches`);
    }
    const nativeTime = Math.min(...turns.map((turn) => turn.native.time));
    const ourTime = Math.min(...turns.map((turn) => turn.ours.time));
    return {
      name: `PCRE2: ${it.name}`,
      ratio: ourTime / nativeTime,
      note: "time of our module by that of a native build",
    };
  });
}

/** The number of matches in a round, and the milliseconds of the quickest one. */
interface Measurement {
  matches: number;
  time: number;
}

function runNative(program: string, it: Case): Measurement {
  const numbers = [it.repeat, it.options, ROUNDS, it.runs, it.compiles ? 1 : 0];
  const output = execFileSync(program, [it.pattern, it.text, ...numbers.map(String)]).toString();
  const [matches = 0, time = 0] = output.split(" ").map(Number);
  return { matches, time };
}

/** Compiles the library with gcc once for each state of the sources. */
async function buildNative(): Promise<string> {
  await provideArchives(recipe.archives, (step) => console.log(`pcre2: ${step}`));
  const files = {
    ...readLibrary(unpackArchive(recipe.archives[0]!)),
    ...readSources(join(import.meta.dirname, "../shared")),
    ...readSources(import.meta.dirname),
  };
  const hash = createHash("sha256")
    .update(JSON.stringify([files, LIBRARY_FLAGS]))
    .digest("hex");
  const program = join(cacheFolder, "bench", `pcre2-${hash.slice(0, 16)}`);
  if (existsSync(program)) return program;

  mkdirSync(join(cacheFolder, "bench"), { recursive: true });
  const folder = mkdtempSync(join(cacheFolder, "bench/building-"));
  try {
    for (const [path, text] of Object.entries(files)) writeFileSync(join(folder, path), text);
    const gcc = (args: string[]) => promisify(execFile)("gcc", args, { cwd: folder });
    const units = [...LIBRARY_UNITS, "glue.c", "bench-native.c"];
    await Promise.all(units.map((unit) => gcc([...LIBRARY_FLAGS, "-c", unit])));
    await gcc(["-o", "program", ...units.map((unit) => unit.replace(/\.c$/, ".o"))]);
    renameSync(join(folder, "program"), program);
  } finally {
    rmSync(folder, { recursive: true });
  }
  return program;
}

/** The module's functions that a run needs; the pages' own way to it lies in another package. */
interface Module {
  memory: WebAssembly.Memory;
  _initialize(): void;
  malloc(bytes: number): number;
  pcre2_compile_16(...words: number[]): number;
  pcre2_code_free_16(code: number): void;
  pcre2_match_data_create_from_pattern_16(code: number, context: number): number;
  pcre2_match_data_free_16(data: number): void;
  SVLB_PCRE2_MatchAll(...words: number[]): number;
}

async function loadModule(): Promise<Module> {
  const program = readFileSync(join(distFolder, "pcre2lib.wasm"));
  const { instance } = await WebAssembly.instantiate(program, { env: { debug_event: () => 0 } });
  const module = instance.exports as unknown as Module;
  module._initialize();
  return module;
}

function runModule(module: Module, it: Case): Measurement {
  const copy = (text: string) => {
    const address = module.malloc(2 * text.length);
    const units = new Uint16Array(module.memory.buffer, address, text.length);
    for (let index = 0; index < text.length; index++) units[index] = text.charCodeAt(index);
    return address;
  };
  const pattern = copy(it.pattern);
  const text = it.text.repeat(it.repeat);
  const subject = copy(text);
  const error = module.malloc(8);

  let code = 0;
  let data = 0;
  let best = { matches: 0, time: Number.POSITIVE_INFINITY };
  for (let round = 0; round < ROUNDS; round++) {
    const start = performance.now();
    let matches = 0;
    for (let run = 0; run < it.runs; run++) {
      if (code === 0 || it.compiles) {
        module.pcre2_match_data_free_16(data);
        module.pcre2_code_free_16(code);
        const length = it.pattern.length;
        code = module.pcre2_compile_16(pattern, length, it.options, error, error + 4, 0);
        data = module.pcre2_match_data_create_from_pattern_16(code, 0);
      }
      matches += module.SVLB_PCRE2_MatchAll(code, subject, text.length, data, 0, 1, 0);
    }
    const time = performance.now() - start;
    if (time < best.time) best = { matches, time };
  }
  return best;
}
