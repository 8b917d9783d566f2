/*
 * Maps the status of a layer's result to list items: nothing, a short text, an effect with its
 * duration, or an error badge. Errors take one of two ways: those of the pattern or the engine go
 * to MatchErrorBadge, the others get a tooltip with their text. The list around the items is left
 * to the caller.
 */
import { t } from "@sievelab/translations";
import { CircleAlert } from "lucide-react";
import { SettingsDialogTrigger } from "../../connections/index.ts";
import { EngineErrorCode } from "../../engines/index.ts";
import { MatchErrorBadge } from "../../match-information/index.ts";
import { useDurationFormatter, useNumberFormat } from "../../page/index.ts";
import type { LayerError, PipelineLayerResult } from "../../store/pipeline/index.ts";
import { Button, MetaListItem, Tooltip } from "../../ui/index.ts";
import { formatLayerEffect } from "../summary/layer-labels.ts";

/** What came of a layer's run, as items of a list of facts. */
export function LayerStatusBadge({
  result: { status, error, effect, time },
}: {
  result: PipelineLayerResult;
}) {
  const format = useNumberFormat();
  const formatDuration = useDurationFormatter();
  const fact = (text: string) => <MetaListItem truncate>{text}</MetaListItem>;
  // A status without a case here would give undefined, which React draws as nothing.
  switch (status) {
    case "not-run":
      return null;
    case "queued":
      return fact(t("Queued"));
    case "running":
      return fact(t("Running"));
    case "blocked":
      return fact(t("Blocked by earlier error"));
    case "disabled":
      return fact(t("Disabled"));
    case "error":
      // The status alone is not enough: without error details nothing is drawn.
      return error && <LayerErrorBadge error={error} />;
    case "success":
      return (
        <>
          {effect && (
            <MetaListItem truncate emphasis="strong">
              {formatLayerEffect(effect, format)}
            </MetaListItem>
          )}
          {fact(formatDuration(time))}
        </>
      );
  }
}

function LayerErrorBadge({ error }: { error: LayerError }) {
  if (error.type === "regex-error" || error.type === "engine-error") {
    // An engine-error brings its own code, while a regex-error is shown as PATTERN_ERROR. So only
    // an engine-error can turn out to be a timeout and get the button that leads to the
    // maxExecutionTime setting.
    const matchError = error.type === "engine-error" ? error.error : EngineErrorCode.PATTERN_ERROR;
    return (
      <>
        <MatchErrorBadge matchError={matchError} />
        {matchError === EngineErrorCode.TIMEOUT_ERROR && (
          <MetaListItem>
            <SettingsDialogTrigger
              payload="maxExecutionTime"
              render={<Button variant="text" text={t("Adjust timeout")} />}
            />
          </MetaListItem>
        )}
      </>
    );
  }
  // Only a text-error has its own message shown; what else gets this far is reported as an error
  // in the substitution.
  const text = error.type === "text-error" ? error.message : t("Error in substitution");
  // The tabIndex lets the keyboard reach the item, which is not focusable by itself, and with it
  // the tooltip that holds the details.
  return (
    <Tooltip multiline text={text}>
      <MetaListItem emphasis="strong" tabIndex={0}>
        <CircleAlert /> {t("Error")}
      </MetaListItem>
    </Tooltip>
  );
}
