export {
  findLanguageByBrowserCode,
  LANGUAGE_KEYS,
  LANGUAGES,
  type LanguageInfo,
  type LanguageKey,
} from "./languages.ts";
export {
  type Catalog,
  type DeferredMessage,
  deferMessage,
  getTranslation,
  t,
  updateTranslations,
} from "./translate.ts";
