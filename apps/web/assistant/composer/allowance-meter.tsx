/*
 * Shows how far the AI allowance is used, as a ring whose popover lists the day and the month. The
 * figures are read from the assistant's state, while the query loads them, tells whether loading
 * is under way and offers another try. Nothing is drawn for unmetered users or when the answer
 * says disabled, and a reload button takes the ring's place when a figure is missing and no
 * request is running.
 */
import { t } from "@sievelab/translations";
import { CircleSlash, RefreshCw } from "lucide-react";
import { formatDate, formatRelativeTime, showToast } from "../../page/index.ts";
import { useAppSelector } from "../../store/index.ts";
import { IconButton, InfoPopover, ProgressRing, Tooltip, UsageMeter } from "../../ui/index.ts";
import { assistantApi } from "../asking/assistant-endpoints.ts";
import { selectAssistantUsageUnmetered, useAssistant } from "../state/assistant-selectors.ts";
import styles from "./allowance-meter.module.css";

/** From how many percent on the colour warns. */
const WARNING_LEVEL = 80;

interface AllowanceRowProps {
  title: string;
  label: string;
  /** How much is used, in percent. */
  used: number;
  /** An ISO date and time. */
  reset: string;
}

/**
 * The text keeps the real percentage while the bar stops at its end: 120 reads as 120% used on a
 * full, exhausted bar. The warning tone covers 80 up to just below 100.
 */
function AllowanceRow({ title, label, used, reset }: AllowanceRowProps) {
  const usedText = t("{1}% used", used);
  return (
    <section className={styles.row}>
      <h3>
        {title}
        <span>{usedText}</span>
      </h3>
      <UsageMeter
        aria-label={label}
        getAriaValueText={() => usedText}
        value={Math.min(used, 100)}
        tone={used >= 100 ? "exhausted" : used >= WARNING_LEVEL ? "warning" : undefined}
      />
      <Tooltip text={formatDate(reset)}>
        <span>{t("Resets {1}", formatRelativeTime(reset))}</span>
      </Tooltip>
    </section>
  );
}

/** How much of the allowance is used, for whoever has one. */
export function AllowanceMeter() {
  const isUnmetered = useAppSelector(selectAssistantUsageUnmetered);
  const { day, month, resetDay, resetMonth } = useAssistant(({ usage }) => usage);
  // An earlier answer may have come before the assistant's state was there to take it.
  const { data, isFetching, isUninitialized, refetch } = assistantApi.useGetAssistantUsageQuery(
    undefined,
    {
      refetchOnMountOrArgChange: true,
    },
  );
  // Stands after the hooks, since React needs the same hooks to be called on every render.
  if (isUnmetered || data?.disabled) return null;

  // One missing figure is enough to count as unknown. A query that has not started yet counts as
  // waiting, so the reload button does not flash up before the first request.
  const isUnknown = day === null || month === null;
  const isWaiting = isUnknown && (isFetching || isUninitialized);
  if (isUnknown && !isWaiting) {
    const reload = async () => {
      // The refetch resolves with a result even when the request fails, so the failure is read
      // from isError and not caught.
      const { isError } = await refetch();
      if (isError) showToast(t("Could not load AI allowance. Try again."), { type: "error" });
    };
    return (
      <IconButton
        variant="ghost"
        color="red"
        icon={RefreshCw}
        aria-label={t("Reload AI allowance")}
        tooltip={t("Could not load AI allowance. Click to reload.")}
        onClick={reload}
      />
    );
  }
  // The limit nearer to its end decides: 30 for the day and 85 for the month give 85 and an orange
  // ring. A figure still on its way counts as 0.
  const used = Math.max(day ?? 0, month ?? 0);
  const isExhausted = used >= 100;
  const description = isExhausted
    ? t("AI allowance reached.")
    : t("AI allowance: {1}% used.", used);
  return (
    <InfoPopover
      title={t("AI allowance")}
      align="end"
      tooltip={isWaiting ? t("Loading AI allowance…") : description}
      trigger={
        <IconButton
          variant="ghost"
          aria-label={t("AI allowance")}
          color={isExhausted ? "red" : used >= WARNING_LEVEL ? "orange" : "blue"}
          icon={
            isExhausted ? CircleSlash : <ProgressRing progress={used} className={styles.ring} />
          }
        />
      }
    >
      <div className={styles.rows}>
        {day !== null && resetDay && (
          <AllowanceRow
            title={t("Today")}
            label={t("Daily AI allowance")}
            used={day}
            reset={resetDay}
          />
        )}
        {month !== null && resetMonth && (
          <AllowanceRow
            title={t("This month")}
            label={t("Monthly AI allowance")}
            used={month}
            reset={resetMonth}
          />
        )}
      </div>
    </InfoPopover>
  );
}
