import type { RegexFlavor } from "@sievelab/regex-parser";
import type { RegexData } from "@sievelab/schemas";
import { getAvailableFlags, getDelimiterPair, getFlavorInfo } from "../engines/index.ts";
import { type CodePattern, isPosix, readCodePattern } from "./code-patterns.ts";

/** A pattern out of source code, as it stands in the editor. */
export interface RegexPaste {
  regex: string;
  delimiter: string;
  flags: string;
  /** It was a substitution, written like those of line editors: s/pattern/replacement/. */
  isSub: boolean;
  /** The replacement; empty unless `isSub`. */
  substText: string;
  /** What stood around it may have been part of the pattern. */
  isGuess: boolean;
}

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
function fitToDelimiter(regex: string, flavor: RegexFlavor, delimiter: string): string {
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

function findFreeDelimiter(regex: string, flavor: RegexFlavor, first: string): string | undefined {
  const { delimiters } = getFlavorInfo(flavor);
  const isFree = (delimiter: string) => !regex.includes(getDelimiterPair(flavor, delimiter)[1]);
  return [first, ...delimiters].find(isFree);
}

/**
 * Takes a pattern out of the code around it: delimiters, quotes of any language, a call. Null when the text
 * is a mere pattern. `present` is what stands around the pattern that it replaces.
 */
export function readRegexLiteral(
  text: string,
  present: Pick<RegexData, "flavor" | "flags" | "delimiter">,
): RegexPaste | null {
  const found = readCodePattern(text, present.flavor);
  if (!found) return null;
  const { substText, isGuess } = found;
  return {
    ...placePattern(found, present),
    flags: joinFlags(found, present),
    isSub: substText !== undefined,
    substText: substText ?? "",
    isGuess,
  };
}

function placePattern(
  { regex, delimiter, isString }: CodePattern,
  { flavor, delimiter: present }: Pick<RegexData, "flavor" | "delimiter">,
): Pick<RegexPaste, "regex" | "delimiter"> {
  const isOwn = getFlavorInfo(flavor).delimiters.includes(delimiter);
  if (!isString && isOwn) {
    // What stood between delimiters of the flavour is right there already. In JavaScript they are the
    // present ones nearly always, and else kinds of strings, whose choice is not the pattern's.
    return flavor === "javascript" && delimiter !== present
      ? { regex: fitToDelimiter(regex, flavor, present), delimiter: present }
      : { regex, delimiter };
  }
  const canChange = flavor === "rust" || flavor === "python";
  const chosen =
    canChange && regex.includes(getDelimiterPair(flavor, present)[1])
      ? (findFreeDelimiter(regex, flavor, isOwn ? delimiter : present) ?? present)
      : present;
  return { regex: fitToDelimiter(regex, flavor, chosen), delimiter: chosen };
}

/** The flags that the code names, with the present ones that it has no word for. */
function joinFlags(
  { regex, flags, keepsFlags }: CodePattern,
  { flavor, flags: present }: Pick<RegexData, "flavor" | "flags">,
): string {
  if (keepsFlags === "none") return flags;
  const kept = keepsFlags === "global" ? present.replace(/[^g]/g, "") : present;
  // Free-spacing mode goes with the layout: it would take the blanks out of a plain text.
  const isLaidOut = regex.trim().includes("\n");
  const spacing = isLaidOut || !/[\s#]/.test(regex) ? kept : kept.replace("x", "");
  const all = new Set(spacing + flags + (isLaidOut && keepsFlags === "all" ? "x" : ""));
  return [...all].filter((flag) => getAvailableFlags(flavor).has(flag)).join("");
}
