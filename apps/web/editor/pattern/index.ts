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
export { treeviewHoverPlugin } from "./pattern-editor/treeview-hover.ts";
export { PatternField, type PatternFieldProps } from "./pattern-field.tsx";
export { CurrentRegexInfoBadge, RegexInfoBadge } from "./regex-info-badge.tsx";
export { RegexInput } from "./regex-input.tsx";
export type { RegexPaste } from "./regex-literal.ts";
export { useRegexPasteHandler } from "./use-regex-paste-handler.ts";
