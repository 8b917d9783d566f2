/*
 * Draws the steps and the time as a short list. It asks for just these two figures, so a single
 * result and a summary both fit, and a figure that is null leaves out its item.
 */
import { t } from "@sievelab/translations";
import { useDurationFormatter, useNumberFormat } from "../../page/index.ts";
import type { UnitTestResult } from "../../store/unit-tests/index.ts";
import { MetaList, MetaListItem } from "../../ui/index.ts";

interface UnitTestRunStatsProps {
  result: Pick<UnitTestResult, "steps" | "time">;
  className?: string;
}

/** What running took: one test, or all of them together. */
export function UnitTestRunStats({ result: { steps, time }, className }: UnitTestRunStatsProps) {
  const formatNumber = useNumberFormat();
  const formatDuration = useDurationFormatter();
  // Stands after the hooks, which React needs in the same order on every render. A figure of 0 is
  // not null and is still shown.
  if (steps === null && time === null) return null;
  return (
    <MetaList wrap={false} className={className}>
      {steps !== null && (
        <MetaListItem truncate>
          {t(steps === 1 ? "{1} step" : "{1} steps", formatNumber(steps))}
        </MetaListItem>
      )}
      {time !== null && <MetaListItem truncate>{formatDuration(time)}</MetaListItem>}
    </MetaList>
  );
}
