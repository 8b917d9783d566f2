export type { ActiveRegexDetails } from "./active-regex-details.ts";
export { convertedPatternToEditorInput } from "./converted-pattern.ts";
export {
  isSameRegex,
  type RegexSource,
  selectedRegexTokenChanged,
  selectRegexSourceData,
} from "./regex-source.ts";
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
export {
  useRegexInput,
  useRegexParseSummary,
  useReplacementInputParser,
} from "./use-input-parsers.ts";
