/*
 * Checks `applyLayer` on text layers without an engine and on regex layers with real ones,
 * comparing the output text together with the reported effect. Tables hold worked cases, each
 * pairing an input and a layer template with its expected result. Broader tests feed thousands of
 * generated texts through text operations and `filterLines` and compare the lines with simple
 * models written here. Template builders and the effect builders `counted` and `filtered` keep the
 * rows short, and `transform` and `run` add the fields that the templates leave out.
 */
import { openEngine } from "@sievelab/engines/open-engine";
import { getDelimiters, REGEX_FLAVORS } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import type {
  LayerEffect,
  RegexLayerTemplate,
  TextLayerTemplate,
} from "../../store/pipeline/index.ts";
import { applyLayer } from "./apply-layer.ts";
import { filterLines } from "./filter-lines.ts";
import { measureText } from "./text-lines.ts";

const common = { key: "layer", name: null, disabled: false };

/**
 * The engine can be null because `applyLayer` returns for text layers before it asks for one.
 */
const transform = (input: string, template: TextLayerTemplate) =>
  applyLayer(input, { ...common, ...template }, null);

const type = "text";
const trim: TextLayerTemplate = { type, operation: "trim-lines", settings: {} };
const unique: TextLayerTemplate = { type, operation: "unique-lines", settings: {} };
const removeEmpty: TextLayerTemplate = { type, operation: "remove-empty-lines", settings: {} };
const sort = (direction: "ascending" | "descending"): TextLayerTemplate => ({
  type,
  operation: "sort-lines",
  settings: { direction },
});
const changeCase = (changed: "uppercase" | "lowercase"): TextLayerTemplate => ({
  type,
  operation: "case-transform",
  settings: { case: changed },
});
const limit = (from: "first" | "last", count: number): TextLayerTemplate => ({
  type,
  operation: "limit-lines",
  settings: { from, count },
});
const normalize = (form: "NFC" | "NFKD"): TextLayerTemplate => ({
  type,
  operation: "normalize-unicode",
  settings: { form },
});

/**
 * "filtered" is excluded since that effect carries two numbers, kept and removed, in place of one
 * count.
 */
const counted = (type: Exclude<LayerEffect["type"], "filtered">, count: number) => ({
  type,
  count,
});
const filtered = (kept: number, removed: number) => ({ type: "filtered", kept, removed });

// Breaks travel with their lines. Sorting "b\na\na" moves all three line objects, so the count is
// 3; the last "a", which had no break, takes "\n" from the first line, and "b" keeps its own,
// which leaves a break at the end. A null effect means that the operation counts nothing.
test.each<[string, TextLayerTemplate, string, object | null]>([
  ["a \n b", trim, "a\nb", counted("trimmed", 2)],
  // A last line of blanks stays a line, and an empty line behind a lone CR is not lost in it.
  ["a\n  ", trim, "a\n\n", counted("trimmed", 1)],
  ["x\r \ny", trim, "x\r\n\ny", counted("trimmed", 1)],
  ["\n\na", removeEmpty, "a", counted("removed", 2)],
  ["a\r\n\r\n \r\nb", removeEmpty, "a\r\n \r\nb", counted("removed", 1)],
  ["a\nb\na", unique, "a\nb\n", counted("duplicates", 1)],
  ["b\na", sort("ascending"), "a\nb\n", counted("reordered", 2)],
  ["a\nb", sort("ascending"), "a\nb", counted("reordered", 0)],
  ["b\na\na", sort("ascending"), "a\na\nb\n", counted("reordered", 3)],
  ["a\r\nb\nB", sort("descending"), "b\na\r\nB", counted("reordered", 2)],
  ["a\nb\nc", limit("first", 2), "a\nb\n", filtered(2, 1)],
  ["a\nb\nc", limit("last", 2), "b\nc", filtered(2, 1)],
  ["", limit("last", 2), "", filtered(0, 0)],
  ["Straße", changeCase("uppercase"), "STRASSE", null],
  ["ΟΔΟΣ ΑΣ", changeCase("lowercase"), "οδος ας", null],
  ["\u212b\ufb01", normalize("NFC"), "\u00c5\ufb01", null],
  ["\u212b\ufb01", normalize("NFKD"), "A\u030afi", null],
])("%j by %j", (input, template, output, effect) => {
  expect(transform(input, template)).toEqual({ output, effect });
});

