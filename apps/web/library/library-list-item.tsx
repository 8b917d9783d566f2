import type { LibraryEntry } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { memo, useMemo } from "react";
import { useLocation } from "react-router";
import { LedgerRow, Link } from "../ui/index.ts";
import { LibraryEntryActions } from "./library-entry-actions.tsx";
import { LibraryEntryMeta, SubmittedByLine } from "./library-entry-meta.tsx";
import styles from "./library-page.module.css";
import { extractMarkdownText } from "./markdown-text.ts";
import { VoteControl } from "./vote-control.tsx";

/** What an entry's text says, in the running words of the list. */
function Description({ markdown }: { markdown: string }) {
  const pieces = useMemo(() => extractMarkdownText(markdown), [markdown]);
  return (
    <p className={styles.description} data-empty={pieces.length === 0 || undefined}>
      {pieces.length === 0 && t("No description provided.")}
      {pieces.map((piece, index) =>
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text never move
        typeof piece === "string" ? piece : <code key={index}>{piece.code}</code>,
      )}
    </p>
  );
}

/** An entry in the list; all of its row but votes and actions opens it. */
export const LibraryListItem = memo(function LibraryListItem({ entry }: { entry: LibraryEntry }) {
  const { search } = useLocation();
  return (
    <LedgerRow className={styles.row}>
      <VoteControl {...entry} />
      <Link
        noTheme
        to={`/library/${entry.permalinkFragment}${search}`}
        aria-label={entry.title}
        className={styles.entry}
      >
        <h2>{entry.title}</h2>
        <LibraryEntryMeta entry={entry} />
        <Description markdown={entry.description} />
        <SubmittedByLine author={entry.author} className={styles.author} />
      </Link>
      <LibraryEntryActions entry={entry} />
    </LedgerRow>
  );
});
