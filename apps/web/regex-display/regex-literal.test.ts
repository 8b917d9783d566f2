import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { getAllFlavorInfos, getDefaultRegexConfig } from "../engines/index.ts";
import { readRegexLiteral } from "./read-regex-literal.ts";
import { writeRegexLiteral } from "./write-regex-literal.ts";

const { raw } = String;

const read = (flavor: RegexFlavor, text: string, flags = "gm") =>
  readRegexLiteral(text, { ...getDefaultRegexConfig(flavor), flags });

/** What the editor holds after the paste, as its flavour's field shows it. */
function show(flavor: RegexFlavor, text: string, flags?: string): string | null {
  const paste = read(flavor, text, flags);
  if (!paste) return null;
  const { regex, delimiter, substText, isSub } = paste;
  return [delimiter, regex, delimiter, isSub ? substText + delimiter : "", paste.flags].join("");
}

test.each<[RegexFlavor, text: string, shown: string | null]>([
  ["pcre2", "/abc/gi", "/abc/gi"],
  ["pcre2", " m#a/b#x\n", "#a/b#x"],
  ["pcre2", "/a\nb/", "/a\nb/"],
  ["pcre2", "/a/b/g", "/a/b/g"],
  ["pcre2", "s/a/b/g", "/a/b/g"],
  ["pcre2", raw`s/a\/b//`, raw`/a\/b//`],
  // The delimiter that parts them is the last one without a backslash before it.
  ["pcre2", raw`s/a/\/b/g`, raw`/a/\/b/g`],
  ["pcre2", raw`s/a\\/b/`, raw`/a\\/b/`],
  ["pcre2", raw`s/a\/b/`, null],
  ["pcre2", "s/ab/", null],
  ["pcre2", "/abc/q", null],
  ["pcre2", "//", null],
  ["pcre2", "abc", null],
  // They would end early, so what stands at both ends belongs to the pattern.
  ["pcre2", "%[^%]+%", null],
  ["pcre2", "/api/v1/users/", null],
  ["javascript", "/[^/]+/", "/[^/]+/"],
  ["python", "/usr/lib/", null],
  ["python", raw`/\d+/g`, raw`"\d+"g`],
  // Three quotes are no single quote around a pattern that begins with two.
  ["python", '"""abc"""', '"abc"gm'],
  ["python", "'''a'b'''m", `"a'b"m`],
  // Between slashes no letters mean no flags; a string says nothing of them.
  ["javascript", "/abc/", "/abc/"],
  ["python", '"abc"', '"abc"gm'],
  // A pattern for a text in quotes is no string.
  ["javascript", '"([^"]*)"', null],
  ["python", raw`"name":\s*"(.+?)"`, null],
  ["python", '"(.+)" "(.+)"', null],
  ["pcre2", raw`"\w+"`, null],
  ["java", raw`"a\"b"`, raw`"a\"b"gm`],
  ["dotnet", '"""""a"""b"""""', '"a""""""b"gm'],
  ["dotnet", '@"""a"""', '"""a"""gm'],
  ["dotnet", '"""a""""gm', '"a"""gm'],
  ["rust", 'r##"a"#b"##', '##a"#b##gm'],
  // The same string in the languages that have it, whatever the present flavour.
  ["java", raw`"\\d+\\.\\d+"`, raw`"\d+\.\d+"gm`],
  ["pcre2", raw`"^\\d+/\\d+$",`, raw`/^\d+\/\d+$/gm`],
  ["pcre2", raw`r'^\d+'`, raw`/^\d+/gm`],
  ["pcre2", raw`'/^\d+$/i'`, raw`/^\d+$/gi`],
  ["golang", raw`"\\d+"`, "`\\d+`gm"],
  ["golang", "`\\d+`", "`\\d+`gm"],
  ["javascript", raw`R"(\d+)"`, raw`/\d+/gm`],
  ["posix_ere", raw`'it'\''s [0-9]'`, `"it's [0-9]"gm`],
  ["pcre2", raw`"caf\u00e9\\b"`, raw`/caf\x{00e9}\b/gm`],
  // Calls, with the options that they name.
  ["python", raw`re.compile(r"\d+", re.I | re.DOTALL)`, raw`"\d+"gmis`],
  ["java", raw`Pattern p = Pattern.compile("\\d+", Pattern.CASE_INSENSITIVE);`, raw`"\d+"gmi`],
  ["javascript", raw`new RegExp("\\d+", "gi")`, raw`/\d+/gi`],
  ["javascript", raw`const digits = /\d+/gi;`, raw`/\d+/gi`],
  ["golang", "var re = regexp.MustCompile(`\\d+`)", "`\\d+`gm"],
  ["rust", raw`let re = Regex::new(r"\d+").unwrap();`, raw`"\d+"gm`],
  ["dotnet", raw`Regex.IsMatch(input, @"\d+", RegexOptions.IgnoreCase)`, raw`"\d+"gmi`],
  ["pcre2", raw`if (preg_match('{^/\d+$}x', $line)) {`, raw`/^\/\d+$/gx`],
  ["posix_ere", "grep -E '^[0-9]+' access.log", '"^[0-9]+"gm'],
  ["posix_bre", raw`sed 's/a\(b\)/\1/g' file`, raw`"a\(b\)"\1"gm`],
  ["pcre2", raw`$regex = '/^\\d+\\/$/i';`, raw`/^\d+\/$/gi`],
  ["pcre2", raw`my $pattern = "^\\d+\$";`, raw`/^\d+$/gm`],
  ["pcre2", raw`=~ m/^\d+$/x;`, raw`/^\d+$/x`],
  ["pcre2", "%r{^/usr}i", raw`/^\/usr/gi`],
  ["pcre2", `Local $sRegex = "^\\d+""a"`, raw`/^\d+"a/gm`],
  ["dotnet", raw`[GeneratedRegex("^\\d+")]`, raw`"^\d+"gm`],
  // Strings over several lines.
  ["python", `re.compile(\n  r"a+"  # first\n  r"b+")`, '"a+b+"gm'],
  ["java", `"^\\\\d+" +\n  "\\\\s*$"`, raw`"^\d+\s*$"gm`],
  ["python", `r"""\n  a+  # first\n  b+\n"""`, `"\n  a+  # first\n  b+\n"gmx`],
])("%s: %j", (flavor, text, shown) => {
  expect(show(flavor, text)).toBe(shown);
});

