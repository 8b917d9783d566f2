export {
  getEnabledTestStrings,
  selectCaptureGroupInfo,
  selectEnabledTestStrings,
  selectRegexParseSummary,
  selectSelectedTestString,
  selectSubpatternByNumber,
} from "./regex-editor-selectors.ts";
export {
  additionalTestStringAdded,
  regexFlagsChanged,
  regexFlavorChanged,
  regexParsed,
  regexParsingStarted,
  regexStringChanged,
  substStringChanged,
  testStringChanged,
  testStringDisabledChanged,
  testStringRemoved,
  testStringRenamed,
  testStringSelected,
  testStringsLoaded,
  testStringsReordered,
} from "./regex-editor-slice.ts";
export {
  createRegexEditorState,
  createTestString,
  type RegexEditorState,
} from "./regex-editor-state.ts";
export { type RegexParseSummary, toRegexParseSummary } from "./regex-parse-summary.ts";
export { editorModeFromSearchParams, getReplacementFields } from "./replacement-fields.ts";
