/*
 * Draws one release as a section with its version, its date if it has one, and its notes as
 * Markdown, and gives out the id by which the section is found.
 */
import { memo } from "react";
import { LazyMarkdownContainer, SectionHeading } from "../../ui/index.ts";
import type { ChangelogRelease } from "./parse-changelog.ts";
import styles from "./release-notes-section.module.css";

/** The id of the element that shows a version. */
export function getReleaseId(version: string): string {
  return `release-${version}`;
}

/** What one version has brought. */
export const ReleaseNotesSection = memo(function ReleaseNotesSection({
  release: { version, date, markdown },
}: {
  release: ChangelogRelease;
}) {
  // Version 1.0.0 gives the section `release-1.0.0` and its heading `release-1.0.0-title`, by
  // which the region gets its name.
  const id = getReleaseId(version);
  const titleId = `${id}-title`;
  return (
    <section id={id} aria-labelledby={titleId} className={styles.release}>
      <SectionHeading id={titleId} text={version} className={styles.heading}>
        {date && <span className={styles.date}>{date}</span>}
      </SectionHeading>
      <LazyMarkdownContainer>{markdown}</LazyMarkdownContainer>
    </section>
  );
});
