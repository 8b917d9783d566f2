export {
  DEBUG_TRACE_EVENT_KINDS,
  DEBUG_TRACE_OUTCOMES,
  DEFAULT_DEBUG_EVENT_LIMIT,
  type DebugTrace,
  EngineErrorCode,
  getCodes,
  getColumnBuffers,
  getMatchGroupRange,
  getTraceEvent,
  getTracePath,
  isOutOfMemoryError,
  isRegexTooLargeError,
  type MatchGroup,
  MatchResult,
  type PackedMatchResult,
  type PatternSpan,
  type SubstWorkerResult,
} from "@sievelab/engines";
export { getEngineErrorMessage } from "./engine-errors.ts";
export {
  type DefaultRegexConfig,
  getAllFlavorInfos,
  getAvailableFlags,
  getDefaultRegexConfig,
  getDelimiterPair,
  getDelimiterPrefix,
  getFlavorInfo,
  normalizeDefaultRegexConfig,
  normalizeDelimiter,
  normalizeFlags,
  normalizeRegexConfig,
  PARSER_FEATURE_FLAGS,
  type RegexConfig,
  switchFlavor,
} from "./flavor-registry.ts";
export { loadEngineAhead } from "./flavor-worker-client.ts";
export { probeJavaScriptEngine } from "./probe-javascript-engine.ts";
export { getRegexParserOptions } from "./regex-parser-options.ts";
export {
  createEngineRunner,
  createMatchRunner,
  createSubstRunner,
  type FailedRun,
  getRunError,
  type MatchRunData,
  type MatchRunner,
  type SubstRunner,
} from "./runners.ts";
