export {
  isSameRegex,
  type RegexSource,
  selectedRegexTokenChanged,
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
