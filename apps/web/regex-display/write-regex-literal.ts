import type { RegexFlavor } from "@sievelab/regex-parser";
import type { RegexData } from "@sievelab/schemas";
import { getDelimiterPair, getFlavorInfo } from "../engines/index.ts";

export const isPosix = (flavor: RegexFlavor) => flavor === "posix_ere" || flavor === "posix_bre";

/** Writes a pattern as its language has it in code, from where `readRegexLiteral` reads the same again. */
export function writeRegexLiteral(data: RegexData): string {
  const { flavor, flags } = data;
  const delimiter = chooseWritableDelimiter(data);
  const [opening, closing] = getDelimiterPair(flavor, delimiter);
  const regex = fitToDelimiter(readFromDelimiter(data), flavor, delimiter);
  return opening + escapeForString(regex, flavor, closing) + closing + flags;
}

/** Raw strings of Rust and C# cannot hold everything, but others of the same language can. */
function chooseWritableDelimiter({ flavor, delimiter, regex }: RegexData): string {
  if (flavor === "rust") return findFreeDelimiter(regex, flavor, delimiter) ?? delimiter;
  return flavor === "dotnet" && /^"|"$|\n/.test(regex) ? '"' : delimiter;
}

/** Java's and JavaScript's strings are not raw, and a shell replaces some signs within double quotes. */
function escapeForString(regex: string, flavor: RegexFlavor, closing: string): string {
  if (isPosix(flavor)) return regex.replace(/\\(?=[\\"`$]|$)|["`]|\$(?=[\w{(])/g, "\\$&");
  if (flavor !== "java" && (flavor !== "javascript" || closing === "/")) return regex;
  return regex.replace(/\\/g, "\\\\").replaceAll(closing, `\\${closing}`).replaceAll("\n", "\\n");
}

/** The pattern as its engine gets it. */
function readFromDelimiter({ regex, flavor, delimiter }: Omit<RegexData, "flags">): string {
  return flavor === "dotnet" && delimiter === '"' ? regex.replaceAll('""', '"') : regex;
}

const posixParts = /\[\^?\]?(?:\[[:.=].*?[:.=]\]|[^\]])*\]|\\?./gs;

/** Where a delimiter within a class ends nothing, classes are one part. In POSIX they know no escapes. */
const partsWithFreeClasses: Partial<Record<RegexFlavor, RegExp>> = {
  javascript: /\[(?:\\.|[^\]\\])*\]|\\?./gs,
  posix_ere: posixParts,
  posix_bre: posixParts,
};

/** Writes a pattern so that it does not end early between its delimiters in the editor. */
export function fitToDelimiter(regex: string, flavor: RegexFlavor, delimiter: string): string {
  if (flavor === "rust") return regex;
  if (flavor === "golang") return regex.replaceAll("`", "\\x60");
  if (flavor === "dotnet" && delimiter === '"') return regex.replaceAll('"', '""');
  const parts = partsWithFreeClasses[flavor] ?? /\\?./gs;
  return regex.replace(parts, (part, index: number) => {
    const ends =
      part === delimiter[0] && (regex.startsWith(delimiter, index) || index === regex.length - 1);
    return ends ? `\\${part}` : part;
  });
}

/** One of the flavour's delimiters that does not end the pattern early. */
export function findFreeDelimiter(
  regex: string,
  flavor: RegexFlavor,
  first: string,
): string | undefined {
  const { delimiters } = getFlavorInfo(flavor);
  const isFree = (delimiter: string) => !regex.includes(getDelimiterPair(flavor, delimiter)[1]);
  return [first, ...delimiters].find(isFree);
}