/** The lines of a text without their breaks, read as plainly as can be. */
const readLines = (input: string) =>
  (input.match(/.*?(?:\r\n|\r|\n)|.+$/gs) ?? []).map((line) => line.replace(/[\r\n]+$/, ""));

/**
 * Comparing by `<` follows UTF-16 code units as `sortLines` does; a locale-aware comparison would
 * order "B" and "b" differently and disagree with it.
 */
const byCodeUnits = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);

/** What each operation does to the list of lines. */
const models: [TextLayerTemplate, (lines: string[]) => string[]][] = [
  [trim, (lines) => lines.map((line) => line.trim())],
  [unique, (lines) => [...new Set(lines)]],
  [removeEmpty, (lines) => lines.filter((line) => line !== "")],
  [sort("ascending"), (lines) => lines.toSorted(byCodeUnits)],
  [sort("descending"), (lines) => lines.toSorted((a, b) => byCodeUnits(b, a))],
  [limit("first", 3), (lines) => lines.slice(0, 3)],
  [limit("last", 3), (lines) => lines.slice(-3)],
  [changeCase("uppercase"), (lines) => lines.map((line) => line.toUpperCase())],
];

/** Texts in which breaks of all kinds meet blanks, a lone surrogate and a byte order mark. */
function* createTexts(count: number): Generator<string> {
  // Neighbouring signs can combine too: a drawn "\r" followed by "\n" reads as one CR LF. The byte
  // order mark counts as white space for `trim`.
  const signs = ["\r", "\n", "\r\n", " ", "\t", "a", "b", "é", "\ud83d", "🙂", "\ufeff"];
  // A fixed seed gives the same texts on every run, so a failure can be repeated. The product
  // stays far below 2^53 and is therefore exact.
  let seed = 1;
  const draw = (end: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % end;
  };
  for (let index = 0; index < count; index++) {
    // The length is drawn first, from 0 to 13, so empty texts occur as well. The first seed is
    // 48271, and 48271 % 14 is 13, which makes the first text 13 signs long.
    yield Array.from({ length: draw(14) }, () => signs[draw(signs.length)]).join("");
  }
}

test.each(models)("no line is lost, doubled or merged by %j", (template, model) => {
  for (const input of createTexts(5000)) {
    const { output } = transform(input, template);
    // Only the texts of lines are compared, as an operation may give a line another break. The
    // input is passed as JSON so that a failure shows its control characters.
    expect(readLines(output), JSON.stringify(input)).toEqual(model(readLines(input)));
    // `measureText` shares its line splitting with the operations, so its count is held against
    // the separate reading by regular expression.
    expect(measureText(output).lines).toBe(readLines(output).length);
  }
});

/**
 * Opened once, before the tests that share it through `run`.
 */
const engine = await openEngine("pcre2");

/**
 * Flags matter less for filters: `applyLayer` adds a missing "g", so removing "b" from "a\nb\nb"
 * with no flags still drops both lines. A replacement without "g" changes the first match only.
 */
function run(input: string, regex: string, template: RegexLayerTemplate, flags = "g") {
  const pattern = { regex, flags, delimiter: "/", flavor: "pcre2" } as const;
  return applyLayer(input, { ...common, ...pattern, ...template }, engine);
}

const keep: RegexLayerTemplate = {
  type: "regex",
  operation: "filter-lines",
  settings: { mode: "keep" },
};
const remove: RegexLayerTemplate = { ...keep, settings: { mode: "remove" } };
const replace = (substitution: string): RegexLayerTemplate => ({
  type: "regex",
  operation: "replace",
  settings: {},
  substitution,
});
const extract = (substitution: string): RegexLayerTemplate => ({
  type: "regex",
  operation: "extract",
  settings: {},
  substitution,
});

