/*
 * Finds the words for a tab, from the name it was given down to the page or editor mode it shows.
 */
import type { DesktopTabEntry } from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { getEditorModeLabel } from "../../page/index.ts";

type ViewKey = NonNullable<DesktopTabEntry["viewKey"]>;

const pageLabels: Record<Exclude<ViewKey, EditorMode>, string> = {
  regex: "Editor",
  library: "Library",
  quiz: "Quiz",
  account: "Account",
};

function isPage(viewKey: ViewKey): viewKey is keyof typeof pageLabels {
  return Object.hasOwn(pageLabels, viewKey);
}

/** What a tab without a name is called: by its page, or "" while it was never opened. */
export function getTabLabel({ customName, documentTitle, viewKey }: DesktopTabEntry): string {
  const name = customName ?? documentTitle;
  // Only undefined leads on to the view key, where undefined and null differ: the first gives "",
  // the second "Page not found".
  if (name !== undefined) return name;
  if (viewKey === undefined) return "";
  if (viewKey === null) return t("Page not found");
  return isPage(viewKey) ? t(pageLabels[viewKey]) : getEditorModeLabel(viewKey);
}
