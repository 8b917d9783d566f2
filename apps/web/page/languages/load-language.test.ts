/*
 * Loads languages from catalogs held in data addresses, so that fetching and parsing really take
 * place. At the start a failure is logged and the page stays English; on a later switch it shows a
 * toast. The texts and `documentElement` outlive a test, so both are put back after each one.
 */
import { t, updateTranslations } from "@sievelab/translations";
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import { showToast } from "../toasts.ts";
import catalog from "./german.fixture.json";
import { loadStartLanguage, switchLanguage } from "./load-language.ts";

// Other files may have loaded what is replaced here, and later ones need it as it is.
vi.hoisted(() => vi.resetModules());
afterAll(() => void vi.resetModules());
vi.mock("../toasts.ts", () => ({ showToast: vi.fn() }));
// Dutch has an address but broken JSON, so it fails while parsing; French has no address and fails
// before any fetch.
vi.mock("@sievelab/translations/catalog-addresses", () => ({
  CATALOG_ADDRESSES: new Map([
    ["english.json", "data:,{}"],
    ["german.json", `data:,${encodeURIComponent(JSON.stringify(catalog))}`],
    ["dutch.json", "data:,{broken"],
  ]),
}));

/**
 * A root without children stands for a page not drawn yet, which must not be loaded again.
 */
const root = { hasChildNodes: () => false };
const reload = vi.fn();
const documentElement = { lang: "en" };

beforeEach(() => {
  vi.stubGlobal("document", { documentElement, querySelector: () => root });
  vi.stubGlobal("window", { desktopRuntime: { reload } });
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(console, "warn").mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  reload.mockClear();
  documentElement.lang = "en";
  updateTranslations({});
});

// An unknown code in the address gives way to the setting, while "en" overrides a German setting
// and returns without fetching.
test.each([
  ["?lang=de-AT", "ENGLISH", "de", "Speichern"],
  ["?lang=xx", "GERMAN", "de", "Speichern"],
  ["?lang=en", "GERMAN", "en", "Save"],
  ["", "ENGLISH", "en", "Save"],
])("a page at %j with the setting %s starts in %s", async (query, setting, lang, text) => {
  await loadStartLanguage(query, setting);
  expect([documentElement.lang, t("Save")]).toEqual([lang, text]);
  expect(reload).not.toHaveBeenCalled();
  expect(console.error).not.toHaveBeenCalled();
});

test.each(["DUTCH", "FRENCH", "KLINGON"])(
  "without texts in %s it starts in English",
  async (key) => {
    await loadStartLanguage("", key);
    expect([documentElement.lang, t("Save")]).toEqual(["en", "Save"]);
    expect(console.error).toHaveBeenCalledWith(
      "Unable to initialize app language",
      expect.any(Error),
    );
  },
);

test("a page in view is loaded again in its new language, or says why not", async () => {
  // From here on the page counts as drawn, so each successful change must reload it.
  vi.spyOn(root, "hasChildNodes").mockReturnValue(true);
  await switchLanguage("GERMAN");
  expect(t("{1} matches", 3)).toBe("3 Treffer");
  expect(reload).toHaveBeenCalledOnce();
  await switchLanguage("DUTCH");
  expect(showToast).toHaveBeenCalledWith("Unable to change language. Please try again.", {
    type: "error",
  });
  // Parsing failed before the texts were replaced, so the German ones remain.
  expect(t("Save")).toBe("Speichern");
  // Unlike at the start, English is fetched here: its empty catalog is what removes the German
  // texts.
  await switchLanguage("ENGLISH");
  expect(t("Save")).toBe("Save");
  expect(reload).toHaveBeenCalledTimes(2);
});
