/*
 * Shortens a user's text to its first 40 code points and builds the title of a test from such
 * labels. The tested text, the compare string and the actual text all pass through the same label,
 * so each is cut and marked alike.
 */
import type { UnitTest } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import type { UnitTestResult } from "../../store/unit-tests/index.ts";
import { TranslatedText, WhitespaceText } from "../../ui/index.ts";
import { comparesText, getCriteriaLabel } from "../assertions.ts";
import styles from "./unit-test-row.module.css";

/**
 * With `u` the dot takes a whole code point, so no emoji is cut in half, and `s` lets it cross
 * line breaks. In 39 letters, an emoji and "b", the match has 41 UTF-16 units of 42, so "…"
 * follows.
 */
const start = /^.{0,40}/su;

/** The beginning of a text of the user, on one line. */
export function TestValueLabel({ text }: { text: string }) {
  if (text === "") return <em>{t("empty string")}</em>;
  const [shown] = start.exec(text) ?? [""];
  return (
    <code>
      <WhitespaceText minimal mode="remove-newlines" text={shown} />
      {shown.length < text.length && "…"}
    </code>
  );
}

interface UnitTestTitleProps {
  test: UnitTest;
  name: string;
  targetLabel: string;
  result: UnitTestResult | undefined;
}

/** A test in one line: its name, its text, and what is expected of the pattern there. */
export function UnitTestTitle({ test, name, targetLabel, result }: UnitTestTitleProps) {
  // Null both without a result and when the comparison had no text to show. An empty actual text
  // is not null and is shown as "was empty string".
  const actual = result?.comparison?.actual ?? null;
  const assertion = (
    <>
      {targetLabel} {getCriteriaLabel(test.criteria)}
      {comparesText(test) && (
        <>
          {" "}
          <TestValueLabel text={test.compareString} />
        </>
      )}
    </>
  );
  return (
    <>
      <span className={styles.name} data-unnamed={!test.description?.trim() || undefined}>
        {name}
      </span>
      <span className={styles.check}>
        <span className={styles.subject}>
          <TestValueLabel text={test.testString} />
        </span>
        <span className={styles.assertion}>
          {actual === null ? (
            assertion
          ) : (
            <TranslatedText
              text="{1} · was {2}"
              ph1={assertion}
              ph2={<TestValueLabel text={actual} />}
            />
          )}
        </span>
      </span>
    </>
  );
}
