/* What the document is called; like all titles, never translated. */

export const libraryPageTitle = "Regex Library";
export const libraryPageDescription =
  "Browse published patterns and open any of them in the editor.";
