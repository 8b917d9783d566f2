/*
 * Checks that entries which only PCRE2 has don't slip into the PCRE tables that its own are built
 * beside.
 */
import { expect, it } from "vitest";
import { inlineModifiers, numericVerbs, startVerbs } from "./character-tables.ts";

it("keeps the flavours' vocabularies apart", () => {
  expect(inlineModifiers.pcre2.has("aD")).toBe(true);
  expect(inlineModifiers.pcre.has("a")).toBe(false);
  expect(numericVerbs.pcre2.has("LIMIT_DEPTH")).toBe(true);
  expect(startVerbs.pcre.has("LIMIT_DEPTH")).toBe(false);
});
