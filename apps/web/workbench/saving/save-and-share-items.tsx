/*
 * Fills the save menu with the command that fits the open workspace, followed by the links that
 * can be copied. The command comes from `selectSaveCommand`, so the label, the icon and the action
 * change together when the save destination or the edit right changes. The links depend on two
 * separate conditions, a saved path and the capability to share a draft, and are grouped in a
 * submenu when both hold.
 */
import { SAVE_WORKSPACE, UPDATE_WORKSPACE } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { Copy, SaveAll } from "lucide-react";
import { getDesktopEditor } from "../../bridge/index.ts";
import {
  getUpstreamOrigin,
  isUpstreamLocal,
  protectLink,
  showToast,
  trackEvent,
  usePageValue,
} from "../../page/index.ts";
import { ShortcutHint } from "../../shortcuts/index.ts";
import {
  getFlushedState,
  useAppSelector,
  useAppStore,
  useEditorCapability,
} from "../../store/index.ts";
import { CopyButton, MenuItem, MenuSeparator, Submenu } from "../../ui/index.ts";
import { createDraftLink } from "./draft-link.ts";
import styles from "./save-and-share-items.module.css";
import { askWhereToSave, selectSaveCommand } from "./save-commands.ts";
import { selectSavedPath } from "./save-selectors.ts";

function SaveItems() {
  // A non-null `fileSave` marks a file save under way; it disables "Save As…" too, so that no
  // second save is started from there meanwhile.
  const isSaving = usePageValue(getDesktopEditor().fileSave) !== null;
  const { label, localLabel, icon, run } = useAppSelector(selectSaveCommand);
  // Without a destination the main command already asks where to save, so a separate "Save As…"
  // would open the same dialog.
  const hasDestination = useAppSelector(({ workspace }) => workspace.saveDestination !== null);
  return (
    <>
      <MenuItem
        icon={icon}
        isLoading={isSaving}
        endAdornment={<ShortcutHint shortcut={SAVE_WORKSPACE} />}
        onClick={run}
      >
        {isSaving ? t("Saving…") : t((isUpstreamLocal() && localLabel) || label)}
      </MenuItem>
      {hasDestination && (
        <MenuItem
          icon={SaveAll}
          disabled={isSaving}
          endAdornment={<ShortcutHint shortcut={UPDATE_WORKSPACE} />}
          onClick={() => askWhereToSave()}
        >
          {t("Save As…")}
        </MenuItem>
      )}
    </>
  );
}

/** Links to the saved workspace, and one that carries what is in the editor now. */
function LinkItems() {
  const store = useAppStore();
  const savedPath = useAppSelector(selectSavedPath);
  const hasDraftLink = useEditorCapability("copy-shareable-link").status === "available";

  // Called on demand through `getCopyText`, so the link holds the editor state at the time of
  // copying and not that of the last render. Null means that there is nothing to copy, and the
  // toast has told why.
  function getDraftLink(): string | null {
    trackEvent("workspace.link_copy_clicked");
    const link = createDraftLink(getUpstreamOrigin(), getFlushedState(store));
    if (link === null) {
      showToast(t("The current editor state is too large to fit in a URL"), { type: "error" });
    }
    return link && protectLink(link);
  }

  // False when the server is not local, which lets each button fall back to its own success
  // message through `||`.
  const localMessage =
    isUpstreamLocal() &&
    t("Link copied. It opens on this computer only, while SieveLab is running.");
  // With both links the submenu trigger already says "Copy…", so the items are named by the link
  // alone; a single item has to carry the verb itself.
  const hasBoth = savedPath !== null && hasDraftLink;
  const items = (
    <>
      {savedPath !== null && (
        <CopyButton
          variant="menu"
          text={hasBoth ? t("Workspace link") : t("Copy workspace link")}
          successMessage={localMessage || t("Workspace link copied")}
          copyText={getUpstreamOrigin() + savedPath}
        />
      )}
      {hasDraftLink && (
        <CopyButton
          variant="menu"
          text={hasBoth ? t("Draft link") : t("Copy draft link")}
          successMessage={localMessage || t("State URL copied to clipboard")}
          getCopyText={getDraftLink}
        />
      )}
      {hasDraftLink && (
        <p className={styles.note}>
          {t("A draft link holds your pattern and text: whoever sees it can read them.")}
        </p>
      )}
    </>
  );
  // Leaves before the separator is rendered, which would otherwise stand at the end of the menu
  // with nothing below it.
  if (savedPath === null && !hasDraftLink) return null;
  return (
    <>
      <MenuSeparator />
      {hasBoth ? (
        <Submenu icon={Copy} trigger={t("Copy…")}>
          {items}
        </Submenu>
      ) : (
        items
      )}
    </>
  );
}

/** Saves the workspace, and copies links to it. */
export function SaveAndShareItems() {
  return (
    <>
      <SaveItems />
      <LinkItems />
    </>
  );
}
