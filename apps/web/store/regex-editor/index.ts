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
  type ConvertedTexts,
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
  textsConverted,
} from "./regex-editor-slice.ts";
export {
  createRegexEditorState,
  createTestString,
  hasSameReplacements,
  type RegexEditorState,
} from "./regex-editor-state.ts";
export { type RegexParseSummary, toRegexParseSummary } from "./regex-parse-summary.ts";
export { editorModeFromSearchParams, getReplacementFields } from "./replacement-fields.ts";
