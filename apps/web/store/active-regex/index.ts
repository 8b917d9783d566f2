export type { ActiveRegexDetails } from "./active-regex-details.ts";
export { type ConvertedPattern, convertedPatternToEditorInput } from "./converted-pattern.ts";
export {
  isSameRegex,
  type RegexSource,
  selectedRegexTokenChanged,
  selectRegexSourceData,
  type TokenId,
} from "./regex-source.ts";
export type { RegexSourceEdit } from "./regex-source-edit.ts";
export {
  type ActiveRegexEditor,
  getFlushedState,
  useActiveRegex,
  useActiveRegexDetails,
  useActiveRegexEditor,
  useActiveRegexReader,
  useActiveRegexSource,
  useSelectedRegexToken,
} from "./use-active-regex.ts";
export { useRegexInputParser, useReplacementInputParser } from "./use-input-parsers.ts";
