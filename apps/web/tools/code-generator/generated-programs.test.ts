// biome-ignore-all lint/suspicious/noTemplateCurlyInString: many languages write variables like this.
import type { RegexFlavor } from "@sievelab/regex-parser";
import type { UnitTest } from "@sievelab/schemas";
import { describe, expect, test } from "vitest";
import { openEngine } from "../../../../engines/open-engine.ts";
import { getMatchGroupRange, type MatchGroup, MatchResult } from "../../engines/index.ts";
import type { ProgramRequest } from "./code-language.ts";
import type { CodeLanguageKey } from "./code-language-names.ts";
import { generateCode } from "./code-languages.ts";
import { isInstalled, programToolchains, runSource, testToolchains } from "./toolchains.fixture.ts";

const { raw } = String;

/** Texts that would leave a literal which is written carelessly. */
const nastyTexts = [
  "plain words, twice",
  `"double" 'single' \`back\` """three"""`,
  "$name ${name} $(id) @list #{1 + 1} #$x %s {0} \\(x)",
  "ends with a backslash \\",
  "a%20b %s %d %% 100%",
  "\\n \\u0041 \\x41 \\\\ \\'",
  "\nlines\nand\r\nmore\tof them",
  "quiet ends \u2028 \u2029 \u0085 \ufeff \u007f",
  "é ß 漢字 😀 👩‍👩‍👧",
  `?> */ // -- ]]> )svlb" )svlb_0" EOF`,
  "",
];

const longText = `${"ß, ".repeat(24_000)}end`;

interface Target {
  key: CodeLanguageKey;
  flavor: RegexFlavor;
  unit: "UTF-16 code units" | "characters" | "code points" | "bytes";
  /** Where the program lists groups by name, beside those by number. */
  names?: "after" | "before";
  /** How a pattern names a group here. */
  opener?: string;
}

const targets: readonly Target[] = [
  { key: "javascript", flavor: "javascript", unit: "UTF-16 code units", names: "after" },
  {
    ...{ key: "python", flavor: "python", unit: "code points", names: "after" },
    opener: "(?P<word>",
  },
  { key: "perl", flavor: "pcre2", unit: "characters", names: "after" },
  { key: "php", flavor: "pcre2", unit: "bytes", names: "before" },
  { key: "java", flavor: "java", unit: "UTF-16 code units", names: "after" },
  { key: "golang", flavor: "golang", unit: "bytes", names: "after", opener: "(?P<word>" },
  { key: "rust", flavor: "rust", unit: "bytes", names: "after", opener: "(?P<word>" },
  { key: "ruby", flavor: "pcre2", unit: "characters", names: "after" },
  { key: "cpp", flavor: "posix_ere", unit: "bytes" },
  { key: "cpp_std_regex", flavor: "posix_ere", unit: "bytes" },
];

function measure(text: string, unit: Target["unit"]): number {
  if (unit === "UTF-16 code units") return text.length;
  return unit === "bytes" ? Buffer.byteLength(text) : [...text].length;
}

function describeGroup(name: string | number, { isParticipating, content }: MatchGroup): string {
  return `  Group ${name}: ${isParticipating ? content : "<unmatched>"}`;
}

/** What a program prints that finds just what the editor shows. */
async function describeMatches({ flavor, unit, names }: Target, input: ProgramRequest) {
  const engine = await openEngine(flavor);
  const { regex, flags, delimiter } = input;
  const options = { flavor, isDebugging: false, calculateSteps: false };
  const lines = input.testStrings.flatMap(({ name, value }) => {
    const run = engine.match({ regex, flags, delimiter, testString: value }, options);
    const matches = new MatchResult(run.packedMatchResult, value).getMatchResult();
    const describeMatch = ([match, ...groups]: readonly MatchGroup[], index: number) => {
      const range = getMatchGroupRange(match!)!;
      const [start, end] = [range.start, range.end].map((offset) =>
        measure(value.slice(0, offset), unit),
      );
      const numbered = groups.map((group) => describeGroup(group.groupNum, group));
      const named = names ? groups.map((group) => describeGroup("word", group)) : [];
      return [
        `Match ${index + 1}: ${match!.content}`,
        `  Range: ${start}-${end} (${unit})`,
        ...(names === "before" ? [...named, ...numbered] : [...numbered, ...named]),
      ];
    };
    return [
      `Input: ${name}`,
      ...(matches.length > 0 ? matches.flatMap(describeMatch) : ["No matches."]),
    ];
  });
  return `${lines.join("\n")}\n`;
}

async function describeReplacements(input: ProgramRequest) {
  const { flavor } = input;
  const engine = await openEngine(flavor);
  const lines = input.testStrings.flatMap(({ name, value }) => {
    const { result } = engine.substitute({ ...input, testString: value }, { flavor });
    return [`Input: ${name}`, `Result: ${result}`];
  });
  return `${lines.join("\n")}\n`;
}

