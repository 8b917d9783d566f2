/*
 * Shows how a substitution stands as list items: nothing while idle, a note while running, a badge
 * on an error, and on success the number of replacements and the time. The early returns narrow
 * the union, so the numbers are read only from a success.
 */
import { t } from "@sievelab/translations";
import { MatchErrorBadge } from "../match-information/index.ts";
import { useDurationFormatter, useNumberFormat } from "../page/index.ts";
import { MetaListItem } from "../ui/index.ts";
import type { SubstitutionState } from "./substitution-state.ts";

/** What came of a substitution, as items of a list of facts. */
export function SubstitutionStatus({ state }: { state: SubstitutionState }) {
  // Both hooks stand before the early returns, since React needs the same hooks in the same order
  // at each render.
  const format = useNumberFormat();
  const formatDuration = useDurationFormatter();
  if (state.status === "idle") return null;
  if (state.status === "running") return <MetaListItem>{t("Processing...")}</MetaListItem>;
  if (state.status === "error") return <MatchErrorBadge matchError={state.error} />;
  const { replacements, time } = state;
  return (
    <>
      <MetaListItem truncate emphasis="strong">
        {replacements === 0
          ? t("No replacements")
          : t(replacements === 1 ? "{1} replacement" : "{1} replacements", format(replacements))}
      </MetaListItem>
      <MetaListItem truncate>{formatDuration(time)}</MetaListItem>
    </>
  );
}
