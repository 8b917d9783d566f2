import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { getAllFlavorInfos } from "../../engines/index.ts";
import { readRegexLiteral, writeRegexLiteral } from "./regex-literal.ts";

const pattern = (regex: string, flags: string | null, delimiter: string) => ({
  regex,
  flags,
  delimiter,
  isSub: false,
  substText: "",
});
const substitution = (regex: string, substText: string, flags: string) => ({
  regex,
  flags,
  delimiter: "/",
  isSub: true,
  substText,
});

test.each<[RegexFlavor, string, ReturnType<typeof readRegexLiteral>]>([
  ["pcre2", "/abc/gi", pattern("abc", "gi", "/")],
  ["pcre2", " m#a/b#x\n", pattern("a/b", "x", "#")],
  ["pcre2", "/a\nb/", pattern("a\nb", "", "/")],
  ["pcre2", "/a/b/g", pattern("a/b", "g", "/")],
  ["pcre2", "s/a/b/g", substitution("a", "b", "g")],
  ["pcre2", "s/a\\/b//", substitution("a\\/b", "", "")],
  // The delimiter that parts them is the last one without a backslash before it.
  ["pcre2", "s/a/\\/b/g", substitution("a", "\\/b", "g")],
  ["pcre2", "s/a\\\\/b/", substitution("a\\\\", "b", "")],
  ["pcre2", "s/a\\/b/", null],
  ["pcre2", "s/ab/", null],
  ["pcre2", "/abc/q", null],
  ["pcre2", "//", null],
  ["pcre2", "abc", null],
  // Three quotes are no single quote around a pattern that begins with two.
  ["python", '"""abc"""', pattern("abc", null, '"""')],
  ["python", "'''a'b'''m", pattern("a'b", "m", "'''")],
  // Between slashes no letters mean no flags; a string says nothing of them.
  ["javascript", "/abc/", pattern("abc", "", "/")],
  ["python", '"abc"', pattern("abc", null, '"')],
  // A pattern for a text in quotes is no string.
  ["javascript", '"([^"]*)"', null],
  ["python", '"name":\\s*"(.+?)"', null],
  ["java", '"a\\"b"', pattern('a\\"b', null, '"')],
  ["dotnet", '"""""a"""b"""""', pattern('a"""b', null, '"""""')],
  // Behind an at sign, C# takes two of the quotes for one of the pattern.
  ["dotnet", '@"""a"""', pattern('""a""', null, '"')],
  ["rust", 'r##"a"#b"##', pattern('a"#b', null, "##")],
])("%s: %j", (flavor, text, parts) => {
  expect(readRegexLiteral(text, flavor)).toEqual(parts);
});

test("a pattern that was copied with its delimiters comes back as it was", () => {
  for (const { flavor, delimiters } of getAllFlavorInfos()) {
    for (const delimiter of delimiters) {
      const text = writeRegexLiteral({ regex: "a(b)+", flavor, delimiter, flags: "gm" });
      expect(readRegexLiteral(text, flavor), text).toEqual(pattern("a(b)+", "gm", delimiter));
    }
  }
});

test.each<[RegexFlavor, string, string, string]>([
  ["pcre2", "/", "a\\/b # c/d", "/a\\/b # c\\/d/x"],
  ["python", '"', 'a # "b"', 'r"a # \\"b\\""x'],
  ["dotnet", '"', 'a""b # "c"', '@"a""b # ""c"""x'],
])("%s: a copied pattern does not end at a %s in a comment", (flavor, delimiter, regex, text) => {
  expect(writeRegexLiteral({ regex, flavor, delimiter, flags: "x" })).toBe(text);
});
