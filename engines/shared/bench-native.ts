import { execFile, execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, mkdirSync, mkdtempSync, readFileSync, renameSync, rmSync } from "node:fs";
import { join } from "node:path";
import { promisify } from "node:util";
import { cacheFolder, distFolder, writeWhole } from "../build/folders.ts";
import { readSources, type SourceFiles } from "../build/source-files.ts";
import {
  type Comparison,
  compareInTurns,
  type Measurement,
  measure,
  PATTERNS,
  REPEAT,
  ROUNDS,
  TEXT,
} from "./bench-comparison.ts";

const run = promisify(execFile);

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
  const noCalls = new Proxy({}, { get: () => () => 52 });
  const imports = { wasi_snapshot_preview1: noCalls, env: noCalls };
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
 * Runs the patterns over a megabyte in the module and in the native program. `prepare` answers a
 * function that finds all matches and answers their number.
 */
export async function compareWithNative(
  build: NativeBuild,
  prepare: (pattern: string, text: string) => () => number,
  patterns: Record<string, string> = PATTERNS,
): Promise<Comparison[]> {
  const program = await buildNative(build);
  const runs = Object.values(patterns).map((pattern) => prepare(pattern, TEXT.repeat(REPEAT)));
  return compareInTurns(
    Object.keys(patterns),
    { name: build.name, run: () => runs.map((findAll) => measure(findAll)) },
    {
      name: "a native build",
      run: () => Object.values(patterns).map((pattern) => runNative(pattern, program)),
    },
  );
}

/** Runs a program that takes the arguments, and answers in the way, that `bench-native.h` tells. */
export function runNative(pattern: string, command: string, ...before: string[]): Measurement {
  const args = [...before, pattern, TEXT, String(REPEAT), String(ROUNDS)];
  const output = execFileSync(command, args).toString();
  const [matches = 0, time = 0] = output.split(" ").map(Number);
  return { matches, time };
}

async function buildNative({ name, files, units, flags }: NativeBuild): Promise<string> {
  const all = { ...files, ...readSources(import.meta.dirname) };
  return buildOnce(name, [all, units, flags], async (folder) => {
    for (const [path, text] of Object.entries(all)) writeWhole(join(folder, path), text);
    const gcc = (args: string[]) => run("g++", args, { cwd: folder });
    const objects = units.map((_, index) => `${index}.o`);
    await Promise.all(
      units.map((unit, index) => {
        const language = unit.endsWith(".c") ? "c" : "c++";
        return gcc([...flags, "-w", "-x", language, "-c", unit, "-o", objects[index]!]);
      }),
    );
    await gcc(["-o", "program", ...objects]);
    return "program";
  });
}

/**
 * Answers the path of a native program, which is made once for each state of what it is made from:
 * `build` makes it in the folder that it gets, and answers where there.
 */
export async function buildOnce(
  name: string,
  madeFrom: unknown,
  build: (folder: string) => Promise<string>,
): Promise<string> {
  const hash = createHash("sha256").update(JSON.stringify(madeFrom)).digest("hex");
  const programs = join(cacheFolder, "bench");
  const program = join(programs, `${name}-${hash.slice(0, 16)}`);
  if (existsSync(program)) return program;

  mkdirSync(programs, { recursive: true });
  const folder = mkdtempSync(join(programs, "building-"));
  try {
    renameSync(join(folder, await build(folder)), program);
  } finally {
    rmSync(folder, { recursive: true });
  }
  return program;
}
