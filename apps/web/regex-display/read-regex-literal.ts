import type { RegexData } from "@sievelab/schemas";
import { getAvailableFlags, getDelimiterPair, getFlavorInfo } from "../engines/index.ts";
import { type CodePattern, readCodePattern } from "./code-patterns.ts";
import { findFreeDelimiter, fitToDelimiter } from "./write-regex-literal.ts";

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
