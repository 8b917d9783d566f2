/*
 * Checks that the groups of the first match hold the same texts as in GNU sed. Every pattern of a
 * flavour runs over every text, in the engine and in sed. Both results take one form, which is the
 * text before the match, the match, its groups and the text behind it with \x02 between them, so
 * that plain strings can be compared.
 */
import { spawnSync } from "node:child_process";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { match } from "../shared/test-runs.ts";
import { openEngine } from "./open-engine.ts";

const engine = await openEngine();

/**
 * All are ASCII, so the engine's byte offsets are also places in the string.
 */
const texts = [
  "listen = 0.0.0.0:8004",
  '127.0.0.1 - - [05/Mar/2024:12:01:33 +0100] "GET /a/b.html?x=1 HTTP/1.1" 200 5123',
  "https://ann@example.com:8080/a/b/c.html?q=1#top",
  "/usr/local/lib/libfoo.so.1.2.3",
  "Lee,  Ann  Marie, 1,234.50 EUR  ",
  "aaa bbb  ccc",
];

const patterns: [flavor: RegexFlavor, patterns: string[]][] = [
  [
    "posix_ere",
    [
      "^([a-z]+) *= *(.*)$",
      "^ *([^,]*), *(.*[^ ]) *$",
      '^([^ ]+) .*\\[(.*)\\] "(.*)" ([0-9]+) ([0-9]+)$',
      "^([a-z]+)://([^@/]+@)?([^/:]+)(:[0-9]+)?/*([^?#]*)(.*)$",
      "(http|https)(.*)",
      ".*([0-9]+)[:.]([0-9]+)",
      "^(.*/)?([^/]*)\\.([^.]*)$",
      "([0-9]+),?([0-9]*)\\.?([0-9]*) *([A-Z]*)",
      "([a-z]+|[0-9]+)[ ,.=]*(.*)",
      "(a|aa)(a|aa)? *(b*)*(.*)",
      "([a-z]*)*([ ,]*[A-Z]?)+",
      "(.*)(.*) +(.*)(.*)",
    ],
  ],
  [
    "posix_bre",
    [
      "^\\([a-z]*\\) *= *\\(.*\\)$",
      "\\(.*\\)/*\\([^/]*\\)",
      ".*\\([0-9]\\{1,\\}\\).\\([0-9]*\\)",
      "\\([a-z]*\\)* *\\([^ ]*\\)",
      "\\(.\\)\\1 *\\(.*\\)",
    ],
  ],
];

/** What sed makes of each pair when it writes all groups between marks; one shell starts it for all. */
function askSed(option: string, pairs: readonly { regex: string; text: string }[]): string[] {
  // Each round reads three texts that end in a zero byte. The byte \x01 delimits sed's command, so
  // that a pattern may hold slashes.
  const script = String.raw`while IFS= read -r -d '' regex && IFS= read -r -d '' groups && IFS= read -r -d '' text; do
    printf %s "$text" | LC_ALL=C.UTF-8 sed ${option} $'s\x01'"$regex"$'\x01\x02&'"$groups"$'\x02\x01'
    printf '\0'
  done`;
  const input = pairs.map(({ regex, text }) => {
    // Counts opening parentheses, so a pattern may have none but those of groups, and at most
    // nine, since sed knows \1 to \9. `(http|https)(.*)` gives 2.
    const count = regex.split(option ? "(" : "\\(").length - 1;
    const groups = Array.from({ length: count }, (_, index) => `\x02\\${index + 1}`).join("");
    return `${regex}\0${groups}\0${text}\0`;
  });
  const { stdout } = spawnSync("bash", ["-c", script], { input: input.join(""), encoding: "utf8" });
  return stdout.split("\0").slice(0, -1);
}

test.each(patterns)("%s: the groups are those of GNU sed", (flavor, regexes) => {
  const pairs = regexes.flatMap((regex) => texts.map((text) => ({ regex, text })));
  const found = pairs.map(({ regex, text }) => {
    const { offsets } = match(engine, [regex, "", text], { flavor }).packedMatchResult;
    // Without a match sed prints the text unchanged.
    if (offsets.length === 0) return text;
    // A group that took no part has -1 twice, which becomes an empty text, as in sed.
    const groups = Array.from({ length: offsets.length / 2 }, (_, group) =>
      text.slice(Math.max(0, offsets[2 * group]!), Math.max(0, offsets[2 * group + 1]!)),
    );
    return [text.slice(0, offsets[0]), ...groups, text.slice(offsets[1])].join("\x02");
  });
  const describe = (results: readonly string[]) =>
    pairs.map(({ regex, text }, index) => [regex, text, results[index]]);
  expect(describe(found)).toEqual(describe(askSed(flavor === "posix_ere" ? "-E" : "", pairs)));
});
