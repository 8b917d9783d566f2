export { PatternSuggestionsProvider } from "./pattern-suggestions-provider.tsx";
