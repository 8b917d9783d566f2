export { MatchStatusBar } from "./panel/match-status-bar.tsx";
export { TestStringsPanel } from "./panel/test-strings-panel.tsx";
export {
  getSelectionMatchStatus,
  type SelectionMatchStatus,
} from "./results/selection-match-status.ts";
