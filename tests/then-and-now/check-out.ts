import { execFileSync } from "node:child_process";
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
} from "node:fs";
import { join } from "node:path";
import { root } from "../../scripts/run-step.mjs";

/** Lays the project out in an empty folder as it was at a commit, but with what stands beside this file. */
export function checkOut(commit: string, folder: string): void {
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(folder, { recursive: true });
  const archive = execFileSync("git", ["archive", commit], { cwd: root, maxBuffer: 1e9 });
  execFileSync("tar", ["-x", "-C", folder], { input: archive });
  const tools = "tests/then-and-now";
  cpSync(join(root, tools), join(folder, tools), { recursive: true });

  // The project's own packages come from the same commit; all others are found further up.
  mkdirSync(join(folder, "node_modules/@sievelab"), { recursive: true });
  for (const group of ["packages", "apps", "."]) {
    for (const name of readdirSync(join(folder, group))) {
      const file = join(folder, group, name, "package.json");
      if (!existsSync(file)) continue;
      const { name: packageName } = JSON.parse(readFileSync(file, "utf8"));
      symlinkSync(join(folder, group, name), join(folder, "node_modules", packageName));
    }
  }
}
