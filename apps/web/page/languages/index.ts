export { findLanguageToSuggest, rememberLanguageSuggestion } from "./language-suggestion.ts";
export {
  loadLanguage,
  loadStartLanguage,
  OFFERED_LANGUAGES,
  switchLanguage,
} from "./load-language.ts";
