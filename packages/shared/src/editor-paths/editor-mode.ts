/**
 * What an editor page does with its pattern, in the order in which menus list it; the values stand
 * in paths, records and settings.
 */
export const EDITOR_MODES = [
  "match",
  "substitution",
  "extraction",
  "unit-tests",
  "text-pipeline",
] as const;

export type EditorMode = (typeof EDITOR_MODES)[number];
