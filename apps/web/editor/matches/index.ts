export { MatchStatusBar } from "./panel/match-status-bar.tsx";
export { type TestStringRun, TestStringsPanel } from "./panel/test-strings-panel.tsx";
export { emptyMatchGroupIndex, MatchGroupIndex } from "./results/match-group-index.ts";
export {
  getSelectionMatchStatus,
  type SelectionMatchStatus,
} from "./results/selection-match-status.ts";
export { TestStringEditor } from "./text/test-string-editor.tsx";
