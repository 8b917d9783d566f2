/** A language that the pages can speak. */
export interface LanguageInfo {
  /** Its name in English. */
  text: string;
  nativeName: string;
  /** What the browser's tags for it begin with; also the language of the document. */
  browserLanguageCode: string;
  /** The file of its texts in the folder `catalogs`, once they have been translated. */
  file: string;
}

function language(
  text: string,
  nativeName: string,
  browserLanguageCode: string,
  file: string,
): LanguageInfo {
  return { text, nativeName, browserLanguageCode, file };
}

/** The languages by the keys that the settings store, in the order of the settings' list. */
export const LANGUAGES = {
  ENGLISH: language("English", "English", "en", "english.json"),
  DUTCH: language("Dutch", "Nederlands", "nl", "dutch.json"),
  FRENCH: language("French", "Français", "fr", "french.json"),
  GERMAN: language("German", "Deutsch", "de", "german.json"),
  HINDI: language("Hindi", "हिन्दी", "hi", "hi.json"),
  CHINESE: language("Chinese", "中文", "zh", "zh.json"),
  SWEDISH: language("Swedish", "Svenska", "sv", "sv.json"),
  SPANISH: language("Spanish", "Español", "es", "spanish.json"),
  PORTUGUESE: language("Portuguese (Brazil)", "Português (Brasil)", "pt", "pt_BR.json"),
  POLISH: language("Polish", "Polski", "pl", "pl.json"),
  RUSSIAN: language("Russian", "Русский", "ru", "ru.json"),
  ROMANIAN: language("Romanian", "Română", "ro", "ro.json"),
  ITALIAN: language("Italian", "Italiano", "it", "it.json"),
  INDONESIAN: language("Indonesian", "Bahasa Indonesia", "id", "id.json"),
  JAPANESE: language("Japanese", "日本語", "ja", "ja.json"),
  KOREAN: language("Korean", "한국어", "ko", "ko.json"),
  TURKISH: language("Turkish", "Türkçe", "tr", "tr.json"),
  VIETNAMESE: language("Vietnamese", "Tiếng Việt", "vi", "vi.json"),
};

export type LanguageKey = keyof typeof LANGUAGES;

/** The keys of all languages, in order. */
export const LANGUAGE_KEYS = Object.keys(LANGUAGES) as LanguageKey[];

/** The language that a browser's tag such as "pt-BR" asks for, whatever the region. */
export function findLanguageByBrowserCode(tag: string): LanguageKey | null {
  const [code] = tag.toLowerCase().split("-");
  return LANGUAGE_KEYS.find((key) => LANGUAGES[key].browserLanguageCode === code) ?? null;
}
