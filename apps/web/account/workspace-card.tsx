/*
 * Draws one row of the list of saved workspaces: a linked title, facts about the workspace, its
 * tags, its pattern and a toolbar of actions. The whole item is handed down, and the parts take
 * from it what they need. The tag list also reads the filter of the account page, so that it can
 * mark the tags in the filter and keep them in sight.
 */
import type { AccountHistoryItem } from "@sievelab/schemas";
import { createEditorPath } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { Ellipsis } from "lucide-react";
import { useState } from "react";
import { FlavorBadge } from "../editor/pattern/flavors/index.ts";
import { normalizeRegexConfig } from "../engines/index.ts";
import { FavoriteToggleButton, WorkspaceMenu } from "../frame/index.ts";
import {
  formatDate,
  formatRelativeTime,
  getEditorModeLabel,
  toDeleteCodeEntry,
} from "../page/index.ts";
import { CopyableRegexDisplay } from "../regex-display/index.ts";
import {
  Button,
  IconButton,
  LedgerRow,
  Link,
  MetaList,
  MetaListItem,
  Tooltip,
} from "../ui/index.ts";
import { useAccountQuery } from "./account-query.ts";
import styles from "./account-workspace-list.module.css";

/** How many tags a workspace shows at first, beside those that are in the filter. */
const SHOWN_TAGS = 2;

/**
 * Tags serve as React keys, so a workspace must not hold the same one twice.
 */
function WorkspaceTagList({ tags }: { tags: readonly string[] }) {
  const { filterTags } = useAccountQuery();
  const [isOpen, setIsOpen] = useState(false);
  if (tags.length === 0) return null;
  // With tags a, b, c, d and a filter on d, the first two pass by index and d by the filter, so
  // just c is hidden and the button says "+1 more".
  const isShown = (tag: string, index: number) => index < SHOWN_TAGS || filterTags.includes(tag);
  // Counted without regard to isOpen. If it fell to 0 on opening, the button would vanish and the
  // list could not be folded again.
  const hiddenCount = tags.filter((tag, index) => !isShown(tag, index)).length;
  return (
    <div className={styles.tags}>
      {tags
        .filter((tag, index) => isOpen || isShown(tag, index))
        .map((tag) => (
          <span
            key={tag}
            className={styles.tag}
            data-marked={filterTags.includes(tag) || undefined}
          >
            {tag}
          </span>
        ))}
      {hiddenCount > 0 && (
        <Button
          variant="text"
          aria-expanded={isOpen}
          text={isOpen ? t("Show fewer") : t("+{1} more", hiddenCount)}
          onClick={() => setIsOpen(!isOpen)}
        />
      )}
    </div>
  );
}

function WorkspaceCardActions({ item }: { item: AccountHistoryItem }) {
  const { permalinkFragment, isFavorite, preferredEditorMode } = item;
  // Either of the two codes is enough for the menu to get a delete entry; with neither it gets
  // null.
  const hasDeleteCode = item.permalinkDeleteCode || item.permalinkVersionDeleteCode;
  return (
    <div role="toolbar" aria-label={t("Workspace actions")} className={styles.actions}>
      <FavoriteToggleButton
        permalinkFragment={permalinkFragment}
        isFavorite={isFavorite}
        editorMode={preferredEditorMode}
      />
      <WorkspaceMenu
        workspace={item}
        deleteCode={hasDeleteCode ? toDeleteCodeEntry(item) : null}
        trigger={<IconButton variant="ghost" icon={Ellipsis} aria-label={t("Workspace actions")} />}
      />
    </div>
  );
}

/** A saved workspace: what it is, its pattern, and what can be done with it. */
export function WorkspaceCard({ item }: { item: AccountHistoryItem }) {
  // The user's own title comes before the one from the library, and an empty string falls through
  // to the next just as null does.
  const { permalinkFragment, version, preferredEditorMode: editorMode, regex, dateAdded } = item;
  // The flavor badge and the pattern draw from these normalized values, but whether they appear is
  // decided by the raw item: a null flavor shows no badge, and a null regex no pattern.
  const config = normalizeRegexConfig(item);
  return (
    <LedgerRow>
      <div>
        <h2 className={styles.title}>
          <Link noTheme to={createEditorPath({ permalinkFragment, version, editorMode })}>
            {item.title || item.libraryTitle || t("Untitled workspace")}
          </Link>
        </h2>
        <MetaList>
          {item.flavor !== null && (
            <MetaListItem>
              <FlavorBadge flavor={config.flavor} />
            </MetaListItem>
          )}
          <MetaListItem>{getEditorModeLabel(editorMode)}</MetaListItem>
          <MetaListItem>{t("Version {1}", version)}</MetaListItem>
          {item.isPrivate && <MetaListItem>{t("Private")}</MetaListItem>}
          {item.isLocked && <MetaListItem>{t("Read-only")}</MetaListItem>}
          {item.isLibraryEntry && <MetaListItem>{t("Published")}</MetaListItem>}
          <MetaListItem>
            <Tooltip text={formatDate(dateAdded)}>
              <time dateTime={dateAdded}>{t("Saved {1}", formatRelativeTime(dateAdded))}</time>
            </Tooltip>
          </MetaListItem>
        </MetaList>
        <WorkspaceTagList tags={item.tags} />
      </div>
      {regex !== null && (
        <div className={styles.pattern}>
          <CopyableRegexDisplay regex={regex} {...config} />
        </div>
      )}
      <WorkspaceCardActions item={item} />
    </LedgerRow>
  );
}
