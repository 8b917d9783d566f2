/*
 * Pins down how flag strings are checked, changed and read, mostly in tables with one case per
 * row. The order of names in an expected list counts, since results are compared as arrays or
 * joined text. The validation rows reach applyModifiers too, because validateFlags finishes by
 * turning the accepted flags on from an empty list.
 */
import { describe, expect, it } from "vitest";
import {
  applyModifiers,
  flagLineTerminators,
  lineTerminatorStrings,
  resolveUnicodeConfig,
  splitFlagString,
  validateFlags,
} from "./flags.ts";
import type { RegexFlavor } from "./flavors.ts";

describe("validateFlags", () => {
  it.each<[RegexFlavor, string, string]>([
    ["javascript", "gu", "g u"],
    ["python", "ia", "i a"],
    ["pcre", "gg", "g"],
    ["java", "U", "U u"],
  ])("%s accepts %s", (flavor, flags, accepted) => {
    expect(validateFlags(flavor, flags).join(" ")).toBe(accepted);
  });

  it.each<[RegexFlavor, string, string, string]>([
    ["golang", "x", "Flag 'x' is not supported for flavor 'golang'.", ""],
    ["javascript", "uv", 'The flags "u,v" are mutually exclusive flags.', "u"],
    ["dotnet", "iRN", 'The flags "N,R" are mutually exclusive flags.', "i R"],
  ])("%s refuses %s, or drops what does not fit", (flavor, flags, message, sanitized) => {
    // With "iRN", R comes first and claims the exclusive slot, so N is refused or dropped; the
    // message still lists the pair in the flavour's declared order.
    expect(() => validateFlags(flavor, flags)).toThrow(message);
    expect(validateFlags(flavor, flags, "sanitize").join(" ")).toBe(sanitized);
  });
});

describe("applyModifiers", () => {
  // In the row with reset, "i m J" loses i and m, keeps J and gains s. Its removed list names i
  // and m although the row turns nothing off by name.
  it.each<[RegexFlavor, string, string, string, boolean, string, string, string, boolean]>([
    ["pcre2", "i", "a", "i", false, "aD aS aW aP aT", "a", "i", false],
    ["pcre2", "x xx", "", "x", false, "", "", "x", false],
    ["pcre2", "i m J", "s", "", true, "J s", "s", "i m", false],
    ["pcre2", "", "aP", "", false, "aP aT", "aP", "", false],
    ["pcre2", "", "i", "i", false, "", "i", "i", true],
    ["pcre", "", "i", "i", false, "", "i", "i", true],
    ["pcre", "", "i i", "", false, "i", "i", "", true],
    ["dotnet", "s m", "i", "m s", false, "i", "i", "m s", false],
    ["java", "u U", "", "U", false, "", "", "U", false],
    ["java", "", "U", "", false, "U u", "U", "", false],
    ["java", "", "U", "u", false, "U", "U", "u", false],
  ])(
    "%s with [%s] turns «%s» on and «%s» off",
    (flavor, current, on, off, reset, flags, added, removed, twice) => {
      // Splitting an empty text gives one empty name, so the filter is needed for "" to mean no
      // flags.
      const list = (names: string) => names.split(" ").filter(Boolean);
      expect(applyModifiers(list(current), list(on), list(off), flavor, reset)).toEqual({
        flags: list(flags),
        added: list(added),
        removed: list(removed),
        hasDuplicateDefinitions: twice,
      });
    },
  );

  it("stops reading names where none fits", () => {
    // No name fits at z, which ends the loop, so the later s is never reached.
    expect(splitFlagString("imz s", ["i", "m", "s"])).toEqual(["i", "m"]);
  });
});

it("puts the longest line terminators first", () => {
  expect(flagLineTerminators("rust", ["R"])).toEqual(["\\r\\n", "\\r", "\\n"]);
  expect(lineTerminatorStrings(["\\n", "\\u2028", "\\r\\n"])).toEqual(["\r\n", "\n", "\u2028"]);
  expect(() => lineTerminatorStrings(["\\q"])).toThrow("Unknown line terminator: \\q");
});

it("lets an override of code-point reading leave the names alone", () => {
  // Without "u" the computed name mode is ascii, and overriding one field does not recompute the
  // others.
  const config = resolveUnicodeConfig("pcre2", [], { parsingEnabled: true });
  expect(config).toMatchObject({ parsingEnabled: true, identifierParsingMode: "ascii" });
});
