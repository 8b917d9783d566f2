export { SubstitutionInput } from "./substitution-input.tsx";
export { SubstitutionPanel } from "./substitution-panel.tsx";
export { SubstitutionResultView } from "./substitution-result-view.tsx";