function createInput(target: Target, rest: Partial<ProgramRequest>): ProgramRequest {
  const { flavor, opener = flavor === "posix_ere" ? "(" : "(?<word>" } = target;
  return {
    flavor,
    flags: "g",
    delimiter: flavor === "rust" ? "#" : "/",
    regex: `${opener}[a-zA-Z0-9"'\\\\$@#{]+)\\]?\\}?`,
    substString: "",
    isSubstituting: false,
    isGlobal: true,
    testStrings: [...nastyTexts, longText].map((value, index) => ({
      name: value.length > 1000 ? "long" : `${index} ${value.replace(/[\r\n]/g, " ")}`,
      value,
    })),
    ...rest,
  };
}

function generate(key: CodeLanguageKey, input: ProgramRequest) {
  const result = generateCode(key, { mode: "regex", input });
  if (result.status !== "ready") throw new Error(result.message);
  return { ...result, toolchain: programToolchains[key]! };
}

// Most of the time goes to compilers: one language does not wait for the other.
describe.concurrent.each(targets)("$key", (target) => {
  const { key } = target;
  const testWhereInstalled = isInstalled(programToolchains[key]!) ? test.sequential : test.skip;

  testWhereInstalled("a program finds what the editor shows, whatever the texts hold", async () => {
    const input = createInput(target, {});
    const { toolchain, filename, code } = generate(key, input);
    const run = await runSource(toolchain, filename, code);
    expect(run.output).toBe(await describeMatches(target, input));
  });

  testWhereInstalled("a program replaces as the editor does", async () => {
    const input = createInput(target, {
      isSubstituting: true,
      // No language but Perl's relatives reads what is written for the editor's usual flavour as it stands.
      ...(target.flavor === "posix_ere"
        ? {}
        : {
            ...{ flavor: "pcre2", delimiter: "/" },
            regex: raw`(?<word>\b[a-zA-Z\d"'\\$@#\/]++\x{20}?)(?:\h*\z)?`,
          }),
      substString: "<${1}1\\n$&\\$1\\\\>",
    });
    const { toolchain, filename, code } = generate(key, input);
    const run = await runSource(toolchain, filename, code);
    expect(run.output).toBe(await describeReplacements(input));
  });
});

