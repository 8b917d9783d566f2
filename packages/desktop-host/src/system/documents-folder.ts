import { readFileSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";

/** Where the desktop expects the user's documents, whatever the folder is called; else his home. */
export function findDocumentsFolder(): string {
  const home = homedir();
  const settings = join(process.env.XDG_CONFIG_HOME || join(home, ".config"), "user-dirs.dirs");
  try {
    const line = /^XDG_DOCUMENTS_DIR="(.+)"$/m.exec(readFileSync(settings, "utf8"));
    return line?.[1]?.replace("$HOME", home) ?? home;
  } catch {
    return home;
  }
}
