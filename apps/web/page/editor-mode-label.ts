/*
 * Maps each editor mode to a text key; the `Record` type makes a mode without a label a compile
 * error.
 */
import type { EditorMode } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";

const labels: Record<EditorMode, TextKey> = {
  match: "Match",
  substitution: "Substitution",
  extraction: "Extraction",
  "unit-tests": "Unit Tests",
  "text-pipeline": "Text Pipeline",
};

/** What the interface calls an editor mode. */
export function getEditorModeLabel(mode: EditorMode): string {
  // Translated on each call, not when the module loads.
  return t(labels[mode]);
}
