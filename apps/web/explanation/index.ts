export { explanationContentToText } from "./content/content-to-text.ts";
export { escapeControlCharacters } from "./content/escape-control-characters.ts";
export type { ExplanationContent } from "./content/explanation-content.ts";
export { renderExplanationContent } from "./content/render-content.tsx";
export { SyntaxKeyword, SyntaxSample } from "./content/syntax-text.tsx";
export { describeFlag } from "./flags/describe-flag.ts";
export { listOwnErrors } from "./messages/own-errors.ts";
export { getParserErrorMessage } from "./messages/parser-error-messages.ts";
export { explainTokenBrief } from "./messages/token-brief.ts";
export { CopyExplanationButton } from "./panel/copy-explanation-button.tsx";
export { hoverExplanationMarker, useClearExplanationHover } from "./panel/explanation-hover.ts";
export { RegexExplanation } from "./panel/regex-explanation.tsx";
export { createLabelParts, type LabelParts } from "./pattern/label-parts.ts";
export {
  buildTokenTree,
  type ExplanationToken,
  finalizeTokenTree,
} from "./pattern/token-tree.ts";
export { getTokenTitle } from "./titles/token-title.ts";
export { explainToken } from "./wording/explain-token.ts";
export { describeRepetitionRange } from "./wording/repetition.ts";
