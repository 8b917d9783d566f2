/*
 * Edits one test in a local copy and writes it to the store once typing pauses. Edits from the
 * fields go through `change`, which updates the copy, shows it and schedules the write; a choice
 * of target or criterion passes through `setAssertion` first, so that the two still fit each
 * other. The result comes from outside and is only shown, so it may belong to an earlier wording
 * of the test.
 */
import type { UnitTest } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { type RefObject, useId, useMemo, useRef, useState } from "react";
import type { TextEditorHandle } from "../../editor/text-editor/index.ts";
import { useDebounced } from "../../page/index.ts";
import { useAppDispatch } from "../../store/index.ts";
import { type UnitTestResult, unitTestModified } from "../../store/unit-tests/index.ts";
import { TextInput } from "../../ui/index.ts";
import {
  comparesText,
  createAssertion,
  type TestCriteria,
  type TestTarget,
} from "../assertions.ts";
import { UnitTestRunStats } from "../summary/unit-test-run-stats.tsx";
import { CriteriaSelect, TargetSelect } from "./assertion-selects.tsx";
import { TestTextField } from "./test-text-field.tsx";
import styles from "./unit-test-editor.module.css";
import { UnitTestFailureDetails } from "./unit-test-failure-details.tsx";

/** How long typing may pause before it is written, in milliseconds. */
const WRITE_DELAY = 500;

interface UnitTestEditorProps {
  /** What the editor starts with; from then on it has its own copy. */
  existingTest: UnitTest;
  /**
   * While undefined, neither failure details nor statistics are drawn.
   */
  result: UnitTestResult | undefined;
  testStringRef: RefObject<TextEditorHandle | null>;
}

/** The fields of a test, with what came of its last run. */
export function UnitTestEditor({ existingTest, result, testStringRef }: UnitTestEditorProps) {
  const dispatch = useAppDispatch();
  // Later values of `existingTest` are ignored, so showing another test takes a fresh mount.
  const [test, setTest] = useState(existingTest);
  // Holds the newest copy outside of rendering, so that the memoized handlers below never build on
  // an outdated test.
  const latest = useRef(test);
  /** The latest first: a look at another target costs none of them. */
  const chosenCriteria = useRef([existingTest.criteria]);
  const id = useId();
  const write = useDebounced((edited: UnitTest) => {
    dispatch(unitTestModified({ key: edited.key, test: edited }));
  }, WRITE_DELAY);

  // The text fields need stable handlers, so these are made anew only when `write` changes.
  const { change, changeTestString, changeCompareString } = useMemo(() => {
    function change(edit: (test: UnitTest) => UnitTest) {
      // The ref is set first: two edits before the next render then build on each other, where the
      // second would otherwise undo the first.
      latest.current = edit(latest.current);
      setTest(latest.current);
      write(latest.current);
    }
    return {
      change,
      changeTestString: (testString: string) => change((test) => ({ ...test, testString })),
      changeCompareString: (compareString: string) =>
        change((test) => ({ ...test, compareString })),
    };
  }, [write]);

  // A choice of target passes no criteria, so a fallback is not remembered. From "full-match" with
  // EQUALS, choosing "regex" gives DOES_MATCH, as nothing in the list fits; going back finds
  // EQUALS again.
  function setAssertion(target: TestTarget, ...criteria: TestCriteria[]) {
    chosenCriteria.current.unshift(...criteria);
    change((test) => ({ ...test, ...createAssertion(target, chosenCriteria.current) }));
  }

  // `compareString` stays in the test while its field is hidden, as for IS_NULL, and fills the
  // field when that returns.
  const { key, description, testString, target, criteria, compareString } = test;
  return (
    <div className={styles.editor}>
      <label htmlFor={`${id}-description`}>{t("Description")}</label>
      <TextInput
        id={`${id}-description`}
        size="small"
        placeholder={t("optional test description")}
        value={description ?? ""}
        onValueChange={(value) => change((test) => ({ ...test, description: value || null }))}
      />
      {/* The browser would take a label for a field of its own only. */}
      <span aria-hidden="true" onClick={() => testStringRef.current?.focus()}>
        {t("Test string")}
      </span>
      <TestTextField
        ref={testStringRef}
        documentKey={`${key}/test-string`}
        defaultValue={testString}
        onValueChange={changeTestString}
        label={t("Test string")}
        placeholder={t("insert test string")}
      />
      <span>{t("Expect")}</span>
      <div className={styles.expectation}>
        <TargetSelect currentTarget={target} onChange={(value) => setAssertion(value)} />
        <CriteriaSelect
          currentTarget={target}
          currentCriteria={criteria}
          onChange={(value) => setAssertion(target, value)}
        />
        {comparesText(test) && (
          <TestTextField
            className={styles.expectedValue}
            documentKey={`${key}/expected-value`}
            defaultValue={compareString}
            onValueChange={changeCompareString}
            label={t("Expected value")}
            placeholder={t("expected value")}
          />
        )}
      </div>
      {result && result.error !== null && <UnitTestFailureDetails testKey={key} {...result} />}
      {result && <UnitTestRunStats result={result} className={styles.stats} />}
    </div>
  );
}
