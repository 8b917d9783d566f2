export { type StyledTokenRun, toStyledTokenRuns } from "./styled-token-runs.ts";
export type { Token, TokenType } from "./token.ts";
export {
  getTokenClassName,
  type TokenDescription,
  type TokenLike,
  type TokenSummary,
} from "./token-class-name.ts";
