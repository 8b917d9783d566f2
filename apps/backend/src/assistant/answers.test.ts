/*
 * Checks how the free text of a language model is turned into a proposal for a regex or a
 * pipeline, and which parts are given up when it is malformed, cut off or out of range. The tables
 * feed a text to a reader together with what is open in the editor, since members that are left
 * out, escapes and flags depend on that. Regex answers go through a helper that turns a refusal
 * into null and drops empty lists, so a row names just what came through. Pipeline answers are
 * compared directly, because there the open layers decide what is kept. The last cases feed very
 * long, broken texts and pass if reading ends in time.
 */
import type { PipelineLayer, RegexData } from "@sievelab/schemas";
import { ASSISTANT_LIMITS } from "@sievelab/shared";
import { describe, expect, test } from "vitest";
import { readPipelineAnswer } from "./pipeline-answer.ts";
import { readRegexAnswer } from "./regex-answer.ts";

/**
 * Keeps backslashes as they are typed. In a JSON text written this way `\\d` is still two
 * backslashes, which parsing turns into the single one of the pattern.
 */
const raw = String.raw;

/**
 * The regex that is open when an answer arrives. Its delimiter decides what gets escaped, and its
 * flags can show up in a result: `/…/gi` in an answer becomes "gmi" here, because the "m" of "gm"
 * stays.
 */
const present: RegexData = { regex: "old", flags: "gm", flavor: "pcre2", delimiter: "/" };

/** What comes of an answer, without ids and what is not there; null when it is refused. */
function readRegex(answer: string, more: Partial<RegexData> = {}) {
  // Whatever the reader throws ends as null, so a row that expects null proves a refusal but not
  // which error it was.
  try {
    // These three are lists even when nothing was found. They are taken out of the rest so that
    // they can be left out when empty, which spares the rows below from naming them.
    const { tests, testStrings, unread, ...rest } = readRegexAnswer(answer, {
      ...present,
      ...more,
    });
    // The round trip through JSON removes members that are undefined. The ids of unit tests are
    // taken off as well, because the expected values below have none.
    return JSON.parse(
      JSON.stringify({
        ...rest,
        ...(tests.length > 0 && { tests: tests.map(({ id: _, ...unitTest }) => unitTest) }),
        ...(testStrings.length > 0 && { testStrings }),
        ...(unread.length > 0 && { unread }),
      }),
    );
  } catch {
    return null;
  }
}

/**
 * The same answer twice: here as the value to expect, below as the text a model would send. Rows
 * that expect this value vary the wrapping or the spelling, not the content.
 */
const plain = { message: "So.", regex: raw`\d+` };
const json = raw`{"message":"So.","regex":"\\d+"}`;
const long = (length: number) => "a".repeat(length);

