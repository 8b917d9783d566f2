/*
 * Checks what can be completed behind a partly typed property name, per flavour. The helper builds
 * a fresh state without flags to get the flavour's configuration, so the results depend only on
 * flavour, text and negation mark.
 */
import { expect, it } from "vitest";
import { getUnicodePropertyConfig } from "../families/unicode-properties/index.ts";
import type { RegexFlavor } from "../frame/flavors.ts";
import { createParserState } from "../frame/state.ts";
import { getUnicodePropertyCompletion } from "./unicode-property-completion.ts";

const complete = (flavor: RegexFlavor, text: string, mark?: string) =>
  getUnicodePropertyCompletion(
    text,
    getUnicodePropertyConfig(createParserState("regex", { flavor, flags: "" })),
    mark,
  );

it("offers values once a key and its delimiter are typed", () => {
  // The mark is cut off before the key is read and put back into the prefix; once typed, it is no
  // longer on offer.
  expect(complete("pcre2", "^sc=", "^")).toEqual({
    prefix: "^sc=",
    availableNegation: undefined,
    kinds: ["script"],
    keys: [],
    isValuePhase: true,
  });
  expect(complete("pcre2", "sex=a", "^")).toMatchObject({ kinds: [], isValuePhase: false });
});

it("offers bare names and the keys that the flavour reads", () => {
  // Three keys with two delimiters each give six entries, and their order matters to the
  // comparison.
  const keys = ["Script", "Script_Extensions", "Bidi_Class"].flatMap((key) => [
    `${key}=`,
    `${key}:`,
  ]);
  expect(complete("pcre2", "Lu", "^")).toEqual({
    prefix: "",
    availableNegation: "^",
    kinds: ["category", "binary", "script"],
    keys,
    isValuePhase: false,
  });
});

it("offers nothing behind a delimiter that the flavour does not read", () => {
  expect(complete("golang", "Script=", undefined)).toMatchObject({ kinds: [], keys: [] });
});
