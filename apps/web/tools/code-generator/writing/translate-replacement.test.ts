// biome-ignore-all lint/suspicious/noTemplateCurlyInString: replacements are written like this.
import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import type { CodeLanguageKey } from "../code-language-names.ts";
import { codeLanguages } from "../code-languages.ts";
import { translatePattern } from "./translate-pattern.ts";
import { translateReplacement } from "./translate-replacement.ts";

const { raw } = String;

function translate(
  flavor: RegexFlavor,
  substString: string,
  key: CodeLanguageKey,
  regex = "(?<day>a)(b)",
) {
  const { getReader, replacement } = codeLanguages[key];
  const source = { regex, flags: "gx", delimiter: "/", flavor };
  const conversion = translatePattern(source, getReader(flavor), "loose");
  return translateReplacement({ substString, conversion }, replacement!);
}

test.each<[flavor: RegexFlavor, typed: string, key: CodeLanguageKey, written: string | null]>([
  // What the language reads as the editor does stays.
  ["javascript", "$<day>$1", "javascript", "$<day>$1"],
  ["golang", "${day}$2", "golang", "${day}$2"],
  // The editor reads an escape, the language's library does not.
  ["javascript", raw`$2\n$$`, "javascript", "$2\n$$"],
  ["dotnet", raw`$1\t`, "csharp", "$1\t"],
  ["golang", raw`C:\\$1`, "golang", "C:\\${1}"],
  // No digit behind a reference becomes part of it.
  ["pcre2", "${2}0", "javascript", "$020"],
  ["pcre2", "${2}0", "java", raw`$2\0`],
  ["pcre2", "${2}0", "php", "${2}0"],
  ["pcre2", "${2}0", "cpp_std_regex", "$020"],
  // Groups with names are counted last here, and alone there.
  ["pcre2", "$1$2", "csharp", "$2$1"],
  ["pcre2", "$1 $2", "java", "$1 $2"],
  ["pcre2", "$1", "ruby", raw`\k<day>`],
  ["pcre2", "$2", "ruby", null],
  ["pcre2", raw`\u\L$1`, "cpp", raw`\L\u${"$"}{1}`],
  ["pcre2", raw`\U$1`, "python", null],
  ["pcre2", "${1:+a:b}", "java", null],
  ["pcre2", "5 $$", "autoit", null],
  ["pcre2", "$1", "python", raw`\g<1>`],
  ["pcre2", raw`\Q$1\E$1`, "javascript", "$$1$1"],
])("%s's replacement %s is for %s %j", (flavor, typed, key, written) => {
  expect(translate(flavor, typed, key)).toBe(written);
});
