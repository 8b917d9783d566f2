import {
  findLanguageByBrowserCode,
  LANGUAGE_KEYS,
  LANGUAGES,
  t,
  updateTranslations,
} from "@sievelab/translations";
import { CATALOG_ADDRESSES } from "@sievelab/translations/catalog-addresses";
import { getDesktopRuntime } from "../desktop-runtime.ts";
import { APP_ROOT_SELECTOR } from "../page-constants.ts";
import { showToast } from "../toasts.ts";

/** The languages that the user can choose: those whose texts have been translated. */
export const OFFERED_LANGUAGES = LANGUAGE_KEYS.filter((key) =>
  CATALOG_ADDRESSES.has(LANGUAGES[key].file),
);

/**
 * Makes the page speak a language, given by its key. A page that is in view already is loaded again,
 * and with it all others: texts that have been drawn do not change.
 */
async function loadLanguage(language: string): Promise<void> {
  const key = OFFERED_LANGUAGES.find((offered) => offered === language);
  const address = key && CATALOG_ADDRESSES.get(LANGUAGES[key].file);
  if (!address) throw new Error(`There are no texts in the language "${language}".`);
  const response = await fetch(address);
  if (!response.ok) throw new Error(`The texts of ${address} cannot be read.`);
  updateTranslations(await response.json());
  document.documentElement.lang = LANGUAGES[key].browserLanguageCode;
  if (document.querySelector(APP_ROOT_SELECTOR)?.hasChildNodes()) {
    await getDesktopRuntime().reload();
  }
}

/**
 * Loads the language in which a page starts, before anything is drawn: the one that its address asks
 * for, else that of the settings. The page goes on in English when the texts cannot be had.
 */
export async function loadStartLanguage(query: string, setting: string): Promise<void> {
  const asked = findLanguageByBrowserCode(new URLSearchParams(query).get("lang") ?? "");
  const language = asked ?? setting;
  if (language === "ENGLISH") return;
  try {
    await loadLanguage(language);
  } catch (error) {
    console.error("Unable to initialize app language", error);
  }
}

/** Changes to the language that the user has chosen in the settings, or says that it failed. */
export async function switchLanguage(language: string): Promise<void> {
  try {
    await loadLanguage(language);
  } catch (error) {
    console.warn("Unable to change language", error);
    showToast(t("Unable to change language. Please try again."), { type: "error" });
  }
}
