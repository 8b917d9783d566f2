import { createHash } from "node:crypto";
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { CompilerPool } from "./compiler-pool.ts";
import { cacheFolder, readPackageVersions, writeWhole } from "./folders.ts";
import type { SourceFiles } from "./source-files.ts";

/** The npm package with the compiler; every kept object and product depends on its version. */
export const COMPILER = "@yowasp/clang";

/** The parts of one WebAssembly module. */
export interface ModuleParts {
  /** Every source and header, by the path that `units` and `#include` name. */
  files: SourceFiles;
  /** The files to compile: `.c` as C, all others as C++. No unit may include another one. */
  units: (string | { file: string; flags: string[] })[];
  /** Compiler flags of all units, for example `-O2` and definitions. */
  flags: string[];
  /** Functions to export beside those that the sources mark with `export_name`. */
  exports?: string[];
  /** Further linker flags. */
  linkFlags?: string[];
}

/**
 * The libraries' own limits on nesting assume a native stack, so ours is larger than the linker's
 * 64 KB; it comes first in memory, so that an overflow traps and does not run into the heap.
 */
const LINK_FLAGS = ["-mexec-model=reactor", "-Wl,--stack-first,-z,stack-size=1048576,--strip-all"];

/** Compiles all units side by side and links them. Objects are kept by the hash of what made them. */
export async function compileModule(
  compiler: CompilerPool,
  { files, units, flags, exports = [], linkFlags = [] }: ModuleParts,
): Promise<Uint8Array> {
  const jobs = units.map((unit) => (typeof unit === "string" ? { file: unit, flags: [] } : unit));
  const headers = { ...files };
  for (const { file } of jobs) delete headers[file];
  const headersHash = hash([readPackageVersions()[COMPILER], headers]);

  const objects = await Promise.all(
    jobs.map(async (unit) => {
      const source = files[unit.file];
      if (source === undefined) throw new Error(`There is no source file ${unit.file}`);
      const args = [...flags, ...unit.flags, "-c", unit.file, "-o", "unit.o"];
      const kept = join(cacheFolder, "objects", `${hash([headersHash, source, args])}.o`);
      if (existsSync(kept)) return readFileSync(kept);
      const object = await compiler.run({
        command: unit.file.endsWith(".c") ? "clang" : "clang++",
        args,
        files: { ...headers, [unit.file]: source },
        output: "unit.o",
      });
      writeWhole(kept, object);
      return object;
    }),
  );

  const objectFiles = Object.fromEntries(objects.map((object, index) => [`${index}.o`, object]));
  return compiler.run({
    command: jobs.every((unit) => unit.file.endsWith(".c")) ? "clang" : "clang++",
    args: [
      ...LINK_FLAGS,
      ...Object.keys(objectFiles),
      ...exports.map((name) => `-Wl,--export=${name}`),
      ...linkFlags,
      "-o",
      "module.wasm",
    ],
    files: objectFiles,
    output: "module.wasm",
  });
}

function hash(value: unknown): string {
  return createHash("sha256").update(JSON.stringify(value)).digest("hex").slice(0, 32);
}