// For `k=[^ ]+` the class becomes `[^\r\n ]`, so the match stops at "k=a" and the line "2 c"
// survives. In `[^] ]` the leading bracket is a member, and the breaks must go in behind it.
test.each<[string, string, RegexLayerTemplate, string, string, object]>([
  ["a\nb\nc", "b", keep, "", "b\n", filtered(1, 2)],
  ["a\nb\nb", "b", remove, "", "a\n", filtered(1, 2)],
  // The break belongs to the line that it ends; a match can touch several lines.
  ["a\nb\nc", "\\n", keep, "", "a\nb\n", filtered(2, 1)],
  ["a\nb\nc", "a\\nb", keep, "", "a\nb\n", filtered(2, 1)],
  // What only excludes characters leads into no other line, and neither does white space at a match's ends.
  ["k=a\n2 c\nk=b\n4 c", "k=[^ ]+", remove, "", "2 c\n4 c", filtered(2, 2)],
  ["k=a\nk=b\r\n4 c", "k=[^] ]+", keep, "", "k=a\nk=b\r\n", filtered(2, 1)],
  ["a 1\n2 b\n1:2", "\\d\\D\\d", keep, "", "1:2", filtered(1, 2)],
  ["a\n\n # b\n  c", "\\s+#\\s\\w\\s*", remove, "", "a\n\n  c", filtered(3, 1)],
  // An error with its stack trace is meant as a whole.
  ["E a\n at b\nI c", "^E.*(?:\\n at [^ ]+)*", keep, "m", "E a\n at b\n", filtered(2, 1)],
  ["E a\n at b\nI c", "^E[^:]*(?:\\s+at .*)*", remove, "m", "I c", filtered(1, 2)],
  ["E a\n at b\nI c", "^E.*?(?=^I|\\z)", keep, "ms", "E a\n at b\n", filtered(2, 1)],
  ["🙂é\nb\nb", "\\z", keep, "", "b", filtered(1, 2)],
  ["a\n\nb", "^$", keep, "m", "\n", filtered(1, 2)],
  ["a a", "a", replace("$0b"), "g", "ab ab", counted("replacements", 2)],
  ["a a", "a", replace("b"), "", "b a", counted("replacements", 1)],
  ["a a", "c", replace("b"), "g", "a a", counted("replacements", 0)],
  ["a ab", "ab?", extract("<$0>"), "g", "<a><ab>", counted("extractions", 2)],
  ["a a", "c", extract("b"), "g", "", counted("extractions", 0)],
])("%j with /%s/ by %j", (input, regex, template, flags, output, effect) => {
  expect(run(input, regex, template, flags)).toEqual({ output, effect });
});

// The first class begins with a hyphen, which must stay first when line breaks are added, or it
// would form a range. The second "user=" has no semicolon on its own line; a class that took
// breaks would match on to "3 c;" and remove both lines.
test.each(REGEX_FLAVORS)("%s takes no line along behind a match", async (flavor) => {
  const [delimiter = ""] = getDelimiters(flavor);
  const flags = flavor === "rust" ? "gu" : "g";
  const pattern = { regex: "user=[^-;]*[^ -];", flags, delimiter, flavor };
  const layer = { ...common, ...pattern, ...remove };
  const { output } = applyLayer("user=a b;\r\n2 b\nuser=\n3 c;", layer, await openEngine(flavor));
  expect(output).toBe("2 b\nuser=\n3 c;");
});

test("lines are kept by the plain rule, from whichever end the matches come", () => {
  for (const input of createTexts(3000)) {
    // `é*` also matches nothing, which yields empty matches between characters and at the end of
    // the text. No match here mixes visible text with white space that reaches another line, so
    // the model needs no trimming rule.
    const matches = [...input.matchAll(/a|b?\r|é*/g)].map(({ 0: { length }, index }) => ({
      start: index,
      end: index + length,
    }));
    const lines = input.match(/.*?(?:\r\n|\r|\n)|.+$/gs) ?? [];
    let next = 0;
    // A line spans from `start` up to, but not including, `next`. In "a\nb" an empty match at 2
    // touches the second line, and one at 3, the end of the text, goes to the last line.
    const touched = lines.filter((line) => {
      const start = next;
      next += line.length;
      return matches.some((match) =>
        match.start === match.end
          ? start <= match.start && (match.start < next || next === input.length)
          : match.start < next && start < match.end,
      );
    });
    // `filterLines` moves its line index from the previous match, so the reversed order makes it
    // walk backwards.
    for (const ordered of [matches, matches.toReversed()]) {
      // Without groups each match is one pair of offsets. `matchGroupOffsets` needs one entry more
      // than there are matches, because `filterLines` drops the last.
      const places = {
        offsets: Int32Array.from(ordered.flatMap(({ start, end }) => [start, end])),
        matchGroupOffsets: Uint32Array.from([...ordered.keys(), ordered.length]),
      };
      const { output, effect } = filterLines(input, places, "keep");
      expect(effect).toEqual(filtered(touched.length, lines.length - touched.length));
      expect(readLines(output)).toEqual(touched.flatMap(readLines));
    }
  }
});
