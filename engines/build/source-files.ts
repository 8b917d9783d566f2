import { readdirSync, readFileSync } from "node:fs";
import { join, relative, sep } from "node:path";

/** Source texts by their paths, with "/" between folders. */
export type SourceFiles = Record<string, string>;

const SOURCE = /\.(c|cc|cpp|h|hpp|hxx|inc|ipp)$/;

/**
 * Reads the C and C++ sources below a folder (or the files that `only` fits), keyed by `prefix` and
 * their path in it.
 */
export function readSources(
  folder: string,
  { prefix = "", only = SOURCE }: { prefix?: string; only?: RegExp } = {},
): SourceFiles {
  const files: SourceFiles = {};
  for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue;
    const file = join(entry.parentPath, entry.name);
    const path = relative(folder, file).split(sep).join("/");
    if (only.test(path)) files[prefix + path] = readFileSync(file, "utf8");
  }
  return files;
}

/**
 * Replaces a piece of a library's source. Stops the build unless the piece stands there exactly
 * `times` times, so that another version of the library is never changed in the wrong place.
 * A pattern's groups are `$1` and so on in the replacement; beside a text, `$` has no meaning.
 */
export function replaceExactly(
  text: string,
  purpose: string,
  anchor: string | RegExp,
  replacement: string,
  times = 1,
): string {
  const found =
    typeof anchor === "string"
      ? text.split(anchor).length - 1
      : [...text.matchAll(new RegExp(anchor, "g"))].length;
  if (found !== times) {
    throw new Error(`Source change "${purpose}": its place was found ${found} times, not ${times}`);
  }
  return typeof anchor === "string"
    ? text.replaceAll(anchor, () => replacement)
    : text.replace(new RegExp(anchor, "g"), replacement);
}