test("grep and sed find and replace with the basic syntax", async () => {
  const texts = nastyTexts.map((value, index) => ({ name: `${index}`, value }));
  const input: ProgramRequest = {
    ...{ flavor: "posix_bre", flags: "gm", delimiter: '"', isGlobal: true },
    ...{ regex: raw`\([a-z"'$/]\{1,\}\)`, substString: "/&$1", testStrings: texts },
    isSubstituting: false,
  };
  const grep = generate("grep", input);
  const { output: found } = await runSource(grep.toolchain, grep.filename, grep.code);
  const lines = found.split("\n").filter((line) => line.startsWith("Match "));
  const expected = texts.flatMap(({ value }) => value.match(/[a-z"'$/]+/g) ?? []);
  expect(lines.map((line) => line.replace(/^Match \d+: /, ""))).toEqual(expected);

  const replacing = { ...input, isSubstituting: true };
  const sed = generate("SED", replacing);
  const { output: replaced } = await runSource(sed.toolchain, sed.filename, sed.code);
  expect(replaced).toBe(await describeReplacements(replacing));
});

test.each<[regex: string, flags: string, found: string[], text?: string]>([
  ["a b # both\n| (?# or\n) c", "gx", ["ab", "c"]],
  ["(*UTF)a b", "gx", ["ab"]],
  ["a b|a\nb", "g", ["a b"]],
  [raw`\b\w+`, "gu", ["Zoë", "Öz"], "Zoë Öz"],
  [raw`\S+`, "g", ["Zoë", "Öz"], "Zoë Öz"],
  [".{3}", "g", ["Zoë", " Öz"], "Zoë Öz"],
])(
  "grep finds %j on one line, whatever the locale",
  async (regex, flags, found, value = "a b ab\nc") => {
    const { toolchain, filename, code } = generate("grep", {
      ...{ flavor: "pcre2", regex, flags, delimiter: "/", isGlobal: true },
      ...{ isSubstituting: false, substString: "", testStrings: [{ name: "", value }] },
    });
    for (const locale of ["C", "C.UTF-8"]) {
      const source = `export LC_ALL=${locale}\n${code}`;
      const { output } = await runSource(toolchain, filename, source);
      expect(output.match(/(?<=Match \d+: ).*/g)).toEqual(found);
    }
  },
);

const casesByLanguage: [key: CodeLanguageKey, flavor: RegexFlavor, regex: string, flags: string][] =
  [
    ["SED", "pcre2", raw`\b(\w+) \1\b`, "g"],
    ["SED", "javascript", raw`\d`, ""],
    ["ruby", "pcre2", raw`\b\w+`, "g"],
    ["ruby", "javascript", "[äöß]|[à-ÿ]x|straße", "gi"],
    ["perl", "javascript", "[äöß]|straße", "gi"],
    ["php", "pcre2", "x?", "g"],
    ["perl", "pcre2", "(?i)ß", "gu"],
    ["SED", "posix_bre", raw`\b[A-Z]`, "g"],
    ["cpp", "golang", raw`(?m)^(?P<first>\pL+)|[\p{N}_]+$`, "g"],
    ["cpp_std_regex", "java", "[a-z&&[^aeiou]]+", "g"],
  ];

test.each(casesByLanguage.filter(([key]) => isInstalled(programToolchains[key]!)))(
  "%s replaces for %s /%s/%s what the editor replaces",
  async (key, flavor, regex, flags) => {
    const text = "the the 12 cats\n34 STRASSEN, eine Straße, Ärger, Óx";
    const input: ProgramRequest = {
      ...{ flavor, regex, flags, delimiter: "/", isGlobal: flags.includes("g") },
      ...{ isSubstituting: true, substString: "-", testStrings: [{ name: "", value: text }] },
    };
    const { toolchain, filename, code } = generate(key, input);
    const { output } = await runSource(toolchain, filename, code);
    expect(output).toBe(await describeReplacements(input));
  },
);

test.skipIf(!isInstalled(programToolchains.php!)).each([
  ["^(.{2}).*$", "$1.", "Jö."],
  ["[^A-Za-z ]", "_", "J_rg M_ller"],
  ["x*", "-", "-J-ö-r-g- -M-ü-l-l-e-r-"],
  [raw`\h`, "_", "à_la", "à la"],
  [raw`"(?:[^"\\]|\\.)*"`, "long", "long", `"${"ab".repeat(50_000)}"`],
])(
  "PHP replaces %s in a later text with other letters",
  async (...[regex, substString, result, text = "Jörg Müller"]) => {
    const { toolchain, filename, code } = generate("php", {
      ...{ flavor: "pcre2", regex, flags: "g", delimiter: "/", isGlobal: true },
      ...{ isSubstituting: true, substString, testStrings: [{ name: "", value: "John" }] },
    });
    const { output } = await runSource(toolchain, filename, code.replace("John", text));
    expect(output).toContain(`Result: ${result}\n`);
  },
);

test.each(["[[:alnum:]/]+", "[]/]+", "[^]/]+", "[a]/"])(
  "sed replaces %s as the editor",
  async (regex) => {
    const input: ProgramRequest = {
      ...{
        flavor: "posix_ere",
        regex,
        flags: "gm",
        delimiter: '"',
        isGlobal: true,
      },
      ...{
        isSubstituting: true,
        substString: "<$&>",
        testStrings: [{ name: "", value: "a/b\\]/" }],
      },
    };
    const { toolchain, filename, code } = generate("SED", input);
    const { output } = await runSource(toolchain, filename, code);
    expect(output).toBe(await describeReplacements(input));
  },
);

const unitTests: readonly UnitTest[] = [
  { target: "regex", criteria: "DOES_MATCH", testString: 'say "ab"', compareString: "" },
  { target: "regex", criteria: "DOES_NOT_MATCH", testString: "#{x} $y", compareString: "" },
  { target: "full-match", criteria: "EQUALS", testString: "x ab", compareString: "ab" },
  { target: 1, criteria: "CONTAINS", testString: "ab", compareString: "a" },
  { target: 1, criteria: "STARTS_WITH", testString: "ab", compareString: "" },
  { target: 2, criteria: "ENDS_WITH", testString: "abc'\\", compareString: "c'\\" },
  { target: 2, criteria: "IS_NULL", testString: "ab\n", compareString: "" },
].map(
  (test, index) =>
    ({ ...test, key: `${index}`, description: index ? `"${index}" $x` : null }) as UnitTest,
);

/** Each expects a nasty text behind the first letter. */
const nastyTests = nastyTexts.map(
  (text, index): UnitTest => ({
    ...{ key: `nasty ${index}`, description: text, target: 3, criteria: "ENDS_WITH" },
    ...{ testString: `z${text}`, compareString: text },
  }),
);

const failingTest = { ...unitTests[2]!, compareString: "b" } as UnitTest;

const frameworks = Object.entries(testToolchains);

describe.concurrent.each(frameworks)("unit tests for %s", (key, toolchain) => {
  test.skipIf(!isInstalled(toolchain))("pass and fail where the editor's do", async () => {
    const run = (tests: readonly UnitTest[]) => {
      const result = generateCode(key as CodeLanguageKey, {
        mode: "unitTests",
        input: {
          regex: raw`(ab)(c'\\)?|(z[\S\s]*)`,
          flags: "g",
          delimiter: "/",
          flavor: "pcre2",
          tests,
        },
      });
      if (result.status !== "ready") throw new Error(result.message);
      return runSource(toolchain, result.filename, result.code);
    };
    expect(await run([...unitTests, ...nastyTests])).toMatchObject({ succeeded: true });
    const failed = await run([...unitTests, failingTest]);
    expect(failed.succeeded).toBe(false);
    expect(failed.output).toMatch(/"2" \$x|test_?8|Equals|EQUALS/);
  });
});
