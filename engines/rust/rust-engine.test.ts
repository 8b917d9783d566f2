/*
 * Checks the Rust engine through its public calls: offsets, groups, replacement, extraction, error
 * messages, delimiters and memory. The small helpers fill in the payloads, and readGroups turns
 * offsets back into text. All tests share one engine, so each also runs on whatever state the
 * earlier ones left in it.
 */
import { EngineError } from "@sievelab/worker-client";
import { expect, test } from "vitest";
import { openEngine } from "./open-engine.ts";

const engine = await openEngine();

const match = (regex: string, flags: string, delimiter: string, testString: string) =>
  engine.match(
    { regex, flags, delimiter, testString },
    { flavor: "rust", isDebugging: false, calculateSteps: false },
  ).packedMatchResult;

const replace = (
  [regex, flags, testString, substString]: [string, string, string, string],
  extractionMode = false,
) =>
  engine.substitute(
    { regex, flags, testString, substString, delimiter: "#" },
    { flavor: "rust", extractionMode },
  );

test("finds all matches with their groups, in UTF-16", () => {
  // In UTF-16, é takes one unit and 😀 two, so b starts at 3; in UTF-8 it would be 2 + 4 = 6. Each
  // match has three pairs, for the whole and two groups, and -1, -1 marks the group of the branch
  // not taken.
  expect(match("(?<y>b)|(c)", "gu", "#", "é😀bc")).toEqual({
    offsets: Int32Array.of(3, 4, 3, 4, -1, -1, 4, 5, -1, -1, 4, 5),
    matchGroupOffsets: Uint32Array.of(0, 3, 6),
    groupNums: Uint32Array.of(0, 1, 2, 0, 1, 2),
    groupNames: [null, "y", null],
  });
});

/** The groups' texts, match by match; null for a group that took no part. */
function readGroups(regex: string, flags: string, text: string): (string | null)[] {
  const { offsets } = match(regex, flags, '"', text);
  // An entry is a start and an end, so entry 1 is read from offsets 2 and 3. The matches follow
  // one another in one flat list.
  return Array.from({ length: offsets.length / 2 }, (_, entry) => {
    const start = offsets[2 * entry]!;
    return start === -1 ? null : text.slice(start, offsets[2 * entry + 1]);
  });
}

// In the first row, group 2 is null in "ac" but "b" in "abc", so groups must be set anew for each
// match. Groups under `{0}` can never take part and still keep their place as null. Some rows turn
// on a flag: with U, `a+` takes one letter at a time, and without u, `\w` does not know é.
test.each<[regex: string, flags: string, text: string, groups: (string | null)[]]>([
  ["(a)(b)?(c)", "gu", "ac abc", ["ac", "a", null, "c", "abc", "a", "b", "c"]],
  ["((a)|b)(?:(c)){1,2}", "gu", "bc ac", ["bc", "b", null, "c", "ac", "a", "a", "c"]],
  ["(?:(a)(?<n>b)){0,3}(c){2}{0}(d)", "u", "abd", ["abd", "a", "b", null, "d"]],
  ["a(b){0}(c)", "gu", "ac", ["ac", null, "c"]],
  ["x|(?:(a)|(b))", "gu", "ab", ["a", "a", null, "b", null, "b"]],
  ["( # (a)\n a)  [(]? (?<g3>b)", "gux", "a(b", ["a(b", "a", "b"]],
  ["(?<g1>a)*(b)", "gu", "b", ["b", null, "b"]],
  ["()", "gu", "😀", ["", "", "", ""]],
  ["x(y)", "gu", "a", []],
  ["x(y)", "u", "a", []],
  ["a", "u", "aa", ["a"]],
  ["^a$", "gmuR", "a\r\na", ["a", "a"]],
  ["É.", "gius", "é\n", ["é\n"]],
  ["a+", "gU", "aa", ["a", "a"]],
  [String.raw`\w`, "gu", "é", ["é"]],
  [String.raw`\w`, "g", "é", []],
])("reads the groups of %j with the flags %j in %j", (regex, flags, text, groups) => {
  expect(readGroups(regex, flags, text)).toEqual(groups);
});

// The second row's escapes become a newline, a backslash, A, 😀 and a double quote, and `$x` adds
// c. Without g only the first match is replaced, so " bd" stays. Replacing `/^/` merely puts the
// untouched a in front of the expected text.
test.each<[regex: string, flags: string, text: string, by: string, result: string, count: number]>([
  ["b(.)", "gu", "abc bd", "<$1>", "a<c> <d>", 2],
  [
    "b(?<x>.)",
    "u",
    "abc bd",
    String.raw`\n\\\x41\u{1F600}\"$x`,
    '\n\\A😀"c bd'.replace(/^/, "a"),
    1,
  ],
  ["b", "gu", "", "x", "", 0],
])("replaces %j with the flags %j in %j by %j", (regex, flags, text, by, result, replacements) => {
  expect(replace([regex, flags, text, by])).toEqual({ result, replacements });
});

// With an empty replacement the result is empty but the count is still 2, so the count cannot be
// taken from the text that comes out.
test("extraction joins the expanded replacements alone", () => {
  const extract = (flags: string, by: string) => replace(["b(.)", flags, "abc bd", by], true);
  expect(extract("gu", "<$1>")).toEqual({ result: "<c><d>", replacements: 2 });
  expect(extract("u", "<$1>")).toEqual({ result: "<c>", replacements: 1 });
  expect(extract("gu", "")).toEqual({ result: "", replacements: 2 });
});

// The quoted pattern is the typed one if it is wrong by itself. `a.` is wrong only without Unicode
// mode, so its message shows the `(?-u)` that the missing u brings in.
test.each([
  ["a)", "gmu", "regex parse error:\n    a)\n     ^\nerror: unopened group"],
  [
    "(?<n>a)(?<n>b)",
    "gu",
    "regex parse error:\n    (?<n>a)(?<n>b)\n       ^      ^\nerror: duplicate capture group name",
  ],
  [
    "a.",
    "g",
    "regex parse error:\n    (?-u)a.\n          ^\nerror: pattern can match invalid UTF-8",
  ],
  [String.raw`(?:\w{999}){999}`, "gu", "regular expression is too large"],
])(
  "refuses %j with the flags %j in the crate's own words, or in those known for its size",
  (regex, flags, message) => {
    expect(() => match(regex, flags, "#", "")).toThrow(new EngineError(message));
    // The same pattern and flags must be refused again, right after the first refusal and on the
    // other path.
    expect(() => replace([regex, flags, "", ""])).toThrow(new EngineError(message));
  },
);

test("knows the delimiters of raw strings", () => {
  for (const delimiter of ['"', "#", "##", "###", "####"]) {
    // One match without groups is one start and one end, hence the length of 2.
    expect(match("a", "", delimiter, "a").offsets).toHaveLength(2);
  }
  expect(() => match("a", "", "/", "a")).toThrow("Unknown Rust delimiter '/'");
});

test("what patterns leave behind never takes more than a few engines would", () => {
  // The index makes every pattern a new one, so the one-entry cache cannot answer and each round
  // compiles. Sizes are noted after every round because the largest counts: a renewed engine could
  // make the last one look small.
  const sizes = Array.from({ length: 150 }, (_, index) => {
    match(String.raw`(?<n>\w)|a${index}`, "gu", "#", "é");
    return engine.module.memory.buffer.byteLength;
  });
  expect(Math.max(...sizes)).toBeLessThan(80 * 1024 * 1024);
});
