import { execFile, execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, mkdirSync, mkdtempSync, renameSync, rmSync } from "node:fs";
import { join } from "node:path";
import { promisify } from "node:util";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { provideArchives, unpackArchive } from "../build/archives.ts";
import type { EngineRecipe } from "../build/engine-recipe.ts";
import { cacheFolder, enginesFolder, writeWhole } from "../build/folders.ts";
import { readSources, type SourceFiles } from "../build/source-files.ts";
import type { Engine } from "../engine.ts";
import { match } from "../shared/test-runs.ts";
import {
  type Comparison,
  compareInTurns,
  type Measurement,
  measure,
  PATTERNS,
  REPEAT,
  ROUNDS,
  TEXT,
} from "./comparison.ts";

const run = promisify(execFile);

/** An engine, and what it is compared with. */
interface Contest {
  name: string;
  engine: Engine;
  flavor: RegexFlavor;
  flags?: string;
  /** Takes the arguments, and answers in the way, that `native.h` tells. */
  command: [program: string, ...before: string[]];
  rival?: string;
  patterns?: Record<string, string>;
}

/** Runs the patterns over a megabyte in the engine and in a native program. */
export function compareWithNative({
  name,
  engine,
  flavor,
  flags = "g",
  command,
  rival = "a native build",
  patterns = PATTERNS,
}: Contest): Comparison[] {
  const text = TEXT.repeat(REPEAT);
  const countMatches = (pattern: string) =>
    match(engine, [pattern, flags, text], { flavor }).packedMatchResult.matchGroupOffsets.length -
    1;
  const measureAll = (measureOne: (pattern: string) => Measurement) => () =>
    Object.values(patterns).map(measureOne);
  return compareInTurns(
    Object.keys(patterns),
    { name, run: measureAll((pattern) => measure(() => countMatches(pattern))) },
    { name: rival, run: measureAll((pattern) => runNative(pattern, command)) },
  );
}

function runNative(pattern: string, [program, ...before]: Contest["command"]): Measurement {
  const args = [...before, pattern, TEXT, String(REPEAT), String(ROUNDS)];
  const output = execFileSync(program, args).toString();
  const [matches = 0, time = 0] = output.split(" ").map(Number);
  return { matches, time };
}

/** How gcc makes the native program of a compiled engine. */
interface NativeBuild {
  /** The engine's folder in `engines/`, with `bench-native.c` or `bench-native.cpp`, the program itself. */
  engine: string;
  recipe: EngineRecipe;
  /** Reads the library's sources from its unpacked archive. */
  readLibrary(folder: string): SourceFiles;
  units: string[];
  flags: string[];
}

/** Answers the path of the program. */
export async function buildNative(build: NativeBuild): Promise<string> {
  const { engine, flags } = build;
  const archives = build.recipe.archives;
  await provideArchives(archives, (step) => console.log(`${engine}: ${step}`));
  const folder = join(enginesFolder, engine);
  const program = readSources(folder, { only: /^bench-native\.c(pp)?$/ });
  const units = [...build.units, ...Object.keys(program)];
  const files = {
    ...build.readLibrary(unpackArchive(archives[0]!)),
    ...readSources(join(folder, "source")),
    ...readSources(join(enginesFolder, "shared/source")),
    ...readSources(import.meta.dirname),
    ...program,
  };
  return buildOnce(engine, [files, units, flags], async (folder) => {
    for (const [path, text] of Object.entries(files)) writeWhole(join(folder, path), text);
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
