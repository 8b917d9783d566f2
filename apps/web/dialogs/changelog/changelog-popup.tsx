/*
 * Fetches the changelog as text, cuts it into releases and shows them in a dialog beside a list of
 * their versions. The status of the fetch picks what stands in the dialog: a spinner, an error or
 * the releases. `Releases` holds the chosen version and the ref to the content that it scrolls.
 * The ids from `getReleaseId` tie the links of the list, the search for the scroll target and the
 * sections together.
 */
import { t } from "@sievelab/translations";
import { ScrollText } from "lucide-react";
import { memo, useMemo, useRef, useState } from "react";
import {
  DialogFooter,
  EmptyState,
  LazyMarkdownContainer,
  SectionHeading,
  Spinner,
} from "../../ui/index.ts";
import { SectionDialogPopup } from "../section-navigation/section-dialog-popup.tsx";
import { SectionNavigationLayout } from "../section-navigation/section-navigation-layout.tsx";
import { useFetchedFile } from "../use-fetched-file.ts";
import styles from "./changelog-popup.module.css";
import { type ChangelogRelease, parseChangelog } from "./parse-changelog.ts";

const readText = (response: Response) => response.text();

/** The id of the element that shows a version. */
function getReleaseId(version: string): string {
  return `release-${version}`;
}

/** The news of all versions, the latest first. */
export function ChangelogPopup() {
  const changelog = useFetchedFile("/static/assets/changelog.md", readText);
  // Hooks must run on every render, so until the file is there an empty text is parsed, which
  // gives no releases.
  const text = changelog.status === "ready" ? changelog.value : "";
  const releases = useMemo(() => parseChangelog(text), [text]);
  return (
    <SectionDialogPopup aria-label={t("What's new?")}>
      {changelog.status === "loading" && (
        <div role="status" className={styles.status}>
          <Spinner aria-hidden />
          {t("Loading content...")}
        </div>
      )}
      {changelog.status === "failed" && (
        <EmptyState isError className={styles.status}>
          {t("Unable to fetch content, please try again later")}
        </EmptyState>
      )}
      {changelog.status === "ready" && <Releases releases={releases} />}
      <DialogFooter showCloseButton />
    </SectionDialogPopup>
  );
}

function Releases({ releases }: { releases: readonly ChangelogRelease[] }) {
  const content = useRef<HTMLElement>(null);
  const [chosen, setChosen] = useState<string | null>(null);
  // Undefined when the text holds no release heading, as in a file that says just "Nothing yet".
  const [latest] = releases;
  if (!latest) {
    return (
      <EmptyState icon={ScrollText} className={styles.status}>
        {t("No release notes are available yet.")}
      </EmptyState>
    );
  }

  // Marks the version in the list and jumps to its section. The dots in an id such as
  // `release-1.0.0` would read as class selectors, so the id is escaped. Without a matching
  // element only the mark moves.
  function showRelease(version: string) {
    setChosen(version);
    content.current
      ?.querySelector(`#${CSS.escape(getReleaseId(version))}`)
      ?.scrollIntoView({ block: "start", behavior: "instant" });
  }

  // As long as nothing is chosen, the first release of the file counts as the current one.
  return (
    <SectionNavigationLayout
      ariaLabel={t("Release versions")}
      items={releases.map(({ version, date }) => ({
        value: version,
        label: version,
        description: date,
        href: `#${getReleaseId(version)}`,
      }))}
      value={chosen ?? latest.version}
      onValueChange={showRelease}
      contentRef={content}
    >
      {releases.map((release) => (
        <ReleaseNotesSection key={release.version} release={release} />
      ))}
    </SectionNavigationLayout>
  );
}

/** What one version has brought. */
const ReleaseNotesSection = memo(function ReleaseNotesSection({
  release: { version, date, markdown },
}: {
  release: ChangelogRelease;
}) {
  // The release objects stay the same while the text does, so `memo` spares the sections a new
  // render when only the choice changes.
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
