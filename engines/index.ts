export {
  DEBUG_TRACE_EVENT_KINDS,
  DEBUG_TRACE_OUTCOMES,
  DEFAULT_DEBUG_EVENT_LIMIT,
  type DebugTrace,
  type DebugTraceEvent,
  type DebugTraceEventKind,
  type DebugTracePath,
  getCodes,
  getColumnBuffers,
  getTraceEvent,
  getTracePath,
  type PatternSpan,
} from "./debug-trace.ts";
export type {
  Engine,
  MatchFindings,
  MatchPayload,
  MatchWorkerOptions,
  MatchWorkerResult,
  Substitution,
  SubstPayload,
  SubstWorkerOptions,
  SubstWorkerResult,
} from "./engine.ts";
export { EngineErrorCode, isOutOfMemoryError, isRegexTooLargeError } from "./engine-error-codes.ts";
export { MatchResult } from "./match-result.ts";
export {
  createUniformGroupLayout,
  decodeMatchGroup,
  getMatchGroupRange,
  type MatchGroup,
  type PackedMatchResult,
} from "./packed-match-result.ts";
