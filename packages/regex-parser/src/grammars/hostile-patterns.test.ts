/*
 * Feeds the parser patterns that are cut up at random or made very long and deeply nested, and
 * checks that it still gives back consistent tokens. Both tables of cases end in checkPattern, the
 * first with several flag sets for each flavour, the second with the flavour's entry in
 * richestFlags. The random cases draw from a seeded generator, so a round that fails will fail
 * again at the next run. Which errors the parser reports is not looked at here.
 */
import { expect, test } from "vitest";
import { patternsByFlavor } from "../engine-comparison/patterns.ts";
import type { RegexFlavor } from "../frame/flavors.ts";
import type { Token } from "../frame/tokens.ts";
import { parseRegex } from "../parse.ts";

const { raw } = String;

/** Parses a pattern, asks for all that is worked out late, and checks that the tokens are the whole text. */
function checkPattern(pattern: string, flavor: RegexFlavor, flags: string): void {
  const { tokens } = parseRegex(pattern, { flavor, flags });
  expect(tokens.map(({ string }) => string).join("")).toBe(pattern);
  // An undefined length counts as 0: a token with neither length passes as 0 <= 0, but one with a
  // minimum of 1 and no maximum would fail.
  const isSettled = ({ minMatchLength = 0, maxMatchLength = 0, taint }: Token) =>
    minMatchLength <= maxMatchLength && taint instanceof Set;
  expect(tokens.every(isSettled)).toBe(true);
}

/** Numbers below a limit that are the same at every run. */
function createRandom(seed: number): (limit: number) => number {
  let state = seed;
  return (limit) => {
    // Math.imul wraps the product to 32 bits and can give a negative number; the unsigned shift
    // brings the sum back into 0 to 2 ** 32 - 1. From seed 7 the first state is 11,651,675 +
    // 1,013,904,223 = 1,025,555,898.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    // The quotient stays below 1, so the result runs from 0 to limit - 1, and a limit of 0 gives
    // 0. The first state is about 0.239 of the range, which gives 1 for a limit of 7.
    return Math.floor((state / 2 ** 32) * limit);
  };
}

/** The flags under which a flavour has the most forms. */
const richestFlags: Partial<Record<RegexFlavor, string>> = { javascript: "v", rust: "u" };

/**
 * The emoji is two UTF-16 units and charAt takes one, so a pick can put half a surrogate pair into
 * a pattern.
 */
const characters = "()[]{}<>?*+|^$.\\:=!'-,&~#/0123qQEKNRXgkopuxb \n\0\ud83d\ude00é";

test.each<[RegexFlavor, flagSets: string[]]>([
  ["pcre2", ["", "u", "xJ", "n"]],
  ["pcre", ["", "u", "xJ"]],
  ["javascript", ["", "u", "v"]],
  ["python", ["", "x", "a"]],
  ["golang", ["", "U"]],
  ["java", ["", "x"]],
  ["dotnet", ["", "x", "n"]],
  ["rust", ["u", "", "xU"]],
  ["posix_ere", [""]],
  ["posix_bre", [""]],
])("%s survives patterns that were cut and mixed at random", (flavor, flagSets) => {
  // Each flavour starts its own generator, so its patterns don't depend on which other flavours
  // ran before.
  const random = createRandom(7);
  const patterns = patternsByFlavor[flavor];
  const cut = () => {
    if (random(3) === 0) return characters.charAt(random(characters.length));
    const pattern = patterns[random(patterns.length)] ?? "";
    const start = random(pattern.length);
    // The end may lie behind the pattern, where slice stops by itself: for length 5, start 3 and a
    // drawn 3, slice(3, 7) gives two characters. An empty pattern gives an empty piece.
    return pattern.slice(start, start + 1 + random(pattern.length));
  };
  for (let round = 0; round < 2000; round++) {
    const pattern = Array.from({ length: 1 + random(7) }, cut).join("");
    // The rounds take the flag sets in turn, so four sets get 500 patterns each.
    checkPattern(pattern, flavor, flagSets[round % flagSets.length] ?? "");
  }
});

// With nesting of 10,000 levels, code that calls itself once for each level risks a stack
// overflow, and work that grows with the square of the length risks the test's time limit.
test.each<[string, RegexFlavor[], string]>([
  ["letters", ["pcre2", "javascript"], "a".repeat(100_000)],
  [
    "ten thousand nested groups",
    ["pcre2", "pcre", "javascript", "golang", "rust"],
    `${"(a*".repeat(10_000)}${")*".repeat(10_000)}`,
  ],
  ["nested classes", ["javascript", "rust"], "[a-".repeat(10_000)],
  ["strings that never end", ["javascript"], `[${raw`\q{a|`.repeat(10_000)}`],
  ["one long string", ["javascript"], raw`[\q{${"a".repeat(150_000)}}]`],
  ["one name again and again", ["javascript"], "(?<n>a)|".repeat(5000)],
  ["word boundaries that end far away", ["rust"], `${raw`\b{x`.repeat(20_000)}}`],
  [
    "lookbehinds that refer to the groups around them",
    ["pcre2", "pcre"],
    raw`((?<=\1)`.repeat(10_000),
  ],
  [
    "groups that call each other from lookbehinds",
    ["pcre2", "pcre"],
    "(a(?+1)?(?<=(?-1)))".repeat(5000),
  ],
  ["names of characters that never end", ["pcre2", "pcre"], "[.".repeat(50_000)],
  ["marks that a line end cuts off", ["pcre2", "pcre"], `${"(*:".repeat(30_000)}\n`],
])("a pattern of %s is read to its end", (_what, flavors, pattern) => {
  for (const flavor of flavors) {
    // Flavours without an entry run with no flags. JavaScript needs "v" here, since nested classes
    // and "\q{" are read as such under that flag.
    checkPattern(pattern, flavor, richestFlags[flavor] ?? "");
  }
});
