import { afterEach, expect, test } from "vitest";
import { getTranslation, t, updateTranslations } from "./translate.ts";

afterEach(() => updateTranslations({}));

test.each<[string, (string | number)[], string]>([
  ["{1} matches", [3], "3 matches"],
  ["{2} of {1}", ["a", "b"], "b of a"],
  ["{1}{1}", ["a"], "aa"],
  ["#{1} stays", ["x"], "{1} stays"],
  ["##{1}", ["x"], "#{1}"],
  ["{0}, {01}, {1 } and {1a}", [], "{0}, {01}, {1 } and {1a}"],
  ["Use {1}", ["$& and {1}"], "Use $& and {1}"],
  ["{1} s", [0.5], "0.5 s"],
  ["{1} matches // in a sentence", [3], "3 matches"],
])("%s with %j", (key, args, text) => {
  expect(t(key, ...args)).toBe(text);
});

test("a placeholder without a text or number is an error", () => {
  expect(() => t("Step {1}")).toThrow("Placeholder '0' referencing invalid argument: 'Step {1}'");
  // @ts-expect-error: the types forbid it, but a value from elsewhere may get here
  expect(() => t("Step {1}", true)).toThrow("Placeholder '0' is not a string: 'boolean'");
});

test("texts that the catalog lacks or leaves empty are English", () => {
  updateTranslations({ "{1} of {2}": "{2}: {1}", Save: "", "Undo // in a menu": "Annuler" });
  expect(t("{1} of {2}", 1, 2)).toBe("2: 1");
  expect(t("Save")).toBe("Save");
  expect([t("Undo // in a menu"), t("Undo"), t("Undo // of a key")]).toEqual([
    "Annuler",
    "Undo",
    "Undo",
  ]);
  expect(getTranslation("constructor")).toBe("constructor");
  expect(() => t("{1} of {2}", 1)).toThrow("'{1} of {2}'");
});
