import { t } from "@sievelab/translations";
import type { ReactNode } from "react";
import { ReadOnlyText } from "../editor/text-editor/index.ts";
import { DownloadButton } from "../exports/index.ts";
import { CopyButton, joinClasses, MetaList, PanelHeading } from "../ui/index.ts";
import { SubstitutionInput, type SubstitutionInputProps } from "./substitution-input.tsx";
import styles from "./substitution-result-view.module.css";

interface SubstitutionResultViewProps extends SubstitutionInputProps {
  label: string;
  output: string | null;
  /** The output can be taken along: it is no text that only stands in the result's place. */
  isResult?: boolean;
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
  isResult = true,
  resultPlaceholder,
  metadata,
  error,
  className,
  extractionMode = false,
  ...rest
}: SubstitutionResultViewProps) {
  const isDisabled = !output || !isResult;
  return (
    <section className={joinClasses(styles.panel, className)} aria-label={label}>
      <PanelHeading text={label}>
        <MetaList wrap={false} error={error}>
          {metadata}
        </MetaList>
        <div className={styles.actions}>
          <CopyButton tooltip={t("Copy result")} copyText={output} disabled={isDisabled} />
          <DownloadButton
            filename={extractionMode ? "regex-extraction.txt" : "regex-substitution.txt"}
            getContent={() => output}
            tooltip={t("Download result")}
            disabled={isDisabled}
          />
        </div>
      </PanelHeading>
      <SubstitutionInput {...rest} extractionMode={extractionMode} className={styles.input} />
      <div className={styles.result}>
        <ReadOnlyText
          text={output ?? ""}
          ariaLabel={extractionMode ? t("Extraction result") : t("Substitution result")}
          placeholder={resultPlaceholder}
          className={styles.text}
        />
      </div>
    </section>
  );
}
