/*
 * Shows the outcome of the analysis as a small icon with a popover, and underlines the findings in
 * the pattern's editor. Both come from the one result of useRedosAnalysis: an effect sends the
 * highlights to the editor as state effects, while the render picks a badge or the popover.
 * Findings are also announced.
 */
import { StateEffect } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { useEffect } from "react";
import { useActiveRegexDetails } from "../../store/index.ts";
import { Announcement, MetaListItem } from "../../ui/index.ts";
import styles from "./redos-analysis-status.module.css";
import { RedosFindingsPopover } from "./redos-findings-popover.tsx";
import { RedosLevelIcon } from "./redos-level-icon.tsx";
import { redosMarksField, setRedosHighlights } from "./redos-marks.ts";
import { RedosStatusBadge } from "./redos-status-badge.tsx";
import { getRedosHighlights, getRedosLevel } from "./redos-summary.ts";
import { describeRedosSummary } from "./redos-texts.ts";
import { useRedosAnalysis } from "./use-redos-analysis.ts";

interface RedosAnalysisStatusProps {
  /** The editor of the pattern, in which the findings are underlined. */
  view: EditorView | null;
  /** False while the pattern cannot be analysed. */
  isShown: boolean;
}

/** Shows what came of the analysis of the active pattern. */
export function RedosAnalysisStatus({ view, isShown }: RedosAnalysisStatusProps) {
  const { result, isLoading, isError } = useRedosAnalysis();
  const pattern = useActiveRegexDetails()?.regex ?? "";

  // The effect stands before the early returns, so the underlining does not depend on isShown.
  useEffect(() => {
    const highlights = getRedosHighlights(result?.findings ?? []);
    if (!view || highlights.length === 0) return;
    // Passing false makes a missing field give undefined where it would otherwise throw. The field
    // is thus added once to each editor, when there is first something to underline.
    if (!view.state.field(redosMarksField, false)) {
      view.dispatch({ effects: StateEffect.appendConfig.of(redosMarksField) });
    }
    // This must be a second dispatch: a field added by a transaction starts from its create value
    // and does not see the effects of that same transaction.
    view.dispatch({ effects: setRedosHighlights.of(highlights) });
    // Runs before the next result is drawn and on unmount, so no underlines outlive the result
    // they belong to.
    return () => view.dispatch({ effects: setRedosHighlights.of([]) });
  }, [view, result]);

  if (!isShown) return null;
  if (isLoading) return <RedosStatusBadge status="loading" />;
  if (isError) return <RedosStatusBadge status="error" />;
  if (!result || result.status === "skipped") return <RedosStatusBadge status="idle" />;

  let tooltip = t("No ReDoS pattern detected — click for details");
  // Findings come before warnings: a result with one of each gets this text.
  if (result.findings.length > 0) tooltip = t("ReDoS detected — click to view findings");
  else if (result.warnings.length > 0) {
    tooltip = t("Analysis warnings reported — click for details");
  }
  return (
    <>
      <RedosFindingsPopover
        pattern={pattern}
        result={result}
        tooltip={tooltip}
        nativeButton={false}
        trigger={
          <MetaListItem tabIndex={0} aria-label={describeRedosSummary(result)}>
            <RedosLevelIcon
              level={getRedosLevel(result)}
              isIncomplete={result.status === "incomplete"}
            />
          </MetaListItem>
        }
      />
      {result.findings.length > 0 && (
        <li className={styles.announcement}>
          <Announcement value={result} describe={describeRedosSummary} />
        </li>
      )}
    </>
  );
}
