export { findLanguageToSuggest, rememberLanguageSuggestion } from "./language-suggestion.ts";
export { loadStartLanguage, OFFERED_LANGUAGES, switchLanguage } from "./load-language.ts";
