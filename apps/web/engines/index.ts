export { EngineErrorCode } from "./engine-errors.ts";
export {
  decodeMatchGroup,
  getMatchGroupRange,
  type MatchGroup,
  type PackedMatchResult,
} from "./packed-match-result.ts";