describe("an answer about a pattern is read as the model meant it", () => {
  // Expected is what is left after reading, or null for a refusal. A damaged member is named in
  // unread while the others are kept; a text is refused when it is cut off within the message or
  // holds nothing that was asked for. Without any JSON, the whole text becomes the message.
  test.each<[name: string, answer: string, expected: object | null]>([
    ["as asked for", json, plain],
    ["over several lines", JSON.stringify(plain, null, 2), plain],
    ["in a block of code", `\`\`\`json\n${json}\n\`\`\``, plain],
    ["in a block of code without a language", `\`\`\`\n${json}\n\`\`\`\n`, plain],
    ["in a block of code on one line", `\`\`\`json ${json} \`\`\``, plain],
    ["after a sentence", `Sure! Here's the "JSON" you {asked} for:\n\n${json}`, plain],
    ["before a sentence", `${json}\n\nThis matches \`a{2}\`, too. {"x"}`, plain],
    ["after thoughts", `<think>\nDigits? {"regex":"x"}\n</think>\n\n${json}`, plain],
    ["after thoughts whose begin is missing", `Okay, "digits".\n</think>\n${json}`, plain],
    ["in a record around it", `{"answer": ${json}}`, plain],
    ["in a list", `[${json}]`, plain],
    ["in two records", raw`{"message":"So."} {"regex":"\\d+"}`, plain],
    ["with a comma too many", raw`{"message":"So.","regex":"\\d+",}`, plain],
    ["with comments", `{"message":"So.", // see "a"\n${json.slice(1)}`, plain],
    ["with words of another language", raw`{"message":"So.","regex":"\\d+","flags":None}`, plain],
    ["with backslashes written once", raw`{"message":"So.","regex":"\d+"}`, plain],
    [
      "with a word boundary written once",
      raw`{"message":"So.","regex":"\b\u{41}\.\b"}`,
      { message: "So.", regex: raw`\b\u{41}\.\b` },
    ],
    ["with bare line breaks in a text", '{"message":"a\n\tb"}', { message: "a\n\tb" }],
    [
      "with bare quotes in a text",
      raw`{"message":"Use "a" here.","regex":"a"}`,
      { message: 'Use "a" here.', regex: "a" },
    ],
    ["without JSON", "It matches **digits**.", { message: "It matches **digits**." }],
    ["without JSON, with quantifiers", "{2} or [a-z]{2,3}", { message: "{2} or [a-z]{2,3}" }],
    [
      "cut off within the pattern",
      raw`{"message":"So.","flags":"g","regex":"\\d`,
      { message: "So.", flags: "g", unread: ["regex"] },
    ],
    [
      "cut off within a list",
      raw`{"message":"So.","testStrings":["a","b`,
      { message: "So.", testStrings: [{ value: "a" }], unread: ["testStrings"] },
    ],
    [
      "with one member that is no JSON",
      raw`{"message":"So.","regex":'\\d+',"flags":"g"}`,
      { message: "So.", flags: "g", unread: ["regex"] },
    ],
    ["cut off within the message", '{"message":"So it mat', null],
    ["cut off within thoughts", "<think>Digits, or perhaps", null],
    ["empty", " \n", null],
    ["without anything that was asked for", '{"name":"a","arguments":{}}', null],
    ["with a record for a message", '{"message":{"text":"a"}}', null],

    [
      "null for what stays",
      '{"message":"So.","regex":null,"flags":null,"replacement":null,"operation":null,"tests":null,"testStrings":null}',
      { message: "So." },
    ],
    [
      "an empty text for what stays",
      '{"message":"So.","regex":"","flags":"","replacement":"","operation":"match","tests":[]}',
      { message: "So.", operation: "match" },
    ],
    ["no flags at all", '{"message":"So.","flags":""}', { message: "So.", flags: "" }],
    [
      "extra members",
      '{"message":"So.","regex":"a","confidence":0.9}',
      { message: "So.", regex: "a" },
    ],
    ["no message", '{"regex":"a"}', { message: "", regex: "a" }],
    ["flags with commas", '{"message":"So.","flags":"g, i"}', { message: "So.", flags: "gi" }],
    [
      "flags that are no letters",
      raw`{"message":"So.","flags":"g\" onload=\"a"}`,
      { message: "So.", unread: ["flags"] },
    ],
    [
      "an operation that is none",
      '{"message":"So.","regex":"a","operation":"find"}',
      { message: "So.", regex: "a" },
    ],
    [
      "too long a pattern",
      JSON.stringify({ message: "So.", regex: long(4001) }),
      { message: "So.", unread: ["regex"] },
    ],
    [
      "a number for the replacement",
      '{"message":"So.","replacement":7,"operation":"substitution"}',
      { message: "So.", replacement: "7", operation: "substitution" },
    ],
    [
      "a replacement with line breaks, which has one line in the window",
      raw`{"message":"So.","replacement":"$0\n"}`,
      { message: "So.", replacement: raw`$0\n` },
    ],

    [
      "a pattern in slashes with flags",
      raw`{"message":"So.","regex":"/a\\/\\d[/]/gi"}`,
      { message: "So.", regex: raw`a\/\d[\/]`, flags: "gmi" },
    ],
    ["a pattern in a raw string", raw`{"message":"So.","regex":"r\"\\d+\""}`, plain],
    ["a path", '{"message":"So.","regex":"/usr/"}', { message: "So.", regex: raw`\/usr\/` }],
  ])("%s", (_, answer, expected) => {
    expect(readRegex(answer)).toEqual(expected);
  });

  // A test of the whole regex compares no text, so its compareString is empty, and rows below
  // expect other values there to become empty. The variant after it compares group 1 with "1" and
  // therefore needs both a target and a text.
  const wholeTest = {
    description: null,
    testString: "a1",
    target: "regex",
    criteria: "DOES_MATCH",
    compareString: "",
  };
  const groupTest = { ...wholeTest, target: 1, criteria: "EQUALS", compareString: "1" };

  // Undefined means that no unit test was left, as the helper drops an empty list. That is what a
  // target by group name and a record in place of a list come to.
  test.each<[name: string, tests: unknown, expected: object[] | undefined]>([
    ["complete", [groupTest], [groupTest]],
    ["without a description", [{ ...groupTest, description: undefined }], [groupTest]],
    ["without a text to compare", [{ ...wholeTest, compareString: null }], [wholeTest]],
    [
      "with a text that is compared with nothing",
      [{ ...wholeTest, compareString: "1" }],
      [wholeTest],
    ],
    ["with an id", [{ ...groupTest, id: "1", passed: true }], [groupTest]],
    ["with a number as text", [{ ...groupTest, target: "1" }], [groupTest]],
    ["with a text as number", [{ ...groupTest, compareString: 1 }], [groupTest]],
    ["without a target", [{ testString: "a1", criteria: "DOES_MATCH" }], [wholeTest]],
    ["for group 0", [{ ...groupTest, target: 0 }], [{ ...groupTest, target: "full-match" }]],
    [
      "of the match, by the wrong name",
      [{ ...groupTest, target: "regex" }],
      [{ ...groupTest, target: "full-match" }],
    ],
    ["more than allowed", Array(13).fill(wholeTest), Array(12).fill(wholeTest)],
    ["one of which means nothing", [{ testString: "a" }, "a", groupTest], [groupTest]],
    ["for a group by its name", [{ ...groupTest, target: "year" }], undefined],
    ["a record instead of a list", { 0: groupTest }, undefined],
  ])("unit tests: %s", (_, tests, expected) => {
    // Compares nothing but the tests, so what the reader reports as unread does not matter to
    // these rows.
    expect(readRegex(JSON.stringify({ message: "So.", tests })).tests).toEqual(expected);
  });

  // The spread adds seven texts of one letter to the four entries before it, eleven in all. The
  // empty record has no value and is skipped, so "c" takes the fourth place, and the rest is cut
  // at the limit. The name of 130 letters is shortened instead of being refused.
  test("test strings: records and bare texts, the first eight", () => {
    const testStrings = [
      { name: null, value: "a" },
      "b",
      { name: long(130), value: 3 },
      {},
      ..."cdefghi",
    ];
    // There is no message in this answer: test strings alone are enough for it to be read.
    const { testStrings: read } = readRegex(JSON.stringify({ testStrings }));
    expect(read.slice(0, 4)).toEqual([
      { value: "a" },
      { value: "b" },
      { name: long(ASSISTANT_LIMITS.nameLength), value: "3" },
      { value: "c" },
    ]);
    expect(read).toHaveLength(ASSISTANT_LIMITS.testStringCount);
  });
});

