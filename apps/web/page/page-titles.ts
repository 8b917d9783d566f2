/** The title and description of a page that gives itself none; like all titles, never translated. */
export const defaultPageTitle = "Regex Workbench";
export const defaultPageDescription =
  "Write, run, explain and convert regular expressions in ten flavours.";

/** The title as the window and its tab show it. */
export function formatPageTitle(title: string): string {
  return `sievelab: ${title}`;
}
