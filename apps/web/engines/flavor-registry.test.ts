/*
 * Checks how the registry turns arbitrary input into a valid flavour, flags and delimiter, and how
 * it carries a pattern's settings over to another flavour. The registry is shared state of its
 * module: what one test records about the host remains for the next unless it is reset.
 */
import { afterEach, expect, test } from "vitest";
import {
  getAllFlavorInfos,
  getAvailableFlags,
  getDefaultRegexConfig,
  getDelimiterPair,
  getFlavorInfo,
  normalizeDefaultRegexConfig,
  normalizeDelimiter,
  normalizeFlags,
  normalizeRegexConfig,
  PARSER_FEATURE_FLAGS,
  setJavaScriptFeatureFlags,
  setUnavailableFlags,
  switchFlavor,
} from "./flavor-registry.ts";

// Recording an empty list replaces the earlier one, so the "v" withheld in one test is available
// again in the others.
afterEach(() => setUnavailableFlags("javascript", []));

test.each([
  ["boost", "posix_ere"],
  ["rust", "rust"],
  ["perl", "pcre2"],
  [null, "pcre2"],
  [42, "pcre2"],
])("%j is the flavour %s", (value, flavor) => {
  expect(getFlavorInfo(value).flavor).toBe(flavor);
});

// The fallback counts only when the flavour is unknown, and an unknown fallback ends at pcre2.
// Python's empty flags stay empty, since "" is a valid choice and not a missing one.
test.each([
  [{ flavor: "perl" }, "rust", { flavor: "rust", flags: "gmu", delimiter: '"' }],
  [{ flavor: "perl" }, "perl", { flavor: "pcre2", flags: "gm", delimiter: "/" }],
  [
    { flavor: "python", flags: "", delimiter: "'''" },
    "rust",
    { flavor: "python", flags: "", delimiter: "'''" },
  ],
  [null, undefined, { flavor: "pcre2", flags: "gm", delimiter: "/" }],
  [["pcre"], undefined, { flavor: "pcre2", flags: "gm", delimiter: "/" }],
])("%j with the fallback %s", (config, fallbackFlavor, expected) => {
  expect(normalizeRegexConfig(config, { fallbackFlavor })).toEqual(expected);
});

// Repeated and unknown letters go, and a value that is no text gives the defaults. In JavaScript u
// and v exclude each other: "gmuv" keeps u, but with v preferred u is removed before validation.
// Preferring i, which excludes nothing, leaves u the winner. Java's U brings u along.
test.each<[string, unknown, string | null, string]>([
  ["pcre2", "ggmz", null, "gm"],
  ["pcre2", "", null, ""],
  ["python", 7, null, "gmu"],
  ["javascript", "gmuv", null, "gmu"],
  ["javascript", "gmuv", "v", "gmv"],
  ["javascript", "gmuv", "i", "gmui"],
  ["javascript", "gm", "q", "gm"],
  ["python", "gmu", "a", "gma"],
  ["java", "gmU", null, "gmUu"],
])("%s turns the flags %j with %s preferred into %s", (flavor, flags, preferred, expected) => {
  expect(normalizeFlags(flavor, flags, preferred)).toBe(expected);
});

test("flags that the host cannot execute are as good as unknown", () => {
  setUnavailableFlags("javascript", ["v"]);
  expect([...getAvailableFlags("javascript")]).toEqual(["g", "m", "i", "s", "u", "d", "y"]);
  expect(normalizeFlags("javascript", "gv")).toBe("g");
  // An unavailable preference must not push out the flag it would exclude, so u stays.
  expect(normalizeFlags("javascript", "gu", "v")).toBe("gu");
});

// Flags survive only where both flavours share them, so J and A are lost on the way from pcre2 to
// python. Rust gets u in addition, which turns "gs" into "gsu".
test.each([
  ["pcre2", "gi", "javascript", "gi"],
  ["pcre2", "gimxJA", "python", "gimx"],
  ["javascript", "gdyv", "dotnet", "g"],
  ["python", "gmu", "pcre2", "gmu"],
  ["golang", "gs", "rust", "gsu"],
] as const)("what is %s /%s is %s /%s", (source, flags, target, expected) => {
  expect(switchFlavor({ flavor: source, flags }, target).flags).toBe(expected);
});

// An unlisted delimiter gives way to the flavour's first one, as "/" does in python. Rust's hashes
// gain a quote on the inner side, and dotnet's triple quote goes without the at sign.
test.each<[string, unknown, string, [string, string]]>([
  ["pcre2", "~", "~", ["~", "~"]],
  ["python", "/", '"', ['r"', '"']],
  ["python", "'''", "'''", ["r'''", "'''"]],
  ["dotnet", '"""', '"""', ['"""', '"""']],
  ["golang", 7, "`", ["`", "`"]],
  ["rust", '"', '"', ['r"', '"']],
  ["rust", "####", "####", ['r####"', '"####']],
])("%s with the delimiter %j", (flavor, delimiter, normalized, pair) => {
  expect(normalizeDelimiter(flavor, delimiter)).toBe(normalized);
  expect(getDelimiterPair(flavor, delimiter)).toEqual(pair);
});

test("every flavour's defaults are valid, and read the same from the settings", () => {
  for (const { flavor, defaultFlags, delimiters } of getAllFlavorInfos()) {
    const config = getDefaultRegexConfig(flavor);
    expect(config).toEqual({ flavor, flags: defaultFlags, delimiter: delimiters[0] });
    const settings = {
      defaultFlavor: config.flavor,
      defaultFlags: config.flags,
      defaultDelimiter: config.delimiter,
    };
    // Normalizing must leave valid defaults untouched, or settings would change merely by being
    // read.
    expect(normalizeDefaultRegexConfig(settings)).toEqual(settings);
  }
});

test("a probe of the host reaches whoever already holds the feature flags", () => {
  // Taken before the calls on purpose: the features are merged into this same object, not put in
  // its place. The second call also has to leave lookbehind as the first one set it.
  const { javascript } = PARSER_FEATURE_FLAGS;
  setJavaScriptFeatureFlags({ lookbehind: false });
  setJavaScriptFeatureFlags({ namedGroups: true });
  expect(javascript).toMatchObject({ lookbehind: false, namedGroups: true });
});
