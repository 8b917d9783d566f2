/*
 * Supplies the title and the editor link of a library entry. Both read the same query through
 * useLibraryEntry, so neither takes props and both change when the entry arrives.
 */
import { createEditorPath } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { trackEvent } from "../../page/index.ts";
import { LinkButton, pageIcons } from "../../ui/index.ts";
import { useLibraryEntry } from "./use-library-entry.ts";

export function LibraryEntryTitle() {
  return useLibraryEntry().currentData?.title ?? t("Community Library Entry");
}

/** Opens the published workspace in the editor. */
export function OpenWorkspaceButton() {
  const { currentData: entry } = useLibraryEntry();
  // Without data there is no permalink, version or mode to build a path from, so the button is
  // left out rather than disabled.
  if (!entry) return null;
  const { permalinkFragment, version, preferredEditorMode: editorMode } = entry;
  return (
    <LinkButton
      variant="ghost"
      icon={pageIcons[editorMode]}
      text={t("Open Workspace")}
      to={createEditorPath({ permalinkFragment, version, editorMode })}
      onClick={() => trackEvent("library.workspace_opened")}
    />
  );
}
