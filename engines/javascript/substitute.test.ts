/*
 * Checks replacing and extracting on one pattern with two dates. The replacement text is first
 * read as a string literal and only then expanded by the host, so both layers, escapes and $
 * references, show in the results.
 */
import { expect, test } from "vitest";
import { extract, substitute } from "./substitute.ts";

const date = {
  regex: String.raw`(?<y>\d+)-(\d+)`,
  testString: "on 2024-05, 2025-06",
  delimiter: "/",
};

// Since escapes are resolved first, \$1 becomes $1 and still expands to the year. In \\' the two
// backslashes are taken as a pair, which leaves the quote to get a backslash of its own; the
// result is \'.
test.each<[string, string, string, number]>([
  ["g", "$2.$<y>", "on 05.2024, 06.2025", 2],
  ["", "$2.$<y>", "on 05.2024, 2025-06", 1],
  ["g", "[$&$$]", "on [2024-05$], [2025-06$]", 2],
  ["g", "it's", "on it's, it's", 2],
  ["g", "a\nb", "on a\nb, a\nb", 2],
  ["g", String.raw`\\'`, String.raw`on \', \'`, 2],
  ["g", String.raw`\n\x41\u0042\u{1F600}\0\$1\q`, "on \nAB😀\0" + "2024q, \nAB😀\0" + "2025q", 2],
  ["g", "a\\\r\nb\\\u2028c\u2029", "on abc\u2029, abc\u2029", 2],
])("replaces with flags %j by %j", (flags, substString, result, replacements) => {
  expect(substitute({ ...date, flags, substString })).toEqual({ result, replacements });
});

// Both runs get the same cached expression, whose exec is replaced by each call; the second must
// count from 0 and not go on from 2.
test("counts the replacements of each run anew, also when there are none", () => {
  const payload = { ...date, flags: "g", substString: "" };
  expect(substitute(payload)).toEqual({ result: "on , ", replacements: 2 });
  expect(substitute({ ...payload, testString: "none" })).toEqual({
    result: "none",
    replacements: 0,
  });
});

test.each(["\\1", "\\8", "\\01", "\\x4", "\\u12", "\\u{41", "\\u{110000}", "end\\"])(
  "rejects the replacement %j",
  (substString) => {
    expect(() => substitute({ ...date, flags: "g", substString })).toThrow(/^(Invalid|Undefined)/);
  },
);

test("extraction joins the expanded replacements alone", () => {
  const payload = { ...date, flags: "g", substString: "[$1]" };
  expect(extract(payload)).toEqual({ result: "[2024][2025]", replacements: 2 });
  expect(extract({ ...payload, flags: "" })).toEqual({ result: "[2024]", replacements: 1 });
  expect(extract({ ...payload, testString: "none" })).toEqual({ result: "", replacements: 0 });
  // The closing separator follows the last backslash, which therefore escapes its first character,
  // and that denotes itself. The separator stays whole, whereas substitute rejects a backslash at
  // the end.
  expect(extract({ ...payload, substString: "$2\\" })).toEqual({ result: "0506", replacements: 2 });
});
