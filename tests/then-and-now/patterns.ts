import type { RegexFlavor } from "@sievelab/regex-parser";
import { readTestPatterns } from "../../packages/regex-converter/src/engine-comparison/test-patterns.ts";

export interface ComparedPattern {
  regex: string;
  flags: string;
  /** Whether it stands in a list as it is, and not with a slip. */
  isWhole: boolean;
}

const LONGEST_SLIP = 24;

const lists = ["everyday", "flavors"].map((name) => {
  const path = `../../packages/regex-converter/src/engine-comparison/patterns/${name}.txt`;
  return new URL(path, import.meta.url);
});

/** The converter's own lists, and what comes of everyday patterns by a slip. */
export function listPatterns(flavor: RegexFlavor): ComparedPattern[] {
  const patterns = new Map<string, ComparedPattern>();
  for (const { regex, flags, flavor: only } of readTestPatterns(lists)) {
    if (only && only !== flavor) continue;
    patterns.set(regex, { regex, flags, isWhole: true });
    for (const slip of only ? [] : listSlips(regex)) {
      if (slip.length > LONGEST_SLIP || patterns.has(slip)) continue;
      patterns.set(slip, { regex: slip, flags, isWhole: false });
    }
  }
  return [...patterns.values()];
}

/** The pattern with a sign forgotten, with a plus behind it that needed a backslash, and cut off there. */
function listSlips(regex: string): string[] {
  return [...regex.matchAll(/[()[\]{}?*+\\|:]/g)].flatMap(({ 0: sign, index }) => {
    const [before, behind] = [regex.slice(0, index), regex.slice(index + 1)];
    return [before + behind, `${before}${sign}+${behind}`, before + sign];
  });
}
