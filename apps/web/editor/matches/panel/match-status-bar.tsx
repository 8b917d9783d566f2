/*
 * Shows the state of the current run as list items, going from the most pressing case to the
 * least: no pattern, a run under way, an error, then the figures of a success. Each case returns
 * early, so a later one can rely on the earlier ones being ruled out.
 */
import { t } from "@sievelab/translations";
import { DebuggerButton } from "../../../connections/index.ts";
import { MatchErrorBadge } from "../../../match-information/index.ts";
import { useDurationFormatter, useMatchRunState, useNumberFormat } from "../../../page/index.ts";
import { useAppSelector, useEditorCapability } from "../../../store/index.ts";
import { MetaListItem } from "../../../ui/index.ts";
import { useEngineLoading } from "../running/engine-loading.ts";
import { describeMatchCount } from "./match-count.ts";

/** From here on, in milliseconds, the time of a run is marked as long. */
const LONG_TIME = 250;

/** What came of the pattern on the selected test string, as items of a list of facts. */
export function MatchStatusBar() {
  const hasRegex = useAppSelector(({ regexEditor }) => regexEditor.regex !== "");
  const { status, result, error, steps, time } = useMatchRunState();
  const isEngineLoading = useEngineLoading();
  const canDebug = useEditorCapability("regex-debugger").status === "available";
  const format = useNumberFormat();
  const formatDuration = useDurationFormatter();

  // This must stay below the hooks, which React needs to be called in the same order at each
  // render.
  if (!hasRegex) return null;
  if (status === "running") {
    return (
      <MetaListItem>
        {isEngineLoading ? t("Loading the regex engine...") : t("Processing...")}
      </MetaListItem>
    );
  }
  if (error !== null) return <MatchErrorBadge matchError={error} canDebug={canDebug} />;
  // With any other status nothing is shown, and below this line `result` is known to be there.
  if (status !== "success" || !result) return null;

  const { matchCount } = result;
  // Steps and time are left out separately when null, while 0 is still shown. A time of exactly
  // 250 is not marked, 251 is.
  return (
    <>
      <MetaListItem truncate emphasis="strong">
        {describeMatchCount(matchCount, format)}
      </MetaListItem>
      {steps !== null && (
        <MetaListItem whole>
          {t(steps === 1 ? "{1} step" : "{1} steps", format(steps))}
        </MetaListItem>
      )}
      {time !== null && (
        <MetaListItem whole color={time > LONG_TIME ? "negative" : undefined}>
          {formatDuration(time)}
        </MetaListItem>
      )}
      {matchCount === 0 && canDebug && (
        <MetaListItem>
          <DebuggerButton />
        </MetaListItem>
      )}
    </>
  );
}
