/*
 * Lists what a conversion brought to light: an execution error first, then errors, warnings and
 * changes. ConversionFindings takes the lists from a ConverterRow and gives each to a FindingList,
 * which vanishes when its count is zero. A button among the warnings switches the stored
 * conversion mode to "exact".
 */
import type { ConversionChange } from "@sievelab/regex-converter";
import type { Span } from "@sievelab/regex-parser";
import { type TextKey, t } from "@sievelab/translations";
import { ArrowRight, CircleAlert, PencilLine, TriangleAlert } from "lucide-react";
import { memo, type ReactNode } from "react";
import { renderExplanationContent } from "../../../explanation/index.ts";
import { settingsUpdated, useAppDispatch } from "../../../store/index.ts";
import { Button, type IconComponent } from "../../../ui/index.ts";
import { ChangedText } from "./changed-text.tsx";
import styles from "./conversion-findings.module.css";
import { type ConverterFinding, IN_REPLACEMENT } from "./converter-conversion.ts";
import type { ConverterRow } from "./run-converter-comparison.ts";

type ConversionFindingsProps = Pick<ConverterRow, "conversion" | "error">;

/** What the user should know of a conversion, in the order in which it matters. */
export const ConversionFindings = memo(function ConversionFindings({
  conversion,
  error,
}: ConversionFindingsProps) {
  const dispatch = useAppDispatch();
  // A row without a conversion gets empty lists, so an execution error can be shown on its own.
  const { errors = [], warnings = [], changes = [], suggestExact } = conversion ?? {};
  // Without this, a labelled but empty section would remain in the page.
  if (!error && errors.length + warnings.length + changes.length === 0) return null;
  return (
    <section className={styles.findings} aria-label={t("Conversion findings")}>
      {error && (
        <FindingList title="Execution error" icon={CircleAlert} tone="error" count={1}>
          <li>{t(error)}</li>
        </FindingList>
      )}
      <FindingList title="Errors" icon={CircleAlert} tone="error" count={errors.length}>
        {errors.map(renderFinding)}
      </FindingList>
      <FindingList title="Warnings" icon={TriangleAlert} tone="warning" count={warnings.length}>
        {warnings.map(renderFinding)}
        {suggestExact && (
          <li>
            <p>
              {t(
                "Closer matching may preserve more of the source behavior by expanding the pattern.",
              )}{" "}
              <Button
                variant="text"
                text={t("Try closer matching.")}
                onClick={() => dispatch(settingsUpdated({ regexConversionMode: "exact" }))}
              />
            </p>
          </li>
        )}
      </FindingList>
      <FindingList title="Changes" icon={PencilLine} count={changes.length}>
        {changes.map(renderChange)}
      </FindingList>
    </section>
  );
});

/**
 * `count` is given apart from `children`, as the hint about closer matching is an item in the list
 * but no warning: two warnings and the hint are headed "(2)". Without a `tone` the heading has no
 * `data-tone` attribute.
 */
interface FindingListProps {
  title: TextKey;
  icon: IconComponent;
  tone?: "error" | "warning";
  count: number;
  children: ReactNode;
}

function FindingList({ title, icon: Icon, tone, count, children }: FindingListProps) {
  // This hides the children too, so the hint about closer matching appears only beside at least
  // one warning.
  if (count === 0) return null;
  return (
    <>
      <h3 className={styles.heading} data-tone={tone}>
        <Icon aria-hidden />
        {t(title)} ({count})
      </h3>
      <ul>{children}</ul>
    </>
  );
}

/**
 * The index serves as the key, since a finding has no identity of its own and two may share
 * message and position.
 */
function renderFinding({ message, position, place }: ConverterFinding, index: number) {
  return (
    <li key={index}>
      <p>{renderExplanationContent(message)}</p>
      <Position position={position} />
      {place && <small>{t(place)}</small>}
    </li>
  );
}

/**
 * Shows source and target side by side, each with its own position, tokens and owned parts,
 * because the same construct can lie elsewhere after the conversion. The position in words below
 * is the one in the source. A change without a `kind` is marked as belonging to the replacement.
 */
function renderChange(change: ConversionChange, index: number) {
  const { kind, source, target, reason, position, targetPosition, tokens, owned } = change;
  return (
    <li key={index}>
      <p className={styles.change}>
        <ChangedText
          text={source}
          position={position}
          tokens={tokens.before}
          owned={owned.before}
        />
        <ArrowRight role="img" aria-label={t("becomes")} />
        <ChangedText
          text={target}
          position={targetPosition}
          tokens={tokens.after}
          owned={owned.after}
        />
      </p>
      <Position position={position} />
      {!kind && <small>{t(IN_REPLACEMENT)}</small>}
      <small>{renderExplanationContent(reason)}</small>
    </li>
  );
}

/**
 * Renders nothing for a finding without a position. A span from 3 to 7 reads "Position 3–7", with
 * the offsets as they are stored.
 */
function Position({ position }: { position?: Span }) {
  return position && <small>{t("Position {1}–{2}", position.start, position.end)}</small>;
}
