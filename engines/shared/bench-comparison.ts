import { execFile, execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, mkdirSync, mkdtempSync, readFileSync, renameSync, rmSync } from "node:fs";
import { join } from "node:path";
import { promisify } from "node:util";
import { cacheFolder, distFolder, writeWhole } from "../build/folders.ts";
import { readSources, type SourceFiles } from "../build/source-files.ts";

/** Everyday patterns that PCRE, Go and POSIX read alike. */
const PATTERNS = {
  words: "[a-z0-9]+",
  "dates with three groups": "([0-9]{4})-([0-9]{2})-([0-9]{2})",
  "mail addresses": "[a-z]+@[a-z]+\\.com",
  alternatives: "fox|dogs|cat",
  quotations: '"[^"]*"',
};

const TEXT =
  'The quick brown fox jumps over 12 lazy dogs, on 2024-05-17; mail me@home.com or say "hello"! ';
const REPEAT = Math.ceil(2 ** 20 / TEXT.length);
const ROUNDS = 15;

/** How gcc makes the native program: `units` are among `files` and those of this folder. */
export interface NativeBuild {
  name: string;
  files: SourceFiles;
  units: string[];
  flags: string[];
}

/** What every module exports that a benchmark calls. */
export interface BenchModule {
  memory: WebAssembly.Memory;
  _initialize(): void;
  malloc(bytes: number): number;
}

/** Loads the built module for a benchmark; the pages' own way to it lies in another package. */
export function loadBenchModule<Module extends BenchModule>(file: string): Module {
  const program = new WebAssembly.Module(readFileSync(join(distFolder, file)));
  const noSystemCalls = new Proxy({}, { get: () => () => 52 });
  const imports = { wasi_snapshot_preview1: noSystemCalls };
  const module = new WebAssembly.Instance(program, imports).exports as unknown as Module;
  module._initialize();
  return module;
}

/** Copies an ASCII text into a module, with one byte or two for each character and a zero behind it. */
export function copyText(module: BenchModule, text: string, bytesPerUnit: 1 | 2 = 1): number {
  const address = module.malloc((text.length + 1) * bytesPerUnit);
  const Units = bytesPerUnit === 1 ? Uint8Array : Uint16Array;
  const units = new Units(module.memory.buffer, address, text.length + 1);
  for (let index = 0; index < text.length; index++) units[index] = text.charCodeAt(index);
  units[text.length] = 0;
  return address;
}

/**
 * Runs the patterns over a megabyte in the module and in the native program: the ratio is our time by
 * the native one. `prepare` answers a function that finds all matches and answers their number.
 */
export async function compareWithNative(
  build: NativeBuild,
  prepare: (pattern: string, text: string) => () => number,
): Promise<{ name: string; ratio: number; note: string }[]> {
  const program = await buildNative(build);
  return Object.entries(PATTERNS).map(([title, pattern]) => {
    const findAll = prepare(pattern, TEXT.repeat(REPEAT));
    // In turns, so that a busy moment of the machine hits both.
    const turns = [0, 1, 2].map(() => ({
      native: runNative(program, pattern),
      ours: runModule(findAll),
    }));
    if (turns.some(({ native, ours }) => native.matches !== ours.matches)) {
      throw new Error(`${build.name}, ${title}: the module and the native build differ in matches`);
    }
    const nativeTime = Math.min(...turns.map((turn) => turn.native.time));
    const ourTime = Math.min(...turns.map((turn) => turn.ours.time));
    return {
      name: `${build.name}: ${title}`,
      ratio: ourTime / nativeTime,
      note: "time of our module by that of a native build",
    };
  });
}

/** The number of matches, and the milliseconds of the quickest round. */
interface Measurement {
  matches: number;
  time: number;
}

function runModule(findAll: () => number): Measurement {
  let best: Measurement = { matches: 0, time: Number.POSITIVE_INFINITY };
  for (let round = 0; round < ROUNDS; round++) {
    const start = performance.now();
    const matches = findAll();
    const time = performance.now() - start;
    if (time < best.time) best = { matches, time };
  }
  return best;
}

function runNative(program: string, pattern: string): Measurement {
  const output = execFileSync(program, [pattern, TEXT, String(REPEAT), String(ROUNDS)]).toString();
  const [matches = 0, time = 0] = output.split(" ").map(Number);
  return { matches, time };
}

/** Compiles the program once for each state of its sources. */
async function buildNative({ name, files, units, flags }: NativeBuild): Promise<string> {
  const all = { ...files, ...readSources(import.meta.dirname) };
  const hash = createHash("sha256")
    .update(JSON.stringify([all, units, flags]))
    .digest("hex");
  const program = join(cacheFolder, "bench", `${name}-${hash.slice(0, 16)}`);
  if (existsSync(program)) return program;

  mkdirSync(join(cacheFolder, "bench"), { recursive: true });
  const folder = mkdtempSync(join(cacheFolder, "bench/building-"));
  try {
    for (const [path, text] of Object.entries(all)) writeWhole(join(folder, path), text);
    const gcc = (args: string[]) => promisify(execFile)("g++", args, { cwd: folder });
    const objects = units.map((_, index) => `${index}.o`);
    await Promise.all(
      units.map((unit, index) => {
        const language = unit.endsWith(".c") ? "c" : "c++";
        return gcc([...flags, "-w", "-x", language, "-c", unit, "-o", objects[index]!]);
      }),
    );
    await gcc(["-o", "program", ...objects]);
    renameSync(join(folder, "program"), program);
  } finally {
    rmSync(folder, { recursive: true });
  }
  return program;
}
