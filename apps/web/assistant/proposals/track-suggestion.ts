/*
 * Reports what is done with a suggestion as one event, told apart by its properties. The workspace
 * is "regex" unless given, and `count` stays undefined for actions that do not deal in numbers.
 */
import { trackEvent } from "../../page/index.ts";
import type { RegexMode } from "../state/assistant-records.ts";

/** What a suggestion can change. */
export type SuggestionTarget =
  | "regex"
  | Extract<RegexMode, "substitution" | "extraction">
  | "test-strings"
  | "unit-tests"
  | "pipeline"
  | "proposal";

export function trackSuggestion(
  action: "apply" | "undo" | "add" | "discard",
  target: SuggestionTarget,
  workspace: "regex" | "pipeline" = "regex",
  count?: number,
): void {
  const properties = { feature: "ai-assistant", workspace, action, target, count };
  trackEvent("assistant.suggestion_action", properties);
}
