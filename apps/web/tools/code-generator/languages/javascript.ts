// biome-ignore-all lint/suspicious/noTemplateCurlyInString: the generated programs have templates of their own.
import type { Token } from "@sievelab/regex-parser";
import { normalizeFlags } from "../../../engines/index.ts";
import type {
  CodeLanguage,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { getJavaScriptTestFlags } from "../writing/flags.ts";
import { quoteJson } from "../writing/quote-text.ts";
import { doubleDollars, readsWithoutEscapes } from "../writing/replacement-syntax.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { when, writeCode } from "../writing/write-code.ts";

/** The pattern between slashes; null when the host's own engine refuses it. */
function toRegexLiteral(regex: string, flags: string): string | null {
  try {
    // The engine's own string form escapes what a literal cannot hold: `a/b` with `g` becomes
    // `/a\/b/g`, and an empty pattern becomes `/(?:)/` rather than the start of a comment.
    return String(new RegExp(regex, flags));
  } catch {
    // The caller then falls back to the `new RegExp` form, so a program is still produced and the
    // error surfaces when it runs.
    return null;
  }
}

/**
 * When a literal exists, the constructor form is kept above it as a comment; otherwise the
 * constructor is the code. In substituting mode `isGlobal` is not consulted, because `replace`
 * follows the `g` flag of the regex itself. In listing mode the `while` loop ends only if `exec`
 * moves `lastIndex`, so `isGlobal` has to come with a flag that makes it do so.
 */
function generateProgram({ regex, isGlobal, isSubstituting, ...input }: ProgramInput): string {
  const flags = normalizeFlags("javascript", input.flags);
  const construction = `new RegExp(${quoteJson(regex)}, ${quoteJson(flags)})`;
  const literal = toRegexLiteral(regex, flags);
  // In these modes an empty match must advance by a whole code point. Before an emoji such as
  // U+1F600 the step is 2, as a step of 1 would land inside its surrogate pair. At the end of the
  // input `codePointAt` gives undefined, which counts as 0, so the step is 1 and the next `exec`
  // returns null.
  const isUnicode = /[uv]/.test(flags);
  // One regex object serves all the test strings, so `lastIndex` is reset for each. With the
  // sticky flag and no `g`, a match ending at 3 would otherwise make the next string start at 3.
  return writeCode([
    "// Save as regex-example.js and run: node regex-example.js",
    literal && `// const regex = ${construction};`,
    `const regex = ${literal ?? construction};`,
    "const testStrings = [",
    input.testStrings.map(
      ({ name, value }) => `{ name: ${quoteJson(name)}, value: ${quoteJson(value)} },`,
    ),
    "];",
    isSubstituting && `const substitution = ${quoteJson(input.substString)};`,
    "",
    "for (const { name, value: input } of testStrings) {",
    [
      "console.log(`Input: ${name}`);",
      "",
      "regex.lastIndex = 0;",
      ...when(
        isSubstituting,
        "const result = input.replace(regex, substitution);",
        "",
        "// Process the substitution result here.",
        "console.log(`Result: ${result}`);",
      ),
      ...when(
        !isSubstituting,
        "let matchCount = 0;",
        "let match;",
        "",
        `${isGlobal ? "while" : "if"} ((match = regex.exec(input)) !== null) {`,
        [
          "matchCount++;",
          "",
          "// Process this match here. match[0] is the full match; match[1], ... are captures.",
          "console.log(`Match ${matchCount}: ${match[0]}`);",
          "console.log(`  Range: ${match.index}-${match.index + match[0].length} (UTF-16 code units)`);",
          "",
          "for (let group = 1; group < match.length; group++) {",
          ['console.log(`  Group ${group}: ${match[group] ?? "<unmatched>"}`);'],
          "}",
          "",
          "for (const [group, value] of Object.entries(match.groups ?? {})) {",
          ['console.log(`  Group ${group}: ${value ?? "<unmatched>"}`);'],
          "}",
          ...when(
            isGlobal,
            "",
            "// Advance after an empty match to avoid an infinite loop.",
            "if (match.index === regex.lastIndex) {",
            [
              isUnicode
                ? "regex.lastIndex += (input.codePointAt(regex.lastIndex) ?? 0) > 0xffff ? 2 : 1;"
                : "regex.lastIndex++;",
            ],
            "}",
          ),
        ],
        "}",
        "",
        'if (matchCount === 0) console.log("No matches.");',
      ),
    ],
    "}",
  ]);
}

/**
 * The generated file imports `node:assert/strict`, so `equal` and `notEqual` compare without
 * coercion.
 */
const testWords: TestWords = {
  quote: quoteJson,
  DOES_MATCH: () => "assert.notEqual(match, null);",
  DOES_NOT_MATCH: () => "assert.equal(match, null);",
  // Works only because the template turns undefined into null with `?? null`; strict equality
  // would tell the two apart. A group number beyond the pattern's groups ends up as null the same
  // way.
  IS_NULL: () => "assert.equal(actual, null);",
  EQUALS: (expected) => `assert.equal(actual, ${expected});`,
  // Calling a method on null would throw a TypeError, so the `isCompared` assertion comes before
  // this one and the two below.
  CONTAINS: (expected) => `assert.ok(actual.includes(${expected}));`,
  STARTS_WITH: (expected) => `assert.ok(actual.startsWith(${expected}));`,
  ENDS_WITH: (expected) => `assert.ok(actual.endsWith(${expected}));`,
};

/**
 * The pattern stays a string and each test builds its own RegExp. No `lastIndex` carries over
 * between tests, and a pattern the engine refuses fails inside the tests instead of while the file
 * loads.
 */
function generateTests({ regex, flags, tests }: TestFileInput): string {
  return writeCode(
    [
      "// Save as regex.test.mjs and run: node --test regex.test.mjs",
      "import test from 'node:test';",
      "import assert from 'node:assert/strict';",
      "",
      `const pattern = ${quoteJson(regex)};`,
      `const flags = ${quoteJson(getJavaScriptTestFlags(flags))};`,
      ...writeTests(tests, testWords, ({ name, text, group, isGrouped, isCompared, assertion }) => [
        "",
        `test(${name}, () => {`,
        [
          `const match = new RegExp(pattern, flags).exec(${text});`,
          "",
          ...when(
            isGrouped,
            'assert.notEqual(match, null, "Expected a match");',
            `const actual = match[${group}] ?? null;`,
            "",
          ),
          isCompared && 'assert.notEqual(actual, null, "Expected a participating capture");',
          assertion,
        ],
        "});",
      ]),
    ],
    2,
  );
}

const replacement: ReplacementSyntax = {
  readsAsTyped: readsWithoutEscapes("javascript"),
  writeText: doubleDollars,
  writeReference: ({ number }, next) => {
    // JavaScript reads at most two digits after the dollar sign, so `$100` could mean group 10 and
    // a `0`. Null tells the caller that no reference can be written.
    if (number > 99) return null;
    // Group 1 before the text `0` becomes `$01`, giving `$010`, which reads as group 1 and then
    // `0`. Group 12 already fills both digits, so the padding leaves it alone.
    return /^\d/.test(next) ? `$${String(number).padStart(2, "0")}` : `$${number}`;
  },
  insertions: { "full-match": "$&", "precedes-match": "$`", "follows-match": "$'" },
};

/** Groups that switch flags are young: Node 20 and browsers of 2024 stop at them. */
function isReadByMost({ kind }: Token): boolean {
  return kind !== "modifier";
}

export const javascript: CodeLanguage = {
  reference: "https://developer.mozilla.org/en-US/docs/Web/JavaScript/Guide/Regular_expressions",
  syntax: "javascript",
  // A pattern already in the JavaScript flavor is read without the extra filter. One from another
  // flavor is read as JavaScript too, but with the check that returns false for modifier groups.
  getReader: (flavor) =>
    flavor === "javascript" ? { flavor } : { flavor: "javascript", isRead: isReadByMost },
  program: { filename: "regex-example.js", generate: generateProgram },
  replacement,
  testFile: {
    filename: "regex.test.mjs",
    framework: { name: "node:test", url: "https://nodejs.org/api/test.html" },
    generate: generateTests,
  },
};