// Each row gives the place, the pattern as the model wrote it and the pattern as it fits there. An
// escape that exists is not doubled, and `\Q…\E` stays as it is. Where a backslash before the
// delimiter is no valid escape, as for a quote in JavaScript with the flag u, or cannot keep a raw
// string open, as in Rust and Go, a code such as `\x22` is used. In a bracket of POSIX a backslash
// is an ordinary character, so the quote there is left alone.
test.each<[Partial<RegexData>, written: string, fitted: string]>([
  [{}, raw`https?://\S+`, raw`https?:\/\/\S+`],
  [{}, raw`https?:\/\/\S+`, raw`https?:\/\/\S+`],
  [{}, raw`\Qa/b\E[/]`, raw`\Qa/b\E[\/]`],
  [{ delimiter: "~" }, "a~/", raw`a\~/`],
  [{ flavor: "javascript" }, "[/]/", raw`[/]\/`],
  [{ flavor: "javascript", delimiter: '"', flags: "u" }, '"', raw`\x22`],
  [{ flavor: "python", delimiter: '"' }, '"[^"]*"', raw`\"[^\"]*\"`],
  [{ flavor: "python", delimiter: '"""' }, 'a"b', 'a"b'],
  [{ flavor: "java", delimiter: '"' }, 'a"', raw`a\"`],
  [{ flavor: "dotnet", delimiter: '"' }, raw`"\"`, '""""'],
  [{ flavor: "rust", delimiter: '"' }, raw`"[^\"]`, raw`\x22[^\x22]`],
  [{ flavor: "rust", delimiter: "#" }, 'a"#"', raw`a\x22\x23"`],
  [{ flavor: "golang", delimiter: "`" }, "`[^`]", raw`\x60[^\x60]`],
  [{ flavor: "posix_ere", delimiter: '"' }, '"[^"]', raw`\"[^"]`],
])("a pattern is fitted between the delimiters of %o: %s", (place, regex, fitted) => {
  // The place overrides members of the open regex; what a row does not name, such as the flags
  // "gm", comes from there.
  expect(readRegex(JSON.stringify({ regex }), place).regex).toBe(fitted);
});

// The flags "gi" become "giu" although the model did not ask for u, and the replacement is escaped
// for its delimiter just like a pattern.
test("what Rust demands is added", () => {
  const answer = JSON.stringify({ regex: ".", flags: "gi", replacement: '"$1"' });
  expect(readRegex(answer, { flavor: "rust", delimiter: '"' })).toMatchObject({
    flags: "giu",
    replacement: raw`\"$1\"`,
  });
});

