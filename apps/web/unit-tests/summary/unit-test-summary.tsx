/*
 * Counts the results of the unit tests and draws the outcome: a progress ring or a status icon, a
 * label, the numbers and a button for each failure. Tests and progress come from the store, and
 * the results come deferred from useShownResults. summarizeResults joins tests and results, and
 * getUnitTestSummaryStatus turns the counts into the label and the icon's status. A press on a
 * failure only dispatches unitTestOpened with the key of the test.
 */
import { t } from "@sievelab/translations";
import { CircleAlert } from "lucide-react";
import { useDeferredValue, useMemo } from "react";
import { RunStatusIcon } from "../../frame/index.ts";
import { useNumberFormat } from "../../page/index.ts";
import { useAppDispatch, useAppSelector } from "../../store/index.ts";
import { selectUnitTestProgress, unitTestOpened } from "../../store/unit-tests/index.ts";
import { Announcement, BaseButton, CircularProgress, EmptyState } from "../../ui/index.ts";
import { useShownResults } from "../running/use-shown-results.ts";
import { getUnitTestSummaryStatus, summarizeResults } from "./summarize-results.ts";
import { UnitTestRunStats } from "./unit-test-run-stats.tsx";
import styles from "./unit-test-summary.module.css";

/** Says how the tests stand, and leads to those that failed. */
export function UnitTestSummary() {
  const dispatch = useAppDispatch();
  const formatNumber = useNumberFormat();
  const tests = useAppSelector(({ unitTests }) => unitTests.tests);
  // Not deferred, unlike the results, so the ring moves on even while the counts below still wait
  // for their turn.
  const progress = useAppSelector(selectUnitTestProgress);
  // A long list is drawn anew between two key presses, not during one.
  const { testResults, runningTestKeys } = useDeferredValue(useShownResults());
  // The tests are current but the results may lag, so a test that was just added can be counted
  // before its result is there.
  const summary = useMemo(() => summarizeResults(tests, testResults), [tests, testResults]);

  // This return has to stay below all hooks, as React needs the same hooks in the same order on
  // each render.
  if (tests.length === 0) {
    return <EmptyState>{t("Add a unit test to see its result here.")}</EmptyState>;
  }
  // Taken from the same deferred value as the results, so the label, the ring and the list of
  // failures change together in one render.
  const running = runningTestKeys.length > 0;
  const { label, status } = getUnitTestSummaryStatus(tests.length, summary, running);
  const { failures } = summary;
  return (
    <div className={styles.summary}>
      <div className={styles.status}>
        {running ? (
          <CircularProgress value={progress} aria-label={t("Unit test progress")} />
        ) : (
          <RunStatusIcon status={status} />
        )}
        <strong>{label}</strong>
        <Announcement value={label} describe={String} />
        <UnitTestRunStats result={summary} className={styles.stats} />
        {running && <p className={styles.detail}>{t("Running")}</p>}
      </div>
      {failures.length > 0 && (
        <>
          <h3 className={styles.heading}>{t("Failures ({1})", formatNumber(failures.length))}</h3>
          <ul>
            {failures.map(({ key, name, error }) => (
              <li key={key} className={styles.place}>
                <BaseButton
                  className={styles.failure}
                  onClick={() => dispatch(unitTestOpened(key))}
                >
                  <CircleAlert />
                  <span>
                    {name} <span className={styles.error}>· {error}</span>
                  </span>
                </BaseButton>
              </li>
            ))}
          </ul>
        </>
      )}
    </div>
  );
}
