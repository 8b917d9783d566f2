import { readdirSync } from "node:fs";
import { join } from "node:path";
import { root } from "./run-step.mjs";

const skipped = new Set(["node_modules", "dist", ".cache"]);

/** The paths of all files below a folder of the repository, without what is installed or built. */
export function listFiles(folder: string): string[] {
  return readdirSync(join(root, folder), { withFileTypes: true }).flatMap((entry) => {
    const path = `${folder}/${entry.name}`;
    if (skipped.has(entry.name)) return [];
    return entry.isDirectory() ? listFiles(path) : [path];
  });
}
