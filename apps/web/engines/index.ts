export {
  DEFAULT_DEBUG_EVENT_LIMIT,
  type DebugTrace,
  type DebugTraceEvent,
  type DebugTraceEventKind,
  type DebugTracePath,
  type PatternSpan,
} from "./debug-trace.ts";
export {
  EngineErrorCode,
  getEngineErrorMessage,
  isOutOfMemoryError,
  isRegexTooLargeError,
} from "./engine-errors.ts";
export {
  type DefaultRegexConfig,
  type FlavorInfo,
  getAllFlavorInfos,
  getAvailableFlags,
  getDefaultRegexConfig,
  getDelimiterPair,
  getFlavorInfo,
  normalizeDefaultRegexConfig,
  normalizeDelimiter,
  normalizeFlags,
  normalizeRegexConfig,
  PARSER_FEATURE_FLAGS,
  type RegexConfig,
} from "./flavor-registry.ts";
export { probeJavaScriptEngine } from "./javascript/probe-javascript-engine.ts";
export {
  decodeMatchGroup,
  getMatchGroupRange,
  type MatchGroup,
  type PackedMatchResult,
} from "./packed-match-result.ts";
export {
  createMatchRunner,
  createSubstRunner,
  type EngineRunResult,
  isGenericSubstitutionFlavor,
  type MatchRunData,
  type MatchRunner,
  type SubstRunner,
} from "./runners.ts";
export type {
  MatchPayload,
  MatchWorkerOptions,
  MatchWorkerResult,
  PrecomputedReplacement,
  SubstPayload,
  SubstWorkerOptions,
  SubstWorkerResult,
} from "./worker-messages.ts";
