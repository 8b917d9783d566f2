import { REGEX_FLAVORS, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { convertRegex } from "./convert-regex.ts";
import type { ConversionMode, ConversionSource, ConversionTarget } from "./records.ts";

const { raw } = String;

/** A pattern between slashes with its flags, as the tables below write it. */
type Notation = string;

function convert(
  sourceFlavor: RegexFlavor,
  pattern: Notation,
  targetFlavor: RegexFlavor,
  more: Partial<ConversionSource & ConversionTarget> = {},
) {
  const [, regex = "", flags = ""] = /^\/(.*)\/(\w*)$/s.exec(pattern) ?? [];
  const conversion = convertRegex(
    { regex, flags, sourceFlavor, ...more },
    { targetFlavor, targetDelimiter: more.targetDelimiter },
  ).pattern;
  const { target, issues, warnings } = conversion;
  const codes = [...issues, ...warnings].map(({ code }) => code);
  return { ...conversion, text: `/${target.regex}/${target.flags}`, codes };
}

test.each(REGEX_FLAVORS)("a pattern of %s stays as it is in its own flavour", (flavor) => {
  expect(convert(flavor, "/a[b-d]*/gi", flavor)).toMatchObject({
    status: "compatible",
    changes: [],
    codes: [],
  });
});

test.each<[RegexFlavor, Notation]>([
  ["posix_bre", raw`/v[\w.-]*\_x\(a\|b\)\<\d/`],
  ["posix_ere", raw`/\d[\w\]\p{L}\x41\Q.\E/`],
  ["golang", "/(?<n>a)/"],
])("what only the engine of %s reads in %s stays, too", (flavor, pattern) => {
  expect(convert(flavor, pattern, flavor)).toMatchObject({ status: "compatible", changes: [] });
});

test.each<[RegexFlavor, Notation, RegexFlavor, Notation]>([
  // Flags
  ["pcre2", "/a b # c\n[ d]/gimx", "javascript", "/ab[ d]/gim"],
  ["pcre2", "/a|b/A", "javascript", "/^(?:a|b)/"],
  ["pcre2", "/ab/A", "python", raw`/\Aab/`],
  ["pcre2", "/a+b*?/U", "python", "/a+?b*/"],
  ["python", "/[äö]/i", "pcre2", "/[äö]/iu"],
  ["javascript", raw`/[\u4e00-\u9fcc]/`, "pcre2", raw`/[\x{4E00}-\x{9FCC}]/u`],
  ["pcre2", "/(?i)ab/", "javascript", "/ab/i"],
  ["pcre2", "/a(?i)b|c/", "javascript", "/a(?i:b)|(?i:c)/"],
  ["pcre2", "/(?x)a b/", "javascript", "/ab/"],
  ["python", raw`/^ [^#]+ \# (?P<id> \d+ ) $/mx`, "java", raw`/^ [^\#]+ \# (?<id> \d+ ) $/mx`],
  ["python", "/[\t](?P<id>a)/x", "java", "/[\\\t](?<id>a)/x"],
  // Groups and references
  ["javascript", raw`/(?<$x>a)\k<$x>/`, "pcre2", raw`/(?<x>a)\k<x>/`],
  ["pcre2", raw`/(?<year>a)\k<year>/`, "python", "/(?P<year>a)(?P=year)/"],
  ["pcre2", "/(?<n>a)?(?(<n>)b|c)/", "python", "/(?P<n>a)?(?(n)b|c)/"],
  ["dotnet", "/(?<n>a)(?<n>b)/", "pcre2", "/(?<n>a)(?<n>b)/J"],
  ["pcre2", "/(?<n>a)/", "golang", "/(?P<n>a)/"],
  ["pcre2", raw`/(?<n>a)\/\z/`, "rust", raw`/(?P<n>a)/\z/`],
  ["pcre2", raw`/a\z/`, "python", raw`/a\Z/`],
  ["pcre2", "/(?:ab){2}x*/", "posix_bre", raw`/\(ab\)\{2\}x*/`],
  // Quantifiers
  ["pcre2", "/a++b/", "dotnet", "/(?>a+)b/"],
  ["pcre2", "/a++b(?>c|d)/", "javascript", "/a+b(?:c|d)/"],
  ["pcre2", "/a++a/", "javascript", raw`/(?:(?=(?<atomic2>a+))\k<atomic2>)a/`],
  ["pcre2", "/a+?b/", "posix_bre", raw`/a\{1,\}b/`],
  ["pcre2", "/(?<=a|bc)(?<!d|ef)g/", "python", "/(?:(?<=a)|(?<=bc))(?<!d)(?<!ef)g/"],
  // Characters
  ["pcre2", raw`/\x{1F600}\Qa.b\E/`, "javascript", raw`/\u{1F600}a\.b/u`],
  ["pcre2", raw`/[\Qa]\E]/`, "python", raw`/[a\]]/`],
  ["posix_bre", "/a+(b)/", "pcre2", raw`/a\+\(b\)/`],
  ["pcre2", raw`/1\+1\<[\w.]/`, "posix_bre", "/1+1<[A-Za-z0-9_.]/"],
  ["pcre2", "/[:;]+/", "posix_bre", raw`/[:;]\{1,\}/`],
  ["pcre2", raw`/\s[^\s,]/`, "posix_bre", "/[[:space:]][^[:space:],]/"],
  ["pcre2", raw`/\d\/[\\\]]\Q.\E\bx/`, "posix_ere", raw`/[0-9]\/[\\[.].]]\.\<x/`],
  ["posix_ere", "/[[:digit:]][[:upper:]_.]/", "python", raw`/\d[A-Z_.]/`],
  ["java", raw`/[^\p{ASCII}]/`, "golang", "/[^[:ascii:]]/"],
  ["dotnet", "/a😀b/", "rust", "/a😀b/u"],
  ["javascript", raw`/\uD83D\uDE00/`, "python", raw`/\U0001F600/`],
  ["golang", "/x[^a]y.*/", "pcre2", "/x[^a]y.*/u"],
  ["golang", "/^..+a/", "pcre2", "/^..+a/u"],
  ["python", "/a [ #] b/x", "java", raw`/a [\ \#] b/x`],
  ["pcre2", raw`/\N{1,2}/`, "python", "/.{1,2}/"],
  // Classes
  ["javascript", "/[]a[^]/", "pcre2", raw`/[^\s\S]a[\s\S]/`],
  ["java", "/[a-d[m-p]]/", "pcre2", "/[a-dm-p]/"],
  ["java", "/[a-f&&[^c]]/", "pcre2", "/[a-bd-f]/"],
  ["dotnet", "/[a-z-[c]]/", "javascript", "/[[a-z]--[c]]/v"],
  ["dotnet", "/[^a-z-[5]]/", "javascript", "/[^5a-z]/v"],
  ["java", raw`/\p{Alpha}/`, "javascript", "/[A-Za-z]/"],
  ["javascript", raw`/\p{Uppercase}/u`, "java", raw`/\p{IsUppercase}/`],
  ["pcre2", raw`/\p{Any}/`, "golang", raw`/\p{Any}/`],
  ["pcre2", raw`/\p{Any}/`, "python", raw`/[\s\S]/`],
  ["pcre2", raw`/\h/`, "dotnet", raw`/[\t \xA0\u1680\u180E\u2000-\u200A\u202F\u205F\u3000]/`],
  ["java", raw`/\p{IsGreek}/`, "pcre2", raw`/\p{Script=Greek}/`],
  ["javascript", raw`/(?<=a+: *)\d/`, "java", raw`/(?<=a{1,255}: {0,255})\d/`],
  // Anchors and verbs
  ["pcre2", "/a$/", "javascript", raw`/a(?=\n?$)/`],
  ["pcre2", "/a(*F)|b(*MARK:x)/", "javascript", "/a(?!)|b/"],
  ["posix_ere", raw`/\<a\>/`, "posix_bre", "/[[:<:]]a[[:>:]]/"],
  ["posix_ere", raw`/\<a\>\<.b?\>/`, "python", raw`/\ba\b\b(?=\w).b?\b(?<=\w)/`],
  ["java", raw`/(\d)\10/`, "pcre2", raw`/(\d)\1\x30/`],
])("%s %s becomes %s %s", (source, pattern, target, expected) => {
  const { text, status } = convert(source, pattern, target);
  expect([text, status]).toEqual([expected, expect.stringMatching("converted|best-effort")]);
});

test.each<[RegexFlavor, Notation, RegexFlavor, string[]]>([
  ["javascript", "/a/dy", "pcre2", ["unsupported-source-flag"]],
  ["dotnet", "/a/N", "java", ["unsupported-source-flag"]],
  ["pcre2", "/a/Ag", "javascript", ["unsupported-source-flag"]],
  ["pcre2", raw`/(a)\1/`, "golang", ["target-syntax-unsupported"]],
  ["pcre2", "/(?>a|ab)c/", "golang", ["target-syntax-unsupported"]],
  ["pcre2", raw`/\p{Greek}/`, "python", ["target-syntax-unsupported"]],
  [
    "dotnet",
    "/(?<n>a)(?<n>b)/",
    "python",
    ["target-syntax-unsupported", "duplicate-capture-semantics"],
  ],
  ["pcre2", "/a/ir", "javascript", ["restricted-caseless-semantics"]],
  ["pcre2", "/a/i", "javascript", ["case-folding-semantics"]],
  ["pcre2", "/(?i)a(?-i)1/", "javascript", ["case-folding-semantics", "young-syntax"]],
  ["posix_ere", "/a|b/", "pcre2", ["posix-disambiguation-semantics"]],
  ["posix_ere", "/(a)/", "posix_bre", []],
  ["pcre2", raw`/\s/u`, "javascript", ["whitespace-shorthand-semantics"]],
  ["pcre2", "/(?:a)/", "posix_ere", ["capture-numbering-semantics"]],
  ["pcre2", "/a(*MARK:x)b/", "python", ["mark-reporting-semantics"]],
  [
    "pcre2",
    raw`/(a)|\1/`,
    "javascript",
    ["unmatched-backreference-semantics", "semantic-mismatch"],
  ],
  ["pcre2", "/(?:(a)|b)*/", "javascript", ["semantic-mismatch"]],
  ["python", "/(a*)?b/", "javascript", ["semantic-mismatch"]],
  ["pcre2", "/a*|b/g", "javascript", ["semantic-mismatch"]],
  ["golang", "/^.x*/", "dotnet", ["semantic-mismatch"]],
  ["pcre2", raw`/\bfoo/`, "posix_bre", ["tool-syntax-unsupported"]],
  ["pcre2", "/a*/g", "golang", ["semantic-mismatch"]],
  ["pcre2", "/[ x]*$/gm", "golang", ["semantic-mismatch"]],
  ["pcre2", "/^a*/gm", "rust", ["anchor-final-newline-semantics"]],
  // The long s, and what flags say of it
  ["pcre2", "/s/iur", "python", ["restricted-caseless-semantics", "semantic-mismatch"]],
  ["rust", "/(?i-u)[a-z]/u", "golang", ["case-folding-semantics", "semantic-mismatch"]],
  ["rust", "/(?i-u)[a-f]/u", "golang", ["case-folding-semantics"]],
  ["java", "/[&&a]/", "pcre2", ["target-syntax-unsupported"]],
  ["java", raw`/\p{L1}/`, "javascript", ["target-syntax-unsupported"]],
])("%s %s tells %s of %j", (source, pattern, target, expected) => {
  const { codes, issues, status } = convert(source, pattern, target);
  expect(codes).toEqual(expected);
  expect(status === "incompatible").toBe(issues.length > 0);
});

test.each<[ConversionMode, target: Notation, status: string]>([
  ["loose", raw`/\w\s/`, "best-effort"],
  ["exact", raw`/[A-Za-z0-9_][\t-\r ]/`, "converted"],
])("in the mode %s a shorthand becomes %s", (mode, expected, status) => {
  expect(convert("pcre2", raw`/\w\s/`, "dotnet", { mode })).toMatchObject({
    text: expected,
    status,
  });
});

test.each<[ConversionMode, target: Notation]>([
  ["loose", "/sky/i"],
  ["exact", "/sky/iu"],
])("in the mode %s letters of Python become %s", (mode, expected) => {
  for (const target of ["pcre2", "javascript"] as const) {
    expect(convert("python", "/sky/i", target, { mode }).text).toBe(expected);
  }
});

test("what ends the target's delimiter is escaped, in quotations and comments too", () => {
  const pattern = raw`/a"\Q"b\E(?#")/`;
  const { text, changes } = convert("pcre2", pattern, "java", { targetDelimiter: '"' });
  expect(text).toBe(raw`/a\"\"b/`);
  expect(changes.map(({ source }) => source)).toContain('(?#")');
});

test("an issue and a change point at their places", () => {
  const { issues, changes } = convert("pcre2", raw`/ab(?<n>c)\K/`, "python");
  expect(issues).toMatchObject([{ position: { start: 9, end: 11 } }]);
  expect(issues[0]?.message.values[0]).toMatchObject({ content: raw`\K`, kind: "code" });
  expect(changes).toMatchObject([
    {
      kind: "regex",
      source: "(?<n>c)",
      target: "(?P<n>c)",
      position: { start: 2, end: 9 },
      owned: {
        after: [
          { start: 2, end: 8 },
          { start: 9, end: 10 },
        ],
      },
    },
  ]);
});

test("a name that the target refuses is simplified, and its references follow", () => {
  const { text, codes, captures } = convert("pcre2", raw`/(?<a_é>x)\k<a_é>/u`, "java");
  expect([text, [...captures.values()]]).toEqual([raw`/(?<a>x)\k<a>/`, [{ name: "a", number: 1 }]]);
  expect(codes).toEqual(["capture-name-semantics"]);
});

test.each(["/a)(?<n>b/", raw`/(a)\2/`])(
  "%s has an error and is converted as far as it goes",
  (pattern) => {
    const { status, codes } = convert("pcre2", pattern, "python");
    expect(status).toBe("incompatible");
    expect(codes).toContain("target-syntax-unsupported");
  },
);

test.each<[string, RegexFlavor, target: string, status: string]>([
  // Named groups have the last numbers in .NET.
  [`\${year}0$2`, "dotnet", `\${year}0\${1}`, "converted"],
  [`\${2}0`, "javascript", "$020", "converted"],
  ["$2x", "golang", `\${2}x`, "converted"],
  ["a $$", "python", "a $", "converted"],
  [raw`\u$1`, "java", raw`\u$1`, "incompatible"],
  ["", "java", "", "compatible"],
])("the replacement %j for %s is %j", (replacement, targetFlavor, target, status) => {
  const { replacement: converted } = convertRegex(
    { regex: "(?<year>a)(b)", flags: "gx", sourceFlavor: "pcre2", replacement },
    { targetFlavor },
  );
  expect(converted).toMatchObject({ target, status });
});
