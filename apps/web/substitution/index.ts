export { ExtractionHint } from "./extraction-hint.tsx";
export { SubstitutionPanel } from "./lazy-panel.tsx";
export { SubstitutionInput } from "./substitution-input.tsx";
export { SubstitutionResultView } from "./substitution-result-view.tsx";
