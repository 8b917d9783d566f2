export { findLanguageToSuggest, rememberLanguageSuggestion } from "./language-suggestion.ts";
export { loadStartLanguage, switchLanguage } from "./load-language.ts";
export { getShownLanguages } from "./shown-languages.ts";
