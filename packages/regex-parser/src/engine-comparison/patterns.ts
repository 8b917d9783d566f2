import type { RegexFlavor } from "../frame/flavors.ts";
import dotnet from "./patterns/dotnet.txt?raw";
import golang from "./patterns/golang.txt?raw";
import java from "./patterns/java.txt?raw";
import javascript from "./patterns/javascript.txt?raw";
import pcre from "./patterns/pcre.txt?raw";
import pcre2 from "./patterns/pcre2.txt?raw";
import posixBre from "./patterns/posix-bre.txt?raw";
import posixEre from "./patterns/posix-ere.txt?raw";
import python from "./patterns/python.txt?raw";
import rust from "./patterns/rust.txt?raw";

/** Reads a list with an entry on each line; empty lines and those that begin with two slashes are none. */
export function readList(lines: string): string[] {
  return lines.split("\n").filter((line) => line !== "" && !line.startsWith("//"));
}

/** Patterns of every form that a flavour has, sound and faulty ones. */
export const patternsByFlavor: Readonly<Record<RegexFlavor, readonly string[]>> = {
  pcre2: readList(pcre2),
  pcre: [...readList(pcre2), ...readList(pcre)],
  javascript: readList(javascript),
  python: [
    ...readList(python),
    "a # b )\n c",
    "a # b \\\n )",
    "a\n* b\n(?#\n)+",
    "[\n# a]\n{2}",
    "\n (?i)a",
    "# c\n(?i)a",
  ],
  golang: readList(golang),
  java: readList(java),
  dotnet: readList(dotnet),
  rust: readList(rust),
  posix_ere: readList(posixEre),
  posix_bre: readList(posixBre),
};
