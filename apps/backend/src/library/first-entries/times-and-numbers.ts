/*
 * Supplies six ready-made library entries about dates, times and numbers, built by
 * createPatternEntry when the module loads. Four only find text; the day-month-year entry and the
 * thousands separators also carry a substitution. A description names the limits of its pattern,
 * and several checks pin those same limits down, such as 2026-02-30 passing as a date. Whoever
 * changes a regex therefore has its description, sample text and checks to keep in step.
 */
import { createPatternEntry, type FirstEntry } from "./create-entry.ts";

/**
 * String.raw works without its object, so it can be taken out like this. As a tag it leaves
 * backslashes alone: in a plain template \b would become a backspace, \d a bare d, and \2 a syntax
 * error. Line breaks stay too, which the pattern with the x flag needs, because its # comments run
 * to the end of their line. A dollar sign directly before a brace would still start an
 * interpolation. The substitutions and descriptions are ordinary strings, hence the doubled
 * backslash before G in one of them.
 */
const { raw } = String;

/**
 * A check holds a text, the first match expected in it or null, and sometimes a reason. With
 * thousands separators, 1234567 gives 1 first, since six digits must follow; \G then takes 234
 * before 567, and the result is 1,234,567. In the times of day the 12-hour branch has to come
 * first, or 9:30 am would end at 9:30. Dates use lookarounds instead of \b because an underscore
 * may touch them, as in backup_2026-03-14_full.tar. In the Roman numerals every part can be empty,
 * so the lookahead demands at least one letter.
 */
