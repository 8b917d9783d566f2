import { readFileSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";

/** One of the folders that the desktop made for the user, in his language; his home when he has none. */
export function findUserFolder(kind: "DOCUMENTS" | "DOWNLOAD"): string {
  const home = homedir();
  const settings = join(process.env.XDG_CONFIG_HOME || join(home, ".config"), "user-dirs.dirs");
  try {
    const line = new RegExp(`^XDG_${kind}_DIR="(.+)"$`, "m").exec(readFileSync(settings, "utf8"));
    return line?.[1]?.replace("$HOME", home) ?? home;
  } catch {
    return home;
  }
}
