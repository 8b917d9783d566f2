export {
  findLanguageByBrowserCode,
  LANGUAGE_KEYS,
  LANGUAGES,
  type LanguageInfo,
  type LanguageKey,
} from "./languages.ts";
export { deferOrdinal, formatOrdinal } from "./ordinals.ts";
export {
  type Catalog,
  type DeferredMessage,
  deferMessage,
  getEnglishText,
  getTranslation,
  type TextKey,
  t,
  updateTranslations,
} from "./translate.ts";
