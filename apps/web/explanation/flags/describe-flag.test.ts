/*
 * Checks the flag descriptions against the flags that the engines list, and the text form of a
 * whole flag.
 */
import { expect, test } from "vitest";
import { getAllFlavorInfos, getAvailableFlags } from "../../engines/index.ts";
import { explanationContentToText } from "../content/content-to-text.ts";
import { describeFlag } from "./describe-flag.ts";

test("every flag that a flavour accepts is described in a text of its own", () => {
  for (const { flavor } of getAllFlavorInfos()) {
    const flags = [...getAvailableFlags(flavor)];
    const texts = flags.map((flag) => explanationContentToText(describeFlag(flag, flavor).label));
    // Two flags with the same text would make the set smaller than the list.
    expect(new Set(texts).size).toBe(flags.length);
    // A flag without a description names itself and has no colon, so it fails here.
    for (const text of texts) expect(text).toMatch(/^[\w -]+: ./);
  }
});

test("a flag that is switched off shows with its letter", () => {
  expect(explanationContentToText(describeFlag("i", "pcre2", true))).toMatch(/^-i Insensitive: /);
  expect(explanationContentToText(describeFlag("?", "pcre2"))).toBe("? ?");
});