export const timesAndNumbers: FirstEntry[] = [
  createPatternEntry({
    title: "ISO 8601 dates and times",
    description: `A date such as \`2026-03-14\`, with a time and an offset if they follow. Every part has a group of its own.

**Its limits:**

- The length of months: the 30th of February passes.
- Week dates such as \`2026-W11-6\`, days of the year and durations.`,
    flavor: "pcre2",
    flags: "g",
    regex: raw`(?<![^\W_])(?<year>\d{4})-(?<month>0[1-9]|1[0-2])-(?<day>0[1-9]|[12]\d|3[01])(?:[T ](?<hour>[01]\d|2[0-3]):(?<minute>[0-5]\d)(?::(?<second>[0-5]\d|60)(?:[.,]\d+)?)?(?<offset>Z|[+-](?:[01]\d|2[0-3]):?[0-5]\d)?)?(?![^\W_])`,
    text: `departure 2026-03-14T06:41:07Z
arrival   2026-03-14 19:05+01:00
due       2026-04-01
no date   2026-13-01`,
    checks: [
      ["on 2026-03-14.", "2026-03-14"],
      ["2026-03-14T06:41:07.250+01:00", "2026-03-14T06:41:07.250+01:00"],
      ["backup_2026-03-14_full.tar", "2026-03-14", "Names of files have them too"],
      ["2026-13-01", null, "There are twelve months"],
      ["2026-02-30", "2026-02-30", "The length of months is not checked"],
      ["2026-W11-6", null, "Week dates are not covered"],
    ],
  }),
  createPatternEntry({
    title: "Times of day, on 12 or 24 hours",
    description: `Finds \`9:30\`, \`21:05:59\` and \`12:45 pm\`. Go by the group \`half\` to tell both kinds apart.

**Its limits:** \`24:00\` counts as no time, and \`13:00 pm\` gives only its first part, \`13:00\`.`,
    flavor: "rust",
    flags: "gi",
    regex: raw`\b(?:(?:0?[1-9]|1[0-2]):[0-5][0-9](?::[0-5][0-9])?\s?(?P<half>[ap]\.?m\b\.?)|(?:[01]?[0-9]|2[0-3]):[0-5][0-9](?::[0-5][0-9])?\b)`,
    text: "The shop opens at 9:30 am, rests from 12:45 pm, and closes at 21:05:59.",
    checks: [
      ["at 9:30 am", "9:30 am"],
      ["at 21:05:59.", "21:05:59"],
      ["24:00", null, "The day ends at 23:59"],
      ["13:00 pm", "13:00", "What cannot be is cut to what can"],
    ],
  }),
  createPatternEntry({
    title: "Day, month and year into ISO order",
    description: `Turns \`31.12.2026\` and \`31/12/2026\` into \`2026-12-31\`, so that a list of dates can be sorted.

**Its limits:**

- Dates that begin with the month, as in the United States: \`12/31/2026\` stays, but \`03/04/2026\` is read as the 3rd of April.
- Years of two digits, and days without their nought.`,
    flavor: "pcre2",
    flags: "g",
    editorMode: "substitution",
    regex: raw`\b(0[1-9]|[12]\d|3[01])([.\/])(0[1-9]|1[0-2])\2(\d{4})\b`,
    substitution: "$4-$3-$1",
    text: "Ordered 03.02.2026, sent 05/02/2026, paid 12/31/2026",
    checks: [
      ["on 31.12.2026", "31.12.2026"],
      ["12/31/2026", null, "The month does not come first"],
      ["31.12/2026", null, "Both signs must be the same"],
      ["1.2.2026", null, "Days and months need two digits"],
    ],
  }),
  createPatternEntry({
    title: "Thousands separators, decimals left alone",
    description: `Puts a comma after every third digit before the decimal point. The first half of the pattern finds where an amount begins, which no date, word or web address does; \`\\G\` goes on where the last match ended.

**Its limits:** Years and other numbers of four digits get a comma too: \`2026\` becomes \`2,026\`. So do telephone and account numbers that stand alone.`,
    flavor: "pcre2",
    flags: "gx",
    editorMode: "substitution",
    regex: raw`# Behind a blank, a bracket, a quote or a currency, and not before more of a date or a word
(?: (?<![^\s("'$€£¥;|]) [+-]? (?= [1-9]\d*+ (?! [-,:\/]? \w)) | (?!\A) \G )
# Up to three digits, with three, six or more behind them
\d{1,3} (?= (?:\d{3}){1,9} (?!\d))`,
    substitution: "$0,",
    text: "1234567.891011 in account E1234567, 999 in cash, 10000 owed",
    checks: [
      ["1234567", "1"],
      ["999", null],
      ["0.123456", null, "Decimals stay as they are"],
      ["E1234567", null, "So does what stands in a word"],
      ["on 2026-03-14", null, "Dates stay"],
      ["https://example.org/1234567", null, "So do web addresses"],
      ["1234567,89", null, "Here the comma is the decimal point"],
      ["2026", "2", "A year is a number like any other"],
    ],
  }),
  createPatternEntry({
    title: "Numbers as programs write them",
    description: `Whole numbers, decimals and powers of ten: \`42\`, \`-0.5\`, \`.5\`, \`6.02e23\`. Made for reading figures out of a log, so a unit may follow, as in \`12ms\`.

**Its limits:** Thousands separators, hexadecimal numbers, and \`NaN\` or \`Infinity\`.`,
    flavor: "python",
    flags: "g",
    regex: raw`(?<![\w.])[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:[eE][+-]?\d+)?(?!x|\.?\d|[a-z]+\d)`,
    text: "loss=0.4821 step=1200 rate=3e-4 best=-.5 version=1.2.3",
    checks: [
      ["rate=3e-4", "3e-4"],
      ["best=-.5", "-.5"],
      ["It is 42.", "42.", "A full stop behind a number is taken for its point"],
      ["in 12ms", "12", "The unit stays out"],
      ["1.2.3", null, "A version is no number"],
      ["0xff", null, "Hexadecimal numbers are not covered"],
    ],
  }),
  createPatternEntry({
    title: "Roman numerals up to 3999",
    description: `Refuses \`IIII\` and the empty text. The explanation panel makes a good first lesson in alternatives.

**Its limits:** Words that happen to be numerals: \`I\` is one, and \`MIX\` is 1009.`,
    flavor: "java",
    flags: "g",
    regex: raw`\b(?=[MDCLXVI])M{0,3}(?:CM|CD|D?C{0,3})(?:XC|XL|L?X{0,3})(?:IX|IV|V?I{0,3})(?<=[MDCLXVI])\b`,
    text: "Louis XIV reigned long before chapter MMXXVI, and IIII stands on clocks only.",
    checks: [
      ["MCMXCIV", "MCMXCIV"],
      ["IIII", null, "Only clocks write four this way"],
      ["IC", null, "99 is XCIX"],
      ["a MIX", "MIX", "A word can be a numeral too"],
    ],
  }),
];
