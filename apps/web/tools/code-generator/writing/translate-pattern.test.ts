/*
 * Runs translatePattern in loose mode with the readers of real languages, and checks the written
 * pattern as well as the notices drawn from the conversion. The translate helper turns a pattern
 * typed between slashes into a source and passes on a sample text, which has a say in flags and
 * anchors. The first table pins regex and flags; the later tests pin which reasons a notice gives
 * for a certain text.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import type { CodeLanguageKey } from "../code-language-names.ts";
import { codeLanguages } from "../code-languages.ts";
import {
  describeBoostPattern,
  describeBytePattern,
  describePattern,
  describeToolPattern,
} from "./pattern-notice.ts";
import { translatePattern } from "./translate-pattern.ts";

const { raw } = String;

/**
 * The greedy `.*` splits at the last slash, so slashes within the pattern stay in it, and the `s`
 * flag lets it span lines. Input of another shape gives an empty regex and no flags instead of an
 * exception. The default text is ASCII and ends without a line break.
 */
function translate(flavor: RegexFlavor, pattern: string, key: CodeLanguageKey, text = "a") {
  const [, regex = "", flags = ""] = /^\/(.*)\/(\w*)$/s.exec(pattern) ?? [];
  const source = { regex, flags, delimiter: "/", flavor };
  return translatePattern(source, codeLanguages[key].getReader(flavor), "loose", [text]);
}

// The optional fifth column is the text to be searched, and it can change the result. For Python,
// `\w+` with `g` keeps its flags for the default `a`, but gets `ga` for `é`. With `a\n`,
// `hasPlainEnds` is false, and `$` is written as a lookahead.
test.each<
  [flavor: RegexFlavor, typed: string, key: CodeLanguageKey, written: string, text?: string]
>([
  // What means the same stays.
  ["pcre2", raw`/[?&](\w+)\s=(?i:a)/gx`, "ruby", raw`/[?&](\w+)\s=(?i:a)/gx`],
  ["pcre2", raw`/[?&](\w+)/g`, "rust", raw`/[?&](\w+)/g`],
  ["pcre2", raw`/\p{L}\d/gu`, "rust", raw`/\p{L}\d/g`],
  ["rust", raw`/\p{L}\d/gu`, "rust", raw`/\p{L}\d/gu`],
  ["posix_ere", "/[[:space:]]+/", "ruby", "/[[:space:]]+/"],
  ["javascript", "/^a$/", "grep", "/^a$/"],
  ["java", "/^a$/", "javascript", "/^a$/"],
  ["pcre2", "/^a$/", "javascript", raw`/^a(?=\n?$)/`, "a\n"],
  ["posix_ere", "/[^]]/", "ruby", raw`/[^\]]/u`],
  ["pcre2", raw`/([a-z])(?:b|\1+)/`, "SED", raw`/([a-z])(b|\1+)/`],
  ["pcre2", "/[a&&b]/", "ruby", raw`/[a&\&b]/`],
  ["pcre2", "/(?P<n>a)/", "ruby", "/(?<n>a)/"],
  // Python's classes hold letters of all languages, unless it is told otherwise.
  ["pcre2", raw`/\w+/g`, "python", raw`/\w+/g`],
  ["pcre2", raw`/\w+/g`, "python", raw`/\w+/ga`, "é"],
  ["python", raw`/\w+/g`, "php", raw`/\w+/gu`],
  ["dotnet", raw`/\w+/g`, "java", raw`/\w+/gU`, "é"],
  ["pcre2", raw`/(é) \1/iu`, "python", raw`/(é) \1/iu`, "é"],
  // Flags that a language does not have, or not there.
  ["pcre2", "/(?s)a.b/", "ruby", "/a.b/s"],
  ["pcre2", "/a+/U", "perl", "/a+?/"],
  ["golang", "/(?U)a+/", "grep", "/(?U)a+/"],
  ["pcre2", "/a$|b/AD", "cpp", raw`/\A(?:a\z|b)/`],
])("%s %s is for %s %s", (flavor, typed, key, written, text) => {
  const { regex, flags } = translate(flavor, typed, key, text).target;
  expect(`/${regex}/${flags}`).toBe(written);
});

