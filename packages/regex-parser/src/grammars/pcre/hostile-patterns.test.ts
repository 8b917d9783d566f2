/*
 * Throws broken and oversized input at the parser under both flavors and expects it to return
 * tokens instead of throwing. Two tests build 3000 patterns each, from cut-up listed patterns or
 * from loose characters, and a third uses a few very long ones. All of them go through one check.
 * The random tests create their own seeded generator, so a failure comes back at the next run.
 */
import { expect, test } from "vitest";
import { listPatterns } from "../../engine-comparison/disagreements.ts";
import everyPattern from "../../engine-comparison/pcre2.txt?raw";
import { parseRegex } from "../../frame/parse.ts";
import type { Token } from "../../frame/tokens.ts";

const flavors = ["pcre", "pcre2"] as const;

/** Numbers below a limit that are the same at every run. */
function createRandom(seed: number): (limit: number) => number {
  let state = seed;
  return (limit) => {
    // The unsigned shift wraps the sum into 0 to 2^32 - 1, so the quotient below stays under 1:
    // state 2^31 with limit 4 gives 2, and limit 0 gives 0.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
}

/** Parses a pattern, asks for all that is worked out late, and checks that the tokens are the whole text. */
function checkPattern(pattern: string, flavor: (typeof flavors)[number], flags: string): void {
  const { tokens } = parseRegex(pattern, { flavor, flags });
  expect(tokens.map(({ string }) => string).join("")).toBe(pattern);
  const isSettled = ({ minMatchLength = 0, maxMatchLength = 0, taint }: Token) =>
    minMatchLength <= maxMatchLength && taint instanceof Set;
  expect(tokens.every(isSettled)).toBe(true);
}

test.each(flavors)("%s survives patterns that were cut and mixed at random", (flavor) => {
  const random = createRandom(7);
  const patterns = listPatterns(everyPattern);
  const cut = () => {
    const pattern = patterns[random(patterns.length)] ?? "";
    const start = random(pattern.length);
    // The end may lie past the text, where slice stops: start 4 of 5 characters always yields one.
    return pattern.slice(start, start + 1 + random(pattern.length));
  };
  for (let round = 0; round < 3000; round++) {
    const text = Array.from({ length: 1 + random(5) }, cut).join(random(4) === 0 ? "\n" : "");
    // Either limit costs one draw, so both flavors get the same texts; "n" is left to pcre2.
    checkPattern(text, flavor, ["", "u", "xJ", "n"][random(flavor === "pcre" ? 3 : 4)] ?? "");
  }
});

test.each(flavors)("%s survives random characters", (flavor) => {
  const random = createRandom(11);
  // Indexing goes by code unit, so the surrogate pair is drawn as separate halves.
  const characters = "()[]{}<>?*+|^$.\\:=!'-,&#/0123QEKNRXgkopux \n\0\ud83d\ude00é";
  for (let round = 0; round < 3000; round++) {
    const text = Array.from({ length: random(30) }, () => characters[random(characters.length)]);
    checkPattern(text.join(""), flavor, random(2) === 0 ? "" : "u");
  }
});

test.each([
  ["letters", "a".repeat(100_000)],
  ["ten thousand nested groups", `${"(".repeat(10_000)}${")".repeat(10_000)}`],
  ["lookbehinds that refer to the groups around them", String.raw`((?<=\1)`.repeat(10_000)],
  ["groups that call each other from lookbehinds", "(a(?+1)?(?<=(?-1)))".repeat(5000)],
  ["names of characters that never end", "[.".repeat(50_000)],
  ["marks that a line end cuts off", `${"(*:".repeat(30_000)}\n`],
])(
  "a pattern of %s is read to its end",
  (_what, pattern) => {
    // Both flavors share the time limit of one row.
    for (const flavor of flavors) checkPattern(pattern, flavor, "");
  },
  60_000,
);
