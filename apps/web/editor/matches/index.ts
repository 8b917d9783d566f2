export { MatchAnnouncement } from "./panel/match-announcement.tsx";
export { MatchStatusBar } from "./panel/match-status-bar.tsx";
export { TestStringsPanel } from "./panel/test-strings-panel.tsx";
export { emptyMatchGroupIndex, MatchGroupIndex } from "./results/match-group-index.ts";
export { showMatches } from "./results/match-lookup-field.ts";
export {
  getSelectionMatchStatus,
  type SelectionMatchStatus,
} from "./results/selection-match-status.ts";
export { MatchRun } from "./running/match-run.ts";
export type { TestStringRun } from "./running/test-string-match.ts";
export { TestStringEditor } from "./text/test-string-editor.tsx";
