import type { UnitTest } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { type Ref, useId, useState } from "react";
import { clamp, useDebounced } from "../../page/index.ts";
import { type UnitTestResult, unitTestModified, useAppDispatch } from "../../store/index.ts";
import { TextArea, TextInput } from "../../ui/index.ts";
import { comparesText, createAssertion } from "../assertions.ts";
import { UnitTestRunStats } from "../summary/unit-test-run-stats.tsx";
import { CriteriaSelect, TargetSelect } from "./assertion-selects.tsx";
import styles from "./unit-test-editor.module.css";
import { UnitTestFailureDetails } from "./unit-test-failure-details.tsx";

/** How long typing may pause before it is written, in milliseconds. */
const WRITE_DELAY = 500;

interface UnitTestEditorProps {
  /** What the editor starts with; from then on it has its own copy. */
  existingTest: UnitTest;
  result: UnitTestResult | undefined;
  testStringRef: Ref<HTMLTextAreaElement>;
}

/** The fields of a test, with what came of its last run. */
export function UnitTestEditor({ existingTest, result, testStringRef }: UnitTestEditorProps) {
  const dispatch = useAppDispatch();
  const [test, setTest] = useState(existingTest);
  const id = useId();
  const write = useDebounced((edited: UnitTest) => {
    dispatch(unitTestModified({ key: edited.key, test: edited }));
  }, WRITE_DELAY);

  function change(edited: UnitTest) {
    setTest(edited);
    write(edited);
  }

  const { description, testString, target, criteria, compareString } = test;
  return (
    <div className={styles.editor}>
      <label htmlFor={`${id}-description`}>{t("Description")}</label>
      <TextInput
        id={`${id}-description`}
        size="small"
        placeholder={t("optional test description")}
        value={description}
        onValueChange={(value) => change({ ...test, description: value || null })}
      />
      <label htmlFor={`${id}-text`}>{t("Test string")}</label>
      <TextArea
        id={`${id}-text`}
        ref={testStringRef}
        codeInput
        spellCheck={false}
        placeholder={t("insert test string")}
        rows={countRows(testString)}
        value={testString}
        onValueChange={(value) => change({ ...test, testString: value })}
      />
      <span>{t("Expect")}</span>
      <div className={styles.expectation}>
        <TargetSelect
          currentTarget={target}
          onChange={(value) => change({ ...test, ...createAssertion(value, criteria) })}
        />
        <CriteriaSelect
          currentTarget={target}
          currentCriteria={criteria}
          onChange={(value) => change({ ...test, ...createAssertion(target, value) })}
        />
        {comparesText(test) && (
          <TextArea
            className={styles.expectedValue}
            codeInput
            size="small"
            spellCheck={false}
            aria-label={t("Expected value")}
            placeholder={t("expected value")}
            rows={countRows(compareString)}
            value={compareString}
            onValueChange={(value) => change({ ...test, compareString: value })}
          />
        )}
      </div>
      {result && result.error !== null && <UnitTestFailureDetails testKey={test.key} {...result} />}
      {result && <UnitTestRunStats result={result} className={styles.stats} />}
    </div>
  );
}

/** A field is as high as its text, within reason. */
function countRows(text: string): number {
  return clamp(text.split("\n", 4).length, 2, 4);
}
