export { MatchStatusBar } from "./panel/match-status-bar.tsx";
export { type TestStringRun, TestStringsPanel } from "./panel/test-strings-panel.tsx";
export {
  getSelectionMatchStatus,
  type SelectionMatchStatus,
} from "./results/selection-match-status.ts";
