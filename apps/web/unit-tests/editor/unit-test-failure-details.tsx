import { t } from "@sievelab/translations";
import type { UnitTestResult } from "../../store/index.ts";
import { Callout, WhitespaceVisualizer } from "../../ui/index.ts";
import styles from "./unit-test-editor.module.css";

/** Says why a test failed, with what was expected and what came, one above the other. */
export function UnitTestFailureDetails({ error, comparison }: UnitTestResult) {
  return (
    <>
      <Callout className={styles.failure}>{error}</Callout>
      {comparison && (
        <dl className={styles.comparison}>
          <dt>{t("Expected")}</dt>
          <ComparedText text={comparison.expected} />
          <dt>{t("Actual")}</dt>
          <ComparedText text={comparison.actual} />
        </dl>
      )}
    </>
  );
}

/** Null is the text of a group that took no part. */
function ComparedText({ text }: { text: string | null }) {
  return (
    <dd>
      {text ? (
        <WhitespaceVisualizer text={text} mode="standard" />
      ) : (
        <em>{text === null ? t("No captured value") : t("Empty string")}</em>
      )}
    </dd>
  );
}