/**
 * It is disabled, unlike a new layer, so a result with `disabled: true` shows that the value came
 * from the open layer and not from a default.
 */
const trim: PipelineLayer = {
  ...{
    key: "t",
    name: "Trim",
    disabled: true,
    type: "text",
    operation: "trim-lines",
    settings: {},
  },
};
/**
 * Delimiter and flavor differ from the "/" and "pcre2" that a new layer gets below. A row that
 * keeps them therefore proves that the open layer was found by its key.
 */
const replace: PipelineLayer = {
  ...{ key: "r", name: null, disabled: false, type: "regex", operation: "replace", settings: {} },
  ...{ regex: "a", flags: "g", delimiter: "~", flavor: "pcre", substitution: "b" },
};
/**
 * What a new layer gets when the answer names neither. Its key is missing here because no row can
 * foretell it.
 */
const added = { name: null, disabled: false };

// Null stands for an answer that proposes no layers at all. The last column holds what could not
// be used, called by its name if it has one and otherwise by its operation: "Up" in one row,
// "climb" in another. A known layer whose change makes no sense stays as it was, here behind the
// one that was read.
test.each<[name: string, layers: unknown, expected: object[] | null, unread?: string[]]>([
  ["as they were", [trim, replace], [trim, replace]],
  ["by their keys alone", [{ key: "r" }, { key: "t", name: null }], [replace, trim]],
  ["changed in one member", [{ key: "r", regex: "c" }], [{ ...replace, regex: "c" }]],
  [
    "new, without what is usual",
    [{ operation: "trim-lines" }, { type: "regex", operation: "replace", regex: "a/b" }],
    [
      { ...added, type: "text", operation: "trim-lines", settings: {} },
      {
        ...{ ...added, type: "regex", operation: "replace", settings: {}, substitution: "" },
        ...{ regex: raw`a\/b`, flags: "gm", delimiter: "/", flavor: "pcre2" },
      },
    ],
  ],
  [
    "with settings beside the operation, a number as text, and more than asked for",
    [{ key: null, operation: "limit-lines", from: "last", count: "5", reason: "short" }],
    [{ ...added, type: "text", operation: "limit-lines", settings: { from: "last", count: 5 } }],
  ],
  [
    "with another operation than before",
    [{ key: "r", operation: "filter-lines", settings: { mode: "keep" } }],
    [{ operation: "filter-lines", regex: "a", settings: { mode: "keep" } }],
  ],
  ["none", [], null],
  ["null", null, null],
  ["one that nobody knows", [trim, { operation: "reverse-lines" }], [trim], ["reverse-lines"]],
  [
    "one that is changed so that nobody knows it",
    [{ key: "r", name: "Up", operation: "climb" }, trim],
    [replace, trim],
    ["Up"],
  ],
  ["none that anybody knows", [{ operation: "climb" }], null, ["climb"]],
  [
    "a regex layer without a pattern",
    [{ operation: "extract", substitution: "$0" }],
    null,
    ["extract"],
  ],
])("layers of a pipeline: %s", (_, layers, expected, unread = []) => {
  // The default flavor goes to new regex layers. Those that are open keep their own, as "pcre" in
  // the second layer shows.
  const open = { layers: [trim, replace], defaultFlavor: "pcre2" } as const;
  const answer = readPipelineAnswer(JSON.stringify({ message: "So.", layers }), open);
  // Arrays must agree in length even in a partial match, so the default of [] demands that nothing
  // was unread.
  expect(answer).toMatchObject({ message: "So.", unread });
  // A partial match, because new layers carry members that the rows do not list, such as a key.
  if (expected) expect(answer.layers).toMatchObject(expected);
  else expect(answer.layers).toBeUndefined();
});

// In a complete answer a layer that is not mentioned is gone. Here the text ends inside its second
// layer, so nobody can tell whether "r" was to go: it is kept behind the changed first one, and
// unread says that the list is incomplete.
test("where an answer breaks off, the layers stay that it has not reached", () => {
  const open = { layers: [trim, replace], defaultFlavor: "pcre2" } as const;
  const text = '{"message":"So.","layers":[{"key":"t","disabled":false},{"operation":"unique';
  expect(readPipelineAnswer(text, open)).toEqual({
    message: "So.",
    layers: [{ ...trim, disabled: false }, replace],
    unread: ["layers"],
  });
});

// Its time is what can go wrong: whoever goes back over the text takes hours.
test.each(['{"', '"a', '{"a":', "\\", '"message":"', "<think>", "/", ",  "])(
  "a long answer that goes wrong with each %s ends",
  (part) => void readRegex(part.repeat(200_000)),
);
