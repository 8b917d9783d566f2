/*
 * Parses patterns with flag x set and checks the text that comes back once blanks and comments are
 * dropped.
 */
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { removeFreeSpacing } from "./remove-free-spacing.ts";

const { raw } = String;

// Dropping the blank in `\1 2` would make `\12`, so `(?:)` parts them. An inline `(?x)` stays in
// force, so there `\ ` keeps its backslash.
test.each<[flavor: RegexFlavor, regex: string, plain: string]>([
  ["pcre2", "( a # (one)\n | b + )(?# two) c", "(a|b+)c"],
  ["pcre2", raw`\# \  [ #] \t`, raw`# [ #]\t`],
  ["pcre2", raw`(a)\1 2\d x`, raw`(a)\1(?:)2\dx`],
  ["pcre2", raw`\Qa b\E \d`, raw`\Qa b\E\d`],
  ["pcre2", "(?x) a # one\n\\ b", "(?x)a\\ b"],
  ["rust", "[ a ]", "[a]"],
])("%s's %j is %j without free spacing", (flavor, regex, plain) => {
  const options = { flavor, flags: "gx", delimiter: flavor === "rust" ? "#" : "/" };
  expect(removeFreeSpacing(parseRegex(regex, options))).toBe(plain);
});
