export { ActiveRegexInput } from "./active-regex-input.tsx";
export { DelimiterLabel } from "./delimiter-label.tsx";
export { FlagLabel } from "./flag-label.tsx";
export * from "./flavors/index.ts";
export { getParseResult, regexParseField } from "./pattern-editor/parse-field.ts";
export { regexParserConfig } from "./pattern-editor/parser-binding.ts";
export {
  type PatternSuggestions,
  PatternSuggestionsContext,
} from "./pattern-editor/pattern-suggestions.ts";
export {
  RegexPatternEditor,
  type RegexPatternEditorProps,
} from "./pattern-editor/regex-pattern-editor.tsx";
export { PatternField, type PatternFieldProps } from "./pattern-field.tsx";
export { CurrentRegexInfoBadge, RegexInfoBadge } from "./regex-info-badge.tsx";
export { RegexInput } from "./regex-input.tsx";
