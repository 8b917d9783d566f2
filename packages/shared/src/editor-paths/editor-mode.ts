/** What an editor page does with its pattern; the values stand in paths, records and settings. */
export const EditorMode = {
  MATCH: "match",
  SUBSTITUTION: "substitution",
  EXTRACTION: "extraction",
  UNIT_TESTS: "unit-tests",
  TEXT_PIPELINE: "text-pipeline",
} as const;

export type EditorMode = (typeof EditorMode)[keyof typeof EditorMode];

/** Every editor mode, in the order in which menus list them. */
export const EDITOR_MODES = Object.values(EditorMode);
