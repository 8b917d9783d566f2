/*
 * Shows the error of a failed test and, where there is a comparison, the expected text above the
 * actual one. A failure without a comparison, such as a timeout, leaves just the message. The
 * offer to ask the assistant passes on the test's key rather than its content.
 */
import { t } from "@sievelab/translations";
import { useContext } from "react";
import { AssistantLauncherContext } from "../../connections/index.ts";
import type { UnitTestResult } from "../../store/unit-tests/index.ts";
import { Button, Callout, WhitespaceVisualizer } from "../../ui/index.ts";
import { askToFixTest } from "../ask-to-fix-test.ts";
import styles from "./unit-test-editor.module.css";

/** Says why a test failed, with what was expected and what came, one above the other. */
export function UnitTestFailureDetails({
  testKey,
  error,
  comparison,
}: UnitTestResult & { testKey: string }) {
  // Without a launcher the message is shown with no button.
  const launcher = useContext(AssistantLauncherContext);
  return (
    <>
      <Callout
        isQuiet
        className={styles.failure}
        actions={
          launcher && (
            <Button
              variant="text"
              text={t("Fix with AI Assistant")}
              onClick={() => askToFixTest(launcher, testKey)}
            />
          )
        }
      >
        {error}
      </Callout>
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
  // Null and the empty string both fail this check and are told apart in words, since an empty
  // text would leave nothing to see.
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
