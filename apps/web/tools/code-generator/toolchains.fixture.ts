import { execFile, spawnSync } from "node:child_process";
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { promisify } from "node:util";
import { afterAll } from "vitest";
import type { CodeLanguageKey } from "./code-language-names.ts";

interface Toolchain {
  /** What must be there for it to run; a machine without it leaves the language out. */
  needs: readonly string[];
  /** Files beside the program. */
  files?: Record<string, string>;
  /** Where the program is written, when the language cares. */
  path?: string;
  /** Run one after another in the program's folder; `$` stands for the program. */
  commands: readonly (readonly string[])[];
}

const boostLibraries = ["-lboost_regex", "-licui18n", "-licuuc", "-licudata"];

const cargoFiles = {
  "Cargo.toml": `[package]
name = "example"
version = "0.1.0"
edition = "2021"

[dependencies]
regex = "1"
`,
  // Debian's crates, without a network.
  ".cargo/config.toml": `[source.crates-io]
replace-with = "debian"

[source.debian]
directory = "/usr/share/cargo/registry"
`,
};

/** What Rust's programs share, so that the libraries are compiled once. */
const rustTarget = join(tmpdir(), `sievelab-rust-${process.pid}`);
afterAll(() => rmSync(rustTarget, { recursive: true, force: true }));

const rustFiles = ["cargo", "/usr/share/doc/librust-aho-corasick-dev"];

/** How the programs of each language are run that Debian has a compiler or interpreter for. */
export const programToolchains: Partial<Record<CodeLanguageKey, Toolchain>> = {
  javascript: { needs: ["node"], commands: [["node", "$"]] },
  python: { needs: ["python3"], commands: [["python3", "$"]] },
  perl: { needs: ["perl"], commands: [["perl", "$"]] },
  ruby: { needs: ["ruby"], commands: [["ruby", "$"]] },
  php: { needs: ["php"], commands: [["php", "$"]] },
  java: { needs: ["javac"], commands: [["java", "$"]] },
  golang: { needs: ["go"], commands: [["go", "run", "$"]] },
  rust: {
    needs: rustFiles,
    files: cargoFiles,
    path: "src/main.rs",
    commands: [["cargo", "run", "--quiet", "--offline", "--target-dir", rustTarget]],
  },
  cpp: {
    needs: ["g++", "/usr/lib/x86_64-linux-gnu/libboost_regex.so", "/usr/include/unicode/utypes.h"],
    commands: [["g++", "-std=c++17", "$", "-o", "example", ...boostLibraries], ["./example"]],
  },
  cpp_std_regex: {
    needs: ["g++"],
    commands: [["g++", "-std=c++17", "$", "-o", "example"], ["./example"]],
  },
  grep: { needs: ["bash", "grep"], commands: [["bash", "$"]] },
  SED: { needs: ["bash", "sed"], commands: [["bash", "$"]] },
};

/** The same for the files of unit tests, as far as Debian brings the test framework. */
export const testToolchains: Partial<Record<CodeLanguageKey, Toolchain>> = {
  javascript: { needs: ["node"], commands: [["node", "--test", "$"]] },
  python: { needs: ["python3"], commands: [["python3", "-m", "unittest", "$"]] },
  perl: { needs: ["perl"], commands: [["perl", "$"]] },
  ruby: { needs: ["ruby"], commands: [["ruby", "$"]] },
  golang: {
    needs: ["go"],
    files: { "go.mod": "module example\n\ngo 1.19\n" },
    commands: [["go", "test"]],
  },
  rust: {
    needs: rustFiles,
    files: { ...cargoFiles, "src/lib.rs": "" },
    path: "tests/regex_test.rs",
    commands: [["cargo", "test", "--quiet", "--offline", "--target-dir", rustTarget]],
  },
  cpp: programToolchains.cpp!,
  cpp_std_regex: programToolchains.cpp_std_regex!,
};

export function isInstalled({ needs }: Toolchain): boolean {
  return needs.every((need) =>
    need.startsWith("/")
      ? existsSync(need)
      : spawnSync("sh", ["-c", `command -v ${need}`]).status === 0,
  );
}

const execute = promisify(execFile);

/** Runs a source text; a program that fails has its messages instead of its output. */
export async function runSource(
  { files = {}, path, commands }: Toolchain,
  filename: string,
  source: string,
): Promise<{ succeeded: boolean; output: string }> {
  const folder = mkdtempSync(join(tmpdir(), "sievelab-code-"));
  try {
    const program = path ?? filename;
    for (const [name, text] of Object.entries({ ...files, [program]: source })) {
      mkdirSync(dirname(join(folder, name)), { recursive: true });
      writeFileSync(join(folder, name), text);
    }
    let output = "";
    for (const [command = "", ...args] of commands) {
      const run = await execute(
        command,
        args.map((argument) => (argument === "$" ? program : argument)),
        { cwd: folder, maxBuffer: 1 << 28 },
      );
      output = run.stdout;
    }
    return { succeeded: true, output };
  } catch (error) {
    const { stderr, stdout } = error as { stderr: string; stdout: string };
    return { succeeded: false, output: stderr + stdout };
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}
