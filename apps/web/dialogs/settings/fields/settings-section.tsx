/*
 * Frames a group of fields in one of two ways, depending on whether a search surrounds it: as a
 * titled section, or as a block of results under its path.
 */
import { type ReactNode, useContext } from "react";
import { SectionHeading } from "../../../ui/index.ts";
import { SettingsSearchContext } from "../search/settings-search-context.ts";
import styles from "./settings-section.module.css";

interface SettingsSectionProps {
  id: string;
  title: string;
  helpText?: string;
  /** The fields. */
  children: ReactNode;
}

/** Settings that belong together; among the results of a search, those of them that were found. */
export function SettingsSection({ id, title, helpText, children }: SettingsSectionProps) {
  const search = useContext(SettingsSearchContext);
  // The id, title and help text go unused here; the path from the context names the block instead.
  if (search) {
    return (
      <section aria-label={search.path} className={styles.results}>
        <h3 className={styles.path}>{search.path}</h3>
        {children}
      </section>
    );
  }
  // An id of "editor" gives "editor-heading", which ties the section to its heading.
  const headingId = `${id}-heading`;
  return (
    <section id={id} aria-labelledby={headingId} className={styles.section}>
      <SectionHeading id={headingId} text={title} className={styles.heading} />
      {helpText && <p className={styles.help}>{helpText}</p>}
      <div>{children}</div>
    </section>
  );
}