test("free-spacing mode goes where it would take the blanks out of a pasted text", () => {
  expect(read("python", '"total due"', "gx")?.flags).toBe("g");
  expect(read("python", '"total"', "gx")?.flags).toBe("gx");
});

test("a pattern that was copied comes back as it was", () => {
  const regexes = ["a(b)+", raw`\\d\.\\`, raw`^\s*\$x$`, "it's # 5 `", raw`[^\]/]`, "<a href=x>"];
  for (const { flavor, delimiters } of getAllFlavorInfos()) {
    for (const delimiter of delimiters) {
      for (const regex of regexes) {
        if (regex.includes(delimiter)) continue;
        const present = { flavor, delimiter, flags: "gm" };
        const text = writeRegexLiteral({ ...present, regex });
        expect(readRegexLiteral(text, present), text).toMatchObject({ regex, flags: "gm" });
      }
    }
  }
});

test("the line ends of a free-spacing pattern come through a string of Java", () => {
  const data = { flavor: "java", delimiter: '"', flags: "x", regex: "a # b\nc\\n" } as const;
  const text = writeRegexLiteral(data);
  expect(text).toBe(raw`"a # b\nc\\n"x`);
  expect(readRegexLiteral(text, data)?.regex).toBe(data.regex);
});

test.each<[RegexFlavor, delimiter: string, regex: string, text: string]>([
  ["pcre2", "/", raw`a\/b # c/d`, raw`/a\/b # c\/d/x`],
  ["python", '"', 'a # "b"', raw`r"a # \"b\""x`],
  ["dotnet", '"', 'a""b # "c"', '@"a""b # ""c"""x'],
  ["dotnet", '"""', '<b id="a"', '@"<b id=""a"""x'],
  ["rust", '"', 'a # "b"', 'r#"a # "b""#x'],
  ["java", '"', raw`\d\"`, raw`"\\d\\\""x`],
])("%s: between %s, %j is copied as its language reads it", (flavor, delimiter, regex, text) => {
  expect(writeRegexLiteral({ regex, flavor, delimiter, flags: "x" })).toBe(text);
});
