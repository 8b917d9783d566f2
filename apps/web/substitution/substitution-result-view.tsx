import { t } from "@sievelab/translations";
import type { ReactNode } from "react";
import { ReadOnlyText } from "../editor/text-editor/index.ts";
import { DownloadButton } from "../exports/index.ts";
import { CopyButton, type CopyText, joinClasses, MetaList, PanelHeading } from "../ui/index.ts";
import { SubstitutionInput, type SubstitutionInputProps } from "./substitution-input.tsx";
import styles from "./substitution-result-view.module.css";

interface SubstitutionResultViewProps extends SubstitutionInputProps {
  label: string;
  /** The result, or what stands in its place. */
  text: string;
  /** There is a result to take along, or there will be in a moment. */
  hasResult: boolean;
  takeResult?: () => CopyText;
  /** Says why the text is not the result; null if it is. */
  findObstacle?: () => string | null;
  /** Stands in the place of an empty result. */
  resultPlaceholder?: ReactNode;
  /** Facts about the result, as items of a list. */
  metadata: ReactNode;
  /** The facts say that something is wrong. */
  error: boolean;
}

/** A replacement, and beneath it what came of it. */
export function SubstitutionResultView({
  label,
  text,
  hasResult,
  takeResult = () => text,
  findObstacle,
  resultPlaceholder,
  metadata,
  error,
  className,
  extractionMode = false,
  ...rest
}: SubstitutionResultViewProps) {
  return (
    <section className={joinClasses(styles.panel, className)} aria-label={label}>
      <PanelHeading text={label}>
        <MetaList wrap={false} error={error}>
          {metadata}
        </MetaList>
        <div className={styles.actions}>
          <CopyButton tooltip={t("Copy result")} getCopyText={takeResult} disabled={!hasResult} />
          <DownloadButton
            filename={extractionMode ? "regex-extraction.txt" : "regex-substitution.txt"}
            getContent={takeResult}
            tooltip={t("Download result")}
            disabled={!hasResult}
          />
        </div>
      </PanelHeading>
      <SubstitutionInput {...rest} extractionMode={extractionMode} className={styles.input} />
      <div className={styles.result}>
        <ReadOnlyText
          text={text}
          findObstacle={findObstacle}
          ariaLabel={extractionMode ? t("Extraction result") : t("Substitution result")}
          placeholder={resultPlaceholder}
          className={styles.text}
        />
      </div>
    </section>
  );
}
