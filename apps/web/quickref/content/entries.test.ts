/*
 * Checks the reference against the regex parser and the delimiters of the flavors. The first test
 * turns each token into a sample pattern, parses it for the flavors, and reports those that read
 * it like a listed flavor but have no entry for it. The second looks for delimiters within the
 * example patterns.
 */
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { getFlavorInfo } from "../../engines/index.ts";
import { quickrefEntries } from "./categories.ts";
import { everyFlavor, type QuickrefEntry } from "./entry.ts";

/** What stands for something else in the tokens. */
const placeholders: Readonly<Record<string, string>> = {
  "...": "a",
  YYYY: "00e9",
  YY: "41",
  ddd: "101",
  pX: "pL",
  PX: "PL",
};

/** A pattern that has an entry's token. Flags are listed as each flavor has them, and all have "i". */
const getSample = ({ token }: QuickrefEntry) =>
  token
    .replace(/\.{3}|Y{4}|YY|ddd|pX/gi, (text) => placeholders[text] ?? text)
    .replace(/^\(\?[a-z]{3,}(-ims)?/i, "(?i");

/** What a flavor's parser makes of a pattern; nothing where it finds an error or only plain text. */
function read(regex: string, flags: string, flavor: RegexFlavor): string | undefined {
  const options = { flavor, flags, invalidFlagsBehavior: "sanitize" } as const;
  const { tokens, patternError } = parseRegex(regex, options);
  // An empty token list ends here too, because `every` holds for it.
  if (patternError || tokens.every(({ type }) => type === "alternator" || type === "text")) return;
  // Readings become text because `includes` would compare arrays by identity. A detail that does
  // not apply leaves false in its place, so the positions stay aligned.
  return JSON.stringify(
    tokens.map((token) => [
      ...[token.type, token.kind, token.string],
      token.type === "quantifier" && token.behavior,
      token.type === "meta" && [token.anchorKind, token.shorthandClass],
    ]),
  );
}

/** What other entries tell some flavors in their own words. */
const toldOtherwise = (token: string, flavor: RegexFlavor) =>
  flavor.startsWith("posix") ? /^\[\[:|^\\p/i.test(token) : token === "[\\d]";

test("what several flavors read alike stands in the reference of each", () => {
  const { ALL_TOKENS: entries, FLAGS_MODIFIERS, SUBSTITUTION } = quickrefEntries;
  // Flags and replacement tokens are no patterns, so parsing them would tell nothing. They are
  // left out by identity, not by token, as the same text may be a pattern elsewhere.
  const others = new Set<QuickrefEntry>([...FLAGS_MODIFIERS, ...SUBSTITUTION]);
  const missing = entries.flatMap((entry) => {
    if (others.has(entry)) return [];
    const sample = getSample(entry);
    const flags = entry.example?.flags ?? "";
    const readings = entry.flavors.map((flavor) => read(sample, flags, flavor));
    // Several entries may share a sample, each for other flavors: `(?<name>...)` has three, all
    // sampled as `(?<name>a)`. A flavor that one of them lists is not missing.
    const known = entries
      .filter((other) => getSample(other) === sample)
      .flatMap(({ flavors }) => flavors);
    return everyFlavor
      .filter((flavor) => !known.includes(flavor) && !toldOtherwise(entry.token, flavor))
      .filter((flavor) => {
        const reading = read(sample, flags, flavor);
        // A listed flavor may itself have no reading, so two undefined results must not count as
        // alike.
        return reading !== undefined && readings.includes(reading);
      })
      .map((flavor) => `${entry.token} in ${flavor}`);
  });
  expect(missing).toEqual([]);
});

test("no example holds a sign that could end the pattern, unless its token does", () => {
  // Entries without an example pattern drop out, as the optional `includes` gives undefined.
  const broken = quickrefEntries.ALL_TOKENS.flatMap(({ token, flavors, example }) =>
    flavors
      .flatMap((flavor) => getFlavorInfo(flavor).delimiters)
      .filter((delimiter) => example?.regex?.includes(delimiter) && !token.includes(delimiter))
      .map((delimiter) => `${delimiter} in ${example?.regex}`),
  );
  expect(broken).toEqual([]);
});
