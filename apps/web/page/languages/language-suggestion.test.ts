/*
 * Checks when another language is suggested: it depends on the browser's first language, the
 * letters that can be drawn and the time since the last suggestion. Catalogs, canvas, storage and
 * clock are replaced. The list of shown languages is worked out once and kept by the module, so
 * the tests share it.
 */
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import { findLanguageToSuggest, rememberLanguageSuggestion } from "./language-suggestion.ts";

// Other files may have loaded what is replaced here, and later ones need it as it is.
vi.hoisted(() => vi.resetModules());
afterAll(() => void vi.resetModules());
// Only the file names count here, as they decide which languages are offered; "fr" finds none.
vi.mock("@sievelab/translations/catalog-addresses", () => ({
  CATALOG_ADDRESSES: new Map([
    ["english.json", ""],
    ["german.json", ""],
    ["zh.json", ""],
  ]),
}));

/** What a computer draws that has only the letters of ASCII. */
class Canvas {
  /**
   * Letters beyond ASCII all give the same data, so the two Chinese sample letters look equal and
   * Chinese is left out.
   */
  getContext() {
    let drawn = "";
    return {
      fillText(letter: string) {
        drawn = letter;
      },
      getImageData: () => ({ data: [drawn > "~" ? "a box" : drawn] }),
    };
  }
}

const DAY = 86_400_000;
let stored: string | null;

beforeEach(() => {
  stored = null;
  // With nothing stored the last suggestion counts as time 0, so the clock must start more than 14
  // days after it.
  vi.useFakeTimers({ now: 100 * DAY });
  vi.stubGlobal("document", { documentElement: { lang: "en" } });
  vi.stubGlobal("OffscreenCanvas", Canvas);
  vi.stubGlobal("localStorage", {
    getItem: () => stored,
    setItem: (_: string, value: string) => {
      stored = value;
    },
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// Only the first preference counts, hence null for "en-GB" before "de"; an empty list falls back
// to `language`.
test.each([
  [["de-AT", "en"], "GERMAN"],
  [["en-GB", "de"], null],
  [["fr"], null],
  [["zh-CN"], null],
  [["xx"], null],
  [[], "GERMAN"],
])("to a browser that prefers %j it suggests %s", (languages, expected) => {
  vi.stubGlobal("navigator", { languages, language: "de" });
  expect(findLanguageToSuggest()).toBe(expected);
});

test("it asks again after two weeks, unless the user wants to keep English", () => {
  vi.stubGlobal("navigator", { languages: ["de"] });
  rememberLanguageSuggestion({ dismissed: false });
  vi.advanceTimersByTime(14 * DAY - 1);
  expect(findLanguageToSuggest()).toBeNull();
  vi.advanceTimersByTime(1);
  expect(findLanguageToSuggest()).toBe("GERMAN");

  rememberLanguageSuggestion({ dismissed: true });
  // This call must change nothing, or the dismissal would be lost and German suggested again.
  rememberLanguageSuggestion({ dismissed: false });
  vi.advanceTimersByTime(100 * DAY);
  expect(findLanguageToSuggest()).toBeNull();
});
