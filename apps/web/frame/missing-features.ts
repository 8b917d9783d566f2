type Feature = "text-pipeline" | "library" | "account" | "quiz";

/**
 * Pages that the application does not have yet: menus leave out what would lead there.
 * Whoever adds one takes it out of this list.
 */
export const missingFeatures = new Set<Feature>(["text-pipeline", "library", "account", "quiz"]);
