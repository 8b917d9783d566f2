/*
 * Shows one library entry in full: its facts, votes and actions, then the expression, the
 * description and the author. The entry comes from useLibraryEntry and not from props, and the
 * same result feeds the title and description of the document. As long as there is no entry,
 * QueryState takes the place of the article and gets the whole query, along with the text for a
 * failure.
 */
import { t } from "@sievelab/translations";
import { normalizeRegexConfig } from "../../engines/index.ts";
import { useFullscreenContext } from "../../fullscreen/index.ts";
import { CopyableRegexDisplay } from "../../regex-display/index.ts";
import { useDocumentTitle } from "../../store/index.ts";
import { LazyMarkdownContainer, QueryState } from "../../ui/index.ts";
import { LibraryEntryActions } from "../library-entry-actions.tsx";
import { LibraryEntryMeta, SubmittedByLine } from "../library-entry-meta.tsx";
import { summarizeMarkdown } from "../markdown-text.ts";
import { libraryPageDescription, libraryPageTitle } from "../page-texts.ts";
import { VoteControl } from "../vote-control.tsx";
import styles from "./library-entry-layer.module.css";
import { useLibraryEntry } from "./use-library-entry.ts";

/** How much of the description goes into that of the document, in UTF-16 code units. */
const MAX_SUMMARY_LENGTH = 160;

/** All that an entry has to say. What was read once stays, also when it cannot be read anew. */
export function LibraryEntryView() {
  const query = useLibraryEntry();
  const { currentData: entry } = query;
  const { isOpen } = useFullscreenContext();
  // Stands before the early return because hooks must run in the same order on each render, so the
  // entry may still be missing here. With || an empty title or summary falls back to the texts of
  // the library page too. Once the layer is no longer open it gives up the document's title,
  // though it may still be drawn.
  useDocumentTitle({
    title: entry?.title || libraryPageTitle,
    description:
      summarizeMarkdown(entry?.description ?? "", MAX_SUMMARY_LENGTH) || libraryPageDescription,
    enabled: isOpen,
  });
  if (!entry) return <QueryState query={query} problem={t("Unable to load this library entry.")} />;
  // Regex, flags and delimiter can be null, and then the section for the expression is left out.
  // The test is for null and not for emptiness: an entry with flags "" still shows its expression.
  const { regex, flags, delimiter, description } = entry;
  return (
    <article>
      <div className={styles.facts}>
        <LibraryEntryMeta entry={entry} variant="boxed" />
        <VoteControl {...entry} className={styles.votes} />
        <LibraryEntryActions entry={entry} />
      </div>
      {regex !== null && flags !== null && delimiter !== null && (
        <section>
          <h2 className={styles.heading}>{t("Regular Expression")}</h2>
          <CopyableRegexDisplay regex={regex} {...normalizeRegexConfig(entry)} />
        </section>
      )}
      <section>
        <h2 className={styles.heading}>{t("Description")}</h2>
        {description ? (
          <LazyMarkdownContainer className={styles.text}>{description}</LazyMarkdownContainer>
        ) : (
          <p className={styles.muted}>{t("No description provided.")}</p>
        )}
      </section>
      <SubmittedByLine author={entry.author} className={styles.author} />
    </article>
  );
}
