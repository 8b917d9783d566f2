/*
 * Pins the exact text that serializeMatchExport writes in each format. A helper builds matches
 * from nested lists of group texts, runs the serializer over them and joins its pieces to one
 * string. The cases centre on quoting, on groups that took no part and on matches that keep no
 * group.
 */
import { expect, test } from "vitest";
import type { MatchGroup } from "../../engines/index.ts";
import { type MatchExportOptions, serializeMatchExport } from "./match-export-text.ts";

/**
 * Without "non-participating-groups", so a null group is dropped unless a test asks for it.
 */
const defaultParts: MatchExportOptions["parts"] = [
  "full-match",
  "match-text",
  "match-number",
  "group-name",
  "group-number",
  "position",
];

/** Exports matches that are given as the texts of their groups; null took no part. */
function exportMatches(matches: (string | null)[][], options: Partial<MatchExportOptions>): string {
  // The outer index becomes the match number and the inner one the group number. Each text starts
  // at 0, so "abc" ends at 3; null becomes an empty text without positions.
  const decoded = matches.map((contents, match) =>
    contents.map(
      (content, groupNum): MatchGroup => ({
        match,
        groupNum,
        content: content ?? "",
        isParticipating: content !== null,
        start: content === null ? null : 0,
        end: content?.length ?? null,
      }),
    ),
  );
  const view = { matchCount: matches.length, getMatch: (match: number) => decoded[match]! };
  const defaults: MatchExportOptions = { format: "JSON", parts: defaultParts, groupNames: {} };
  return [...serializeMatchExport(view, { ...defaults, ...options })].join("");
}

test("JSON holds a list for each match, with an object for each group", () => {
  expect(exportMatches([["abc"]], {})).toBe(`[
  [
    {
      "matchNum": 0,
      "content": "abc",
      "groupNum": 0,
      "groupName": null,
      "startPos": 0,
      "endPos": 3
    }
  ]
]`);
  // A line separator, CRLF, a quote, a backslash and half a surrogate pair must all survive
  // JSON.parse. The groups carry no name of their own, so "quote" can only come from `groupNames`.
  const contents = ["a\u2028b\r\nc", '"\\\ud83d'];
  const text = exportMatches([contents, contents], { groupNames: { 1: "quote" } });
  expect(JSON.parse(text)[1]).toMatchObject([
    { content: contents[0], matchNum: 1, groupName: null },
    { content: contents[1], matchNum: 1, groupName: "quote" },
  ]);
});

test.each([
  [
    "JSON_LINES",
    `{"matchNum":0,"content":"a,b"}
{"matchNum":0,"content":"say \\"a\\"\\n"}
{"matchNum":1,"content":"c"}`,
  ],
  [
    "CSV",
    `match_num,content
0,"a,b"
0,"say ""a""
"
1,c`,
  ],
  ["TEXT", 'a,b\nsay "a"\n\nc'],
] as const)("%s has a row for each group that took part", (format, expected) => {
  // "match-number" stands last here but is the first column, since the order of the parts has no
  // effect on the columns.
  const parts = ["full-match", "match-text", "match-number"] as const;
  const matches = [
    ["a,b", 'say "a"\n'],
    ["c", null],
  ];
  expect(exportMatches(matches, { format, parts })).toBe(expected);
});

test("a group that took no part has no text and no place", () => {
  // Without "full-match" group 0 is left out, so the only row is that of the null group.
  const parts = ["match-text", "position", "non-participating-groups"] as const;
  expect(exportMatches([["c", null]], { format: "CSV", parts })).toBe(
    "content,is_participating,start_pos,end_pos\n,false,,",
  );
});

test("the columns have their names although the first match has no group to show", () => {
  // Group 1 is filtered out of the first match, which leaves an empty line there, yet it still
  // counts for the header.
  const matches = [
    ["b", null],
    ["a", "a"],
  ];
  expect(exportMatches(matches, { format: "CSV", parts: ["match-text"] })).toBe("content\n\na");
});

test("an empty match keeps its row where the text is the only column", () => {
  // The quotes keep readers from skipping the row as an empty line.
  const parts = ["full-match", "match-text"] as const;
  expect(exportMatches([[""], ["a"]], { format: "CSV", parts })).toBe('content\n""\na');
});

test.each([
  ["JSON", "[\n  [],\n  []\n]"],
  ["JSON_LINES", ""],
  ["CSV", "\n\n"],
  ["TEXT", "\n"],
] as const)("%s of matches that have nothing left", (format, expected) => {
  // Leaving out the whole match empties both matches. CSV then joins an empty header and two empty
  // rows, which gives two line breaks; TEXT has just the two rows, which gives one.
  expect(exportMatches([["a"], ["b"]], { format, parts: ["match-text"] })).toBe(expected);
});
