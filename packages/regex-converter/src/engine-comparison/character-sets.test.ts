/*
 * Checks, flavour by flavour, which sample characters a class matches. Each pattern is converted
 * to JavaScript in exact mode and tested on one character at a time, while the flavour's own
 * engine searches all characters joined into one string. The two sets are then compared by
 * position, and the differences are gathered so that a failure shows them together.
 */
import { getDelimiters, getFlavorFlags, parseRegex, REGEX_FLAVORS } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { convertRegex } from "../convert-regex.ts";
import { loadEngines } from "./engine-runs.ts";

const run = await loadEngines();

/** Blocks with letters, marks, digits, blanks and line ends of many kinds, old enough for every engine. */
const blocks = [
  [0x01, 0x24f],
  [0x300, 0x36f],
  [0x391, 0x3c9],
  [0x410, 0x44f],
  [0x5d0, 0x5ea],
  [0x660, 0x669],
  [0x966, 0x96f],
  [0x1680, 0x1680],
  [0x180e, 0x180e],
  [0x2000, 0x2070],
  [0x2150, 0x2183],
  [0x3000, 0x3010],
  [0xfeff, 0xfeff],
  [0xff10, 0xff19],
] as const;
/**
 * Both ends of a block belong to it, so 0x660 to 0x669 gives ten characters. All lie below 0x10000
 * and take one UTF-16 unit each, which makes an index in this array equal to the offset in the
 * joined string.
 */
const characters = blocks.flatMap(([first, last]) =>
  Array.from({ length: last - first + 1 }, (_, index) => String.fromCharCode(first + index)),
);

const shorthands = String.raw`\d \w \s \h \v \D \W \S \N . [\w-] [^\s,]`.split(" ");
const names = "alpha digit alnum space blank upper lower punct cntrl xdigit word".split(" ");
const patterns = [...shorthands, ...names.map((name) => `[[:${name}:]]`), "\\p{Lu}", "\\p{Alpha}"];

// JavaScript can write every set down, and needs no engine of ours to tell which characters are in it.
test.each(REGEX_FLAVORS)(
  "the engine of %s knows the characters of a class as the converter does",
  (flavor) => {
    const differences: string[] = [];
    const delimiter = flavor === "rust" ? "####" : (getDelimiters(flavor)[0] ?? "");
    const known = getFlavorFlags(flavor).getAvailable();
    for (const flags of ["g", "gu", "ga"]) {
      if ([...flags].some((flag) => !known.has(flag))) continue;
      for (const regex of patterns) {
        const { patternError } = parseRegex(regex, { flavor, flags, delimiter });
        if (patternError) continue;
        const { pattern } = convertRegex(
          { regex, flags, sourceFlavor: flavor, sourceDelimiter: delimiter, mode: "exact" },
          { targetFlavor: "javascript" },
        );
        // Other statuses admit that the meaning may differ, so they prove nothing here.
        if (pattern.status !== "converted" && pattern.status !== "compatible") continue;
        // With flag g, test() would start from the lastIndex of the call before and miss
        // characters.
        const target = new RegExp(
          `^${pattern.target.regex}$`,
          pattern.target.flags.replace("g", ""),
        );
        const found = run({ flavor, regex, flags, delimiter }, characters.join(""));
        if (typeof found === "string") continue;
        // Each match is one character long, so its start is the character's place: "12-13" stands
        // for characters[12].
        const members = new Set(found.map((groups) => Number(groups.get(0)?.split("-")[0])));
        const others = characters.filter(
          (character, place) => target.test(character) !== members.has(place),
        );
        if (others.length > 0) differences.push(`/${regex}/${flags}: ${others.join(" ")}`);
      }
    }
    expect(differences).toEqual([]);
  },
);
