/*
 * Explains the colours of the graph and tells how many events and attempts the trace holds. All
 * data come from the debugger context; nothing is kept here. The button for recording more appears
 * only if the context brings a callback for it, and the note on an incomplete trace depends on the
 * view alone.
 */
import { type TextKey, t } from "@sievelab/translations";
import { useNumberFormat } from "../../../page/index.ts";
import { Button } from "../../../ui/index.ts";
import { useDebugger } from "../debugger-context.ts";
import styles from "./flamegraph.module.css";

const legend: readonly [fill: string, label: TextKey][] = [
  ["matched", "Match"],
  ["failed", "Failure"],
  ["backtrack", "Backtrack"],
  ["accepted", "Progress"],
  ["assertion", "Assertion // of a pattern, such as a lookahead"],
];

/** What the colours mean, and how much was recorded. */
export function TraceSummaryBar() {
  const { view, onRecordMore } = useDebugger();
  const formatNumber = useNumberFormat();
  // Only exactly 1 takes the singular, so 0 reads as several. The finished phrase is then put into
  // the sentence around it.
  const count = (one: TextKey, several: TextKey, value: number) =>
    t(value === 1 ? one : several, formatNumber(value));
  return (
    <div className={styles.summary}>
      <ul className={styles.legend} aria-label={t("Graph legend")}>
        {legend.map(([fill, label]) => (
          <li key={fill}>
            <span className={styles.swatch} data-fill={fill} />
            {t(label)}
          </li>
        ))}
      </ul>
      <span>
        {t(
          "Recorded {1} and {2}",
          count("{1} event", "{1} events", view.eventCount),
          count("{1} attempt", "{1} attempts", view.rowStarts[1] ?? 0),
        )}
        {onRecordMore && (
          <>
            {" · "}
            <Button variant="text" text={t("Record more")} onClick={onRecordMore} />
          </>
        )}
      </span>
      {!view.isComplete && <span className={styles.incomplete}>{t("Incomplete trace")}</span>}
    </div>
  );
}
