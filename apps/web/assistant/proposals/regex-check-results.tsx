/*
 * Reports how a check of a proposed pattern went: a headline if it did not complete, the unit
 * tests passed, a row for each test string result, and the error text if there is one. The rows
 * are buttons that lead to the mode where such a result can be seen, and for a test string also
 * select it in the store. Numbers and names come from the check's record; the editor's present
 * state only decides which rows can still be clicked.
 */
import { type TextKey, t } from "@sievelab/translations";
import { FileText } from "lucide-react";
import { useNumberFormat } from "../../page/index.ts";
import { testStringSelected, useAppDispatch, useAppSelector } from "../../store/index.ts";
import { BaseButton, TestStatusIcon } from "../../ui/index.ts";
import type { RegexProposalCheck } from "../checks/check-records.ts";
import type { RegexMode } from "../state/assistant-records.ts";
import { CheckLine } from "./check-line.tsx";
import styles from "./regex-check-results.module.css";
import { useModeSwitch } from "./use-mode-switch.ts";

/**
 * Has no entry for "complete", which gets no headline: its results speak for it, or the line that
 * there was nothing to check.
 */
const headlines: Record<Exclude<RegexProposalCheck["status"], "complete">, TextKey> = {
  invalid: "Suggestion could not run",
  timeout: "Check timed out",
  error: "Check failed",
  cancelled: "Check stopped",
};

/**
 * Ties the kind of result to its wording and to the mode that a row opens. The singular is for a
 * count of exactly 1, so none reads "0 matches".
 */
const countTexts: Record<
  RegexProposalCheck["testStrings"]["kind"],
  { one: TextKey; many: TextKey; mode: RegexMode }
> = {
  matches: { one: "{1} match", many: "{1} matches", mode: "match" },
  replacements: { one: "{1} replacement", many: "{1} replacements", mode: "substitution" },
  extractions: { one: "{1} extraction", many: "{1} extractions", mode: "extraction" },
};

/** How the proposed pattern did on the user's own examples; each leads to where it stands. */
export function RegexCheckResults({ check }: { check: RegexProposalCheck }) {
  const { status, tests, testStrings, error } = check;
  const dispatch = useAppDispatch();
  const switchMode = useModeSwitch();
  const format = useNumberFormat();
  // A test string can be gone from the editor since the check. Its row stays, with the count, but
  // is disabled, as its key leads nowhere.
  const present = useAppSelector(({ regexEditor }) => regexEditor.testStrings);
  const { one, many, mode } = countTexts[testStrings.kind];
  // Can be less than `tests.total`, when some of the tests have no result.
  const testsRun = tests.passed + tests.failed;
  // Leaves room for a third outcome. 5 passed of 5 gets the passed icon and any failure the failed
  // one, but 3 passed and none failed of 5 gets no icon, as two are still open.
  const hasPassed = tests.failed === 0 && tests.passed === tests.total;
  return (
    <>
      {status === "complete" && tests.total + testStrings.total === 0 && (
        <CheckLine tone="success">
          {t("Suggestion syntax is valid. No examples to check.")}
        </CheckLine>
      )}
      {status !== "complete" && <CheckLine tone="error">{t(headlines[status])}</CheckLine>}
      {testsRun + testStrings.checked > 0 && (
        <ul className={styles.results} aria-label={t("Suggestion results")}>
          {testsRun > 0 && (
            <li>
              <BaseButton onClick={() => switchMode("unit-tests")}>
                {(hasPassed || tests.failed > 0) && (
                  <TestStatusIcon testStatus={hasPassed ? "passed" : "failed"} />
                )}
                {t("Unit tests")}
                <span>{t("{1}/{2} passed", format(tests.passed), format(tests.total))}</span>
              </BaseButton>
            </li>
          )}
          {testStrings.results.map(({ key, name, count }) => (
            <li key={key}>
              <BaseButton
                disabled={!present.some((testString) => testString.key === key)}
                onClick={() => {
                  // Comes before the switch, so that the choice is already in the store when the
                  // mode opens. It is also all that happens if that mode is open already, since
                  // `switchMode` does not navigate then.
                  dispatch(testStringSelected(key));
                  switchMode(mode);
                }}
              >
                <FileText />
                {name}
                <span>{t(count === 1 ? one : many, format(count))}</span>
              </BaseButton>
            </li>
          ))}
        </ul>
      )}
      {error && <CheckLine tone="error">{error}</CheckLine>}
    </>
  );
}