test.each<[text: string, pattern: string, codes: string[]]>([
  ["two words\nand 12", raw`/^(?<n>\w+)\s+\d.$/gim`, []],
  ["é", raw`/\d/g`, ["The target character class can include or exclude different characters."]],
  [
    "a\n",
    raw`/^\d/gm`,
    ["A line-start anchor may match differently after a final newline in the target flavor."],
  ],
  [
    "a",
    "/a*|b/g",
    ["The converted form of {1} can match differently. Compare the results before using it."],
  ],
])("tells what C# reads otherwise where %j shows it", (text, pattern, reasons) => {
  // The text goes in twice: once to choose the conversion, once to decide which of its differences
  // are worth telling. An absent notice counts as an empty list of reasons.
  const notice = describePattern(translate("pcre2", pattern, "csharp", text), [text]);
  expect(notice?.reasons.map(({ template }) => template) ?? []).toEqual(reasons);
});

test.each<[flavor: RegexFlavor, pattern: string, text: string, told: string[]]>([
  ["pcre2", "/^a$/", "a", []],
  ["pcre2", raw`/^a\z/m`, "a\nb", [raw`\z`]],
  ["posix_ere", "/= *(.*)$/m", "b = c", []],
  ["pcre2", raw`/\R/m`, "a\nb", [raw`\R`, "sed"]],
])("tells what sed does with %s %s on %j", (flavor, pattern, text, told) => {
  const conversion = translate(flavor, pattern, "SED", text);
  const notice = describeToolPattern(conversion, "sed", [text]);
  // Only the first value of each reason is compared, which is the construct or the tool that it
  // names.
  expect(notice?.reasons.map(({ values }) => values[0]?.content) ?? []).toEqual(told);
});

test.each<[pattern: string, told: string[]]>([
  ["/= *(.*)$/", ["*"]],
  ["/= *.*$/", []],
  ["/([a-z]+)=(.*)$/", []],
])("tells what Boost leaves to the groups of %s", (pattern, told) => {
  // The pattern is translated for the default text `a`, while the notice is asked about `b = c`.
  const notice = describeBoostPattern(translate("posix_ere", pattern, "cpp"), ["b = c"]);
  expect(notice?.reasons.map(({ values }) => values[0]?.content) ?? []).toEqual(told);
});

// The first two rows share a pattern and differ in one letter of the text, so the `ö` alone brings
// the four reasons.
test.each<[pattern: string, text: string, told: string[]]>([
  [raw`/^.{5}|[äöü]+|ß?|[^a-z]/`, "schön", [".", "[äöü]", "ß", "[^a-z]"]],
  [raw`/^.{5}|[äöü]+|ß?|[^a-z]/`, "schon", []],
  [raw`/"([^"]*)"|\w+\s|für|[\w\s-]|.*$/`, "schön", []],
])("tells where std::regex takes letters apart: %s on %s", (pattern, text, told) => {
  const notice = describeBytePattern(translate("pcre2", pattern, "cpp_std_regex", text), [text]);
  expect(notice?.reasons.map(({ values }) => values[0]?.content) ?? []).toEqual(told);
});

test("tells of letters whose case only the editor minds", () => {
  const list = (pattern: string) =>
    describePattern(translate("pcre2", pattern, "php"), ["É"])?.reasons.map(({ values }) =>
      values.map(({ content }) => content).join(),
    );
  // Without `u` the notice names the `é`; with it there is no notice at all, which `toBeUndefined`
  // tells apart from an empty list.
  expect(list("/caf[eé]/i")).toEqual(["é"]);
  expect(list("/caf[eé]/iu")).toBeUndefined();
});
