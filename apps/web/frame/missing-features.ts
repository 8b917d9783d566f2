type Feature =
  | "text-pipeline"
  | "library"
  | "account"
  | "quiz"
  | "settings"
  | "release-notes"
  | "keyboard-shortcuts"
  | "licenses";

/**
 * Pages and dialogs that the application does not have yet: menus leave out what would lead there.
 * Whoever adds one takes it out of this list.
 */
export const missingFeatures = new Set<Feature>([
  "text-pipeline",
  "library",
  "account",
  "quiz",
  "settings",
  "release-notes",
  "keyboard-shortcuts",
  "licenses",
]);
