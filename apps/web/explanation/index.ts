export { explanationContentToText } from "./content/content-to-text.ts";
export type { ExplanationContent } from "./content/explanation-content.ts";
export { renderExplanationContent } from "./content/render-content.tsx";
export { SyntaxKeyword, SyntaxSample } from "./content/syntax-text.tsx";
export { describeFlag, type FlagDescription } from "./flags/describe-flag.ts";
export { MatchErrorBadge } from "./match-information/match-error-badge.tsx";
export { MatchInformation } from "./match-information/match-information.tsx";
export { getParserErrorMessage } from "./messages/parser-error-messages.ts";
export { explainTokenBrief, type TokenBrief } from "./messages/token-brief.ts";
