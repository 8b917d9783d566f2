/*
 * Draws the short facts of an entry as a row of items and, apart from it, the line that names the
 * author. Both hold no state and work from their props alone, which lets the list and the opened
 * entry share them.
 */
import type { LibraryEntry } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { BadgeCheck } from "lucide-react";
import { FlavorBadge } from "../editor/pattern/flavors/index.ts";
import { normalizeRegexConfig } from "../engines/index.ts";
import { formatDate, formatRelativeTime, getEditorModeLabel } from "../page/index.ts";
import { MetaList, MetaListItem, Tooltip, TranslatedText } from "../ui/index.ts";

interface LibraryEntryMetaProps {
  /**
   * Its flavor may be null, and then the badge is left out; the config is normalised only after
   * that test.
   */
  entry: LibraryEntry;
  variant?: "plain" | "boxed";
}

/** What an entry is: its flavour, mode and age, and whether moderators recommend it. */
export function LibraryEntryMeta({ entry, variant }: LibraryEntryMetaProps) {
  // The two are compared as they come. If both are 2026-01-01 the label says Created; if the
  // second is 2026-01-02 it says Updated. The tooltip names both dates either way.
  const { dateCreated, dateModified } = entry;
  // Counted from the last change. For an entry that was not changed this is also the time since
  // its creation, so one value serves both labels.
  const age = formatRelativeTime(dateModified);
  return (
    <MetaList variant={variant}>
      {entry.flavor !== null && (
        <MetaListItem>
          <FlavorBadge flavor={normalizeRegexConfig(entry).flavor} />
        </MetaListItem>
      )}
      <MetaListItem>{getEditorModeLabel(entry.preferredEditorMode)}</MetaListItem>
      <MetaListItem>
        <Tooltip
          multiline
          text={t("Created: {1}\nUpdated: {2}", formatDate(dateCreated), formatDate(dateModified))}
        >
          <time dateTime={dateModified}>
            {dateCreated === dateModified ? t("Created {1}", age) : t("Updated {1}", age)}
          </time>
        </Tooltip>
      </MetaListItem>
      {entry.isStarred && (
        <MetaListItem color="positive" emphasis="strong">
          <BadgeCheck />
          {t("Recommended")}
        </MetaListItem>
      )}
    </MetaList>
  );
}

/** Who has published an entry, as far as they say. */
export function SubmittedByLine({
  author,
  className,
}: {
  /**
   * Null and the empty string both read as Anonymous, since || catches either.
   */
  author: string | null;
  className?: string;
}) {
  return (
    <TranslatedText
      tag="p"
      className={className}
      text="Submitted by {1}"
      ph1={author || t("Anonymous")}
    />
  );
}
