/*
 * Pins the exact text that a pattern turns into, on the whole way from the parser through
 * explainPattern to explanationToText. Apart from the test for hovering, the output is compared as
 * a whole, so wording, indentation and the order of lines all count. One test changes the shared
 * translations and has to reset them before it ends.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { updateTranslations } from "@sievelab/translations";
import { expect, test } from "vitest";
import { explainPattern } from "./explain-pattern.ts";
import { explanationToText } from "./explanation-text.ts";

/**
 * The result goes straight into the writer, so a pattern with errors gives its error lines and no
 * tree.
 */
const explain = (regex: string, flavor: RegexFlavor, flags = "", verbose = false) =>
  explanationToText(explainPattern(regex, { flavor, flags }), { verbose });

test("groups, alternatives and classes hold what is inside them", () => {
  // A quantifier shows in two ways here: \d{4} has nothing beneath it, so the repetition joins its
  // own words, while [0-2]+ has a child and gets a separate line above that child. The alternative
  // after the last bar holds no token that could name it, so its line has only the words, without
  // a label and a dash.
  expect(explain("^(?<year>\\d{4})-(?:0[1-9]|1[0-2]+|)$", "pcre2", "m")).toBe(
    `^ — start of line
(?<year>\\d{4}) — Group year
    \\d{4} — a digit, repeated exactly 4 times
- — the literal "-" (45₍10₎)
(?:0[1-9]|1[0-2]+|) — Non-Capturing Group
    0[1-9] — 1st Alternative
        0 — the literal "0" (48₍10₎)
        [1-9] — Character Class
            1-9 — one character from "1" (49₍10₎) to "9" (57₍10₎)
    1[0-2]+ — 2nd Alternative
        1 — the literal "1" (49₍10₎)
        [0-2]+ — Character Class
            matches at least one character from the set below:
            0-2 — one character from "0" (48₍10₎) to "2" (50₍10₎)
    3rd Alternative
        matches an empty string
$ — end of line
Flags
    m Multiline: ^ and $ match at every line`,
  );
});

// In a{2}{3} the chain of quantifiers becomes a child with one line for each link. In \Qab\E? only
// the b is optional, so the text is told in two parts. The pattern a)[ has two errors, and these
// replace everything else, even the line for its a.
test.each<[regex: string, flavor: RegexFlavor, flags: string, lines: string]>([
  [
    "(?(?=a)b|c)?",
    "pcre2",
    "",
    `(?(?=a)b|c)? — Condition
    repeats the group contents below at most once:
    Uses the first branch if the lookaround matches
    (?=a) — Positive Lookahead
        a — the literal "a" (97₍10₎) (case sensitive)
    b — If the condition is true, match this branch:
        b — the literal "b" (98₍10₎) (case sensitive)
    c — Otherwise, match this branch:
        c — the literal "c" (99₍10₎) (case sensitive)`,
  ],
  [
    "[a-z&&[e]]a{2}{3}",
    "rust",
    "",
    `[a-z&&[e]] — Character Class
    Matches one character from the resulting set below:
    a-z — one character from "a" (97₍10₎) to "z" (122₍10₎) (case sensitive)
    && — keep only members also present in the set below
        [e] — Set
            contains the characters below:
            e — the literal "e" (101₍10₎) (case sensitive)
a{2}{3} — the literal "a" (97₍10₎) (case sensitive)
    {2}{3} — Repeated Quantifier Chain
        {2} — repeats the previous token exactly 2 times
        {3} — repeats the previous block of tokens exactly 3 times`,
  ],
  [
    "[^a-z-[e]]",
    "dotnet",
    "",
    `[^a-z-[e]] — Negated Character Class
    Matches one character outside the set below:
    a-z — one character from "a" (97₍10₎) to "z" (122₍10₎) (case sensitive)
    - — also leave out the members in the set below
        [e] — Set
            contains the characters below:
            e — the literal "e" (101₍10₎) (case sensitive)`,
  ],
  [
    "[\\R]",
    "pcre",
    "",
    `[\\R] — Character Class
    \\R — the literal "R" (82₍10₎) (case sensitive)`,
  ],
  [
    "\\Qab\\E?()(?1)?",
    "pcre2",
    "",
    `\\Qab\\E? — a quoted literal with a quantified final character
    the literal "a" (97₍10₎) (case sensitive)
    ? — optionally matches the literal "b" (98₍10₎) (case sensitive)
() — Group 1
    matches an empty string
(?1)? — optionally calls group 1 as a subroutine`,
  ],
  [
    "# only\n a note",
    "pcre2",
    "x",
    `Comment: only
a note — the literal text "anote" (case sensitive)
Flags
    x Extended: ignores white space and comments`,
  ],
  [
    "1\\+[\\w]\\.\\+",
    "posix_bre",
    "",
    `1 — the literal "1" (49₍10₎)
\\+ — the literal "+" (43₍10₎)
    GNU grep and sed give \\+ a special meaning.
[\\w] — Character Class
    \\w — a Unicode word character
        GNU grep and sed take \\w literally here.
\\. — the literal "." (46₍10₎)
\\+ — the literal "+" (43₍10₎)`,
  ],
  ["(?#note)", "pcre2", "", "No matching tokens — Matches an empty string.\nComment: note"],
  [
    "a)[",
    "pcre2",
    "",
    ") — Closing parenthesis is unmatched\n[ — Character class is missing its closing bracket",
  ],
])("%s in %s", (regex, flavor, flags, lines) => {
  expect(explain(regex, flavor, flags)).toBe(lines);
});

test("what shows on hovering can stand in lines of its own", () => {
  // The bar at the end puts the group inside a first alternative, which is why the expected block
  // starts four spaces in. Only this block is compared, not the lines around it.
  expect(explain("(a)+?|", "pcre2", "", true)).toContain(`    (a)+? — Group 1
        repeats the group contents below at least once:
        Lazy behavior. Starts by matching once, then adds matches as needed.
        Warning: A repeated capturing group retains only its final capture.`);
});

test("it is English in every language", () => {
  // The reference is taken before the translations change. This pattern and its flag bring in an
  // ordinal, the alternative headings and the flags heading, which the entries below would alter.
  const english = explain("a|b", "pcre2", "g");
  updateTranslations({ "{1}st": "{1}.", "{1} Alternative": "{1} Möglichkeit", Flags: "Schalter" });
  const copied = explain("a|b", "pcre2", "g");
  // Stands before the assertion because a failing expect throws and would skip the reset.
  updateTranslations({});
  expect(copied).toBe(english);
});
