/*
 * Runs patterns through the formatter and compares the resulting text, or the status where there
 * is none. Tables of examples fix the exact layout, while a sweep over the pattern lists of the
 * regex parser asks only that meaning is kept and that a second pass finds nothing to do. Most
 * cases start from a pattern that already has free spacing; one table starts without it and goes
 * through the step that escapes spaces first.
 */
import { getDelimiters, type ParserOptions, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { patternsByFlavor } from "../../regex-parser/src/engine-comparison/patterns.ts";
import { formatForFreeSpacing } from "./enter-free-spacing.ts";
import { type FormatRegexOptions, formatRegex } from "./format-regex.ts";

const { raw } = String;

/**
 * Puts any status but success in parentheses, so that a table can expect a layout or a refusal as
 * one plain string.
 */
function format(
  regex: string,
  flags = "x",
  options: Partial<FormatRegexOptions> = {},
  flavor: RegexFlavor = "pcre2",
): string {
  const result = formatRegex(
    regex,
    { flavor, flags, delimiter: "/" },
    { indentationWidth: 2, maxLineWidth: 80, ...options },
  );
  return result.status === "success" ? result.formattedRegex : `(${result.status})`;
}

const lines = (...texts: string[]) => texts.join("\n");

// A row without flags passes undefined, so the default "x" applies; an empty string stays and
// leaves free spacing to a "(?x)" in the pattern.
test.each<
  [regex: string, formatted: string, flags?: string, options?: Partial<FormatRegexOptions>]
>([
  [raw`^(?:(\d{3})-)?(\d{4})$`, raw`^ (?:(\d{3}) -)? (\d{4}) $`],
  ["one|two|three", lines("one", "| two", "| three")],
  ["ab  cd", "ab cd"],
  [raw`\d{2}\w`, raw`\d{2} \w`],
  ["[a-z][0-9]+", "(no-change)"],
  ["[a-zA-Z0-9_.-]x", "[a-zA-Z0-9_.-] x"],
  ["a#note\nb", lines("a", "# note", "b")],
  ["a(?#note)b", "a (?#note) b"],
  ["a # the end\n", lines("a", "# the end")],
  ["", "(no-change)"],
  ["(?=a)(?!b)c", lines("(?=a)", "(?!b)", "c")],
  ["(?i)abc", lines("(?i)", "abc")],
  ["a +b  +", "a+b+"],
  ["a + + b", "a++ b"],
  // A line comment ends before what follows.
  ["((?x)ab # n\n)cd", "((?x)\nab\n# n\n)cd", ""],
  ["[\n]a|b", "(no-change)"],
  // Where free spacing begins or ends inside the pattern, the rest stays.
  ["a  b(?x)c  d", lines("a  b(?x)", "c d"), ""],
  ["a  (?x: b|c )  d", "a  (?x:b | c)  d", ""],
  ["a  b(?-x)c  d", "a b(?-x)c  d"],
  ["(?-x:a  b) c", "(no-change)"],
  [
    "(alpha|bravo|charlie|delta|echo|foxtrot|golf)",
    lines(
      "(",
      "    alpha",
      "  | bravo",
      "  | charlie",
      "  | delta",
      "  | echo",
      "  | foxtrot",
      "  | golf",
      ")",
    ),
    "x",
    { maxLineWidth: 40 },
  ],
  [
    "(alpha|bravo|charlie|delta|echo|foxtrot|golf)",
    "(alpha | bravo | charlie | delta | echo | foxtrot | golf)",
  ],
])("%j becomes %j", (regex, formatted, flags, options) => {
  expect(format(regex, flags, options)).toBe(formatted);
  // Formatting must settle after one pass: "ab  cd" gives "ab cd", which then gives no change.
  // Rows that expect "(no-change)" have no new text to feed back.
  if (!formatted.startsWith("(no-")) expect(format(formatted, flags, options)).toBe("(no-change)");
});

test("a pattern without free spacing says what is missing", () => {
  expect(format("a b", "")).toBe("(requires-free-spacing)");
  expect(format("a b", "", {}, "golang")).toBe("(not-formattable)");
  // The parse error is reported before free spacing is looked for.
  expect(format("a)")).toBe("(pattern-error)");
});

// After "(*CR)" only a carriage return ends the comment, so the printed line feed would leave "b
// c" inside it.
test("a pattern is left as it is where it would become another one", () => {
  // Here a line feed ends no comment.
  expect(format("(*CR)a # n\rb c")).toBe("(changes-meaning)");
});

test.each<[flavor: RegexFlavor, regex: string, formatted: string]>([
  ["pcre2", "a #b\n[ #](?# c)", raw`a\ \#b\n[ #] (?# c)`],
  ["java", "[ #]", raw`[\ \#]`],
  ["rust", "[ #] +", raw`[\ \#] \ +`],
  ["python", "ab", "ab"],
])("%s keeps the spaces of %j when free spacing begins", (flavor, regex, formattedRegex) => {
  // The pattern is read without flags, and "x" is passed separately for the result. That is why
  // "ab" counts as a success here although its text stays the same.
  const parserOptions = { flavor, flags: "", delimiter: getDelimiters(flavor)[0]! };
  const options = { indentationWidth: 2, maxLineWidth: 80 };
  const result = formatForFreeSpacing(regex, parserOptions, "x", options);
  expect(result).toEqual({ status: "success", formattedRegex });
});

test.each<RegexFlavor>(["pcre2", "pcre", "python", "java", "dotnet", "rust"])(
  "%s patterns keep their meaning, and once formatted stay as they are",
  (flavor) => {
    const parserOptions: ParserOptions = {
      flavor,
      flags: "x",
      delimiter: getDelimiters(flavor)[0]!,
    };
    // The narrow width makes far more patterns break over lines than 80 columns would.
    const options = { indentationWidth: 2, maxLineWidth: 20 };
    // Gathers failures so that one run shows them all: a bare pattern changed its meaning, one
    // with an arrow was not stable.
    const changed: string[] = [];
    for (const regex of patternsByFlavor[flavor]) {
      const result = formatRegex(regex, parserOptions, options);
      if (result.status === "changes-meaning") changed.push(regex);
      if (result.status !== "success") continue;
      const again = formatRegex(result.formattedRegex, parserOptions, options);
      if (again.status !== "no-change") changed.push(`${regex} → ${result.formattedRegex}`);
    }
    expect(changed).toEqual([]);
  },
);
