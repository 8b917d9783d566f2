import { expect, it } from "vitest";
import { characterTableRegistry } from "./character-tables.ts";

it("tells apart what belongs to a list, also by case", () => {
  const has = characterTableRegistry.has;
  expect(has("pcre2-inline-modifiers", "aD")).toBe(true);
  expect(has("pcre-inline-modifiers", "a")).toBe(false);
  expect(has("golang-anchors", "Z")).toBe(false);
  expect(has("pcre-numeric-verbs", "LIMIT_DEPTH")).toBe(true);
  expect(has("pcre-start-verb-names", "LIMIT_DEPTH")).toBe(false);
});

it("answers for keys that do not exist", () => {
  expect(characterTableRegistry.values("constructor")).toBeUndefined();
  expect(characterTableRegistry.get("constructor").size).toBe(0);
});
