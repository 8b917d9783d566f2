/*
 * Shows a proposed pipeline as a card: a summary of the changes with a button to apply or undo
 * them, the changed layers, and what a check of the proposal found. The check is a record that
 * comes with the candidate and is not run here. Whether the proposal is applied is read from the
 * assistant state, which the functions of `usePipelineActions` update, so a click reaches the card
 * by way of the store.
 */
import { type TextKey, t } from "@sievelab/translations";
import { useAppSelector } from "../../store/index.ts";
import { Callout } from "../../ui/index.ts";
import { getLayerName } from "../asking/pipeline-scope.ts";
import type { PipelineProposalCheck } from "../checks/check-records.ts";
import { isPipelineCheckStale } from "../checks/check-snapshots.ts";
import type { PipelineSuggestion } from "../state/assistant-records.ts";
import { useAssistant } from "../state/assistant-selectors.ts";
import { ApplyUndoButton } from "./apply-undo-button.tsx";
import { CheckLine } from "./check-line.tsx";
import styles from "./pipeline-suggestion-card.module.css";
import { usePipelineActions } from "./use-pipeline-actions.ts";

/**
 * Typed over all failures but null, so a new kind of failure does not compile until it has a text
 * here.
 */
const failureTexts: Record<NonNullable<PipelineProposalCheck["failure"]>, TextKey> = {
  regex: "Invalid regex",
  substitution: "Invalid substitution",
  limit: "Check limit reached",
  execution: "Execution failed",
};

/**
 * Null stands for a comparison that was not made. It has to be tested first, or it would be shown
 * as a difference.
 */
function OutputComparison({ matches }: { matches: boolean | null }) {
  if (matches === null)
    return <CheckLine tone="info">{t("Expected output not checked")}</CheckLine>;
  return matches ? (
    <CheckLine tone="success">{t("Expected output matches")}</CheckLine>
  ) : (
    <CheckLine tone="error">{t("Expected output differs")}</CheckLine>
  );
}

function PipelineCheckResults({
  check,
  candidate: { layers, expectedOutput },
}: {
  check: PipelineProposalCheck;
  candidate: PipelineSuggestion["candidate"];
}) {
  // Gives -1 when the failed key belongs to none of the candidate's layers, and the line about a
  // layer is then left out. Place 2 is shown as "Layer 3". A failed layer without a recorded
  // `failure` reads "Execution failed".
  const failedIndex = layers.findIndex(({ key }) => key === check.failedLayerKey);
  return (
    <>
      {check.status === "complete" ? (
        <CheckLine tone="success">
          {t("{1}/{2} layers completed", check.completedLayers, check.totalLayers)}
        </CheckLine>
      ) : (
        <CheckLine tone="error">{t("Pipeline check failed")}</CheckLine>
      )}
      {expectedOutput && <OutputComparison matches={check.matchesExpectedOutput} />}
      {failedIndex !== -1 && (
        <CheckLine tone="error">
          {t("Layer {1}: {2}", failedIndex + 1, t(failureTexts[check.failure ?? "execution"]))}
        </CheckLine>
      )}
    </>
  );
}

/** The layers that an answer proposes, with what came of trying them. */
export function PipelineSuggestionCard({ suggestion }: { suggestion: PipelineSuggestion }) {
  const { candidate, changes } = suggestion;
  // `indices` are places among the candidate's layers; `removed` is a mere count, as a removed
  // layer has no place there.
  const { indices, removed } = changes;
  const { apply, undo } = usePipelineActions(suggestion);
  const isApplied = useAssistant(({ pipeline }) => pipeline.applied !== null);
  const isStale = useAppSelector(isPipelineCheckStale);
  // Removals count as changes: with no index and 1 removed the sum is 1, the summary reads "0
  // layers changed · 1 removed", and the button is there.
  const hasChanges = indices.length + removed > 0;
  return (
    <section aria-label={t("Proposed pipeline")} className={styles.card}>
      <div className={styles.summary}>
        <p>
          {hasChanges
            ? t(indices.length === 1 ? "{1} layer changed" : "{1} layers changed", indices.length)
            : t("No layer changes")}
          {removed > 0 && ` · ${t("{1} removed", removed)}`}
        </p>
        {(hasChanges || isApplied) && (
          <ApplyUndoButton
            isApplied={isApplied}
            applyLabel={t("Apply pipeline")}
            undoLabel={t("Undo pipeline change")}
            onApply={apply}
            onUndo={undo}
          />
        )}
      </div>
      <ul>
        {indices.map((index) => (
          <li key={index}>{`${index + 1}. ${getLayerName(candidate.layers[index]!)}`}</li>
        ))}
      </ul>
      {candidate.verification && (
        <PipelineCheckResults check={candidate.verification} candidate={candidate} />
      )}
      {isStale && (
        <Callout tone="warning">
          {t("The editor changed since this check. Results reflect the earlier state.")}
        </Callout>
      )}
    </section>
  );
}
