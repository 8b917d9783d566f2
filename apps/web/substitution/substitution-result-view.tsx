import { t } from "@sievelab/translations";
import type { ReactNode } from "react";
import { ReadOnlyText } from "../editor/text-editor/index.ts";
import { DownloadButton } from "../exports/index.ts";
import { CopyButton, joinClasses, MetaList, PanelHeading } from "../ui/index.ts";
import { SubstitutionInput, type SubstitutionInputProps } from "./substitution-input.tsx";
import styles from "./substitution-result-view.module.css";

interface SubstitutionResultViewProps extends SubstitutionInputProps {
  label: string;
  /** Can be taken along; null while there is none. */
  output: string | null;
  /** Gives it once more to who takes it along, unless it has become stale meanwhile. */
  getOutput?: () => string | null;
  /** Is shown in its place, but cannot be taken along. */
  standIn?: string;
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
  output,
  getOutput = () => output,
  standIn = "",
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
          <CopyButton tooltip={t("Copy result")} getCopyText={getOutput} disabled={!output} />
          <DownloadButton
            filename={extractionMode ? "regex-extraction.txt" : "regex-substitution.txt"}
            getContent={getOutput}
            tooltip={t("Download result")}
            disabled={!output}
          />
        </div>
      </PanelHeading>
      <SubstitutionInput {...rest} extractionMode={extractionMode} className={styles.input} />
      <div className={styles.result}>
        <ReadOnlyText
          text={output ?? standIn}
          ariaLabel={extractionMode ? t("Extraction result") : t("Substitution result")}
          placeholder={resultPlaceholder}
          className={styles.text}
        />
      </div>
    </section>
  );
}
