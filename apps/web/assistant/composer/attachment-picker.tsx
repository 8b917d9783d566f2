/*
 * Offers two searchable fields in which unit tests and test strings are chosen for the next
 * message. The options come from the editors' own state, the chosen keys from the assistant's
 * state, and changes go through setRegexAttachments with the complete new list of a kind. Only the
 * search texts are kept locally.
 */
import { t } from "@sievelab/translations";
import { useState } from "react";
import { useAppSelector, useAppStore } from "../../store/index.ts";
import { Button, ChipCombobox } from "../../ui/index.ts";
import type { AttachedKeys } from "../state/assistant-records.ts";
import { useAssistant } from "../state/assistant-selectors.ts";
import styles from "./attachment-picker.module.css";
import { getTestLabel, getTestStringLabel } from "./example-labels.ts";
import { setRegexAttachments } from "./set-regex-attachments.ts";

/** Chooses the unit tests and test strings that go with the next message. */
export function AttachmentPicker() {
  // Also decides about the button that selects all: it is disabled once each test is attached, and
  // with no tests too, since every holds for an empty list.
  const tests = useAppSelector(({ unitTests }) => unitTests.tests);
  const testStrings = useAppSelector(({ regexEditor }) => regexEditor.testStrings);
  const attached = useAssistant(({ regex }) => regex.attachments);
  // One search text per kind, so typing in one field leaves the other alone.
  const [searches, setSearches] = useState({ tests: "", testStrings: "" });
  const store = useAppStore();
  // Ties a field to its kind, so value, search text and both handlers cannot get mixed up between
  // tests and test strings.
  const getPickerProps = (kind: keyof AttachedKeys) => ({
    value: attached[kind],
    // The keys are the whole new choice, not just the one added or removed.
    onValueChange: (keys: string[]) => setRegexAttachments(store, kind, keys),
    inputValue: searches[kind],
    onInputValueChange: (text: string) => setSearches({ ...searches, [kind]: text }),
  });
  return (
    <div className={styles.picker}>
      <div className={styles.heading}>
        <strong>{t("Unit tests")}</strong>
        <Button
          variant="text"
          text={t("Select all")}
          disabled={tests.every(({ key }) => attached.tests.includes(key))}
          onClick={() =>
            setRegexAttachments(
              store,
              "tests",
              tests.map(({ key }) => key),
            )
          }
        />
      </div>
      <ChipCombobox
        {...getPickerProps("tests")}
        options={tests.map((test, index) => ({
          value: test.key,
          label: getTestLabel(test, index),
        }))}
        aria-label={t("Unit tests")}
        placeholder={t("Choose unit tests")}
        suggestionsLabel={t("Show unit tests")}
        emptyText={t("No matching unit tests")}
      />
      <div className={styles.heading}>
        <strong>{t("Test strings")}</strong>
      </div>
      <ChipCombobox
        {...getPickerProps("testStrings")}
        options={testStrings.map((testString, index) => ({
          value: testString.key,
          label: getTestStringLabel(testString, index),
        }))}
        aria-label={t("Test strings")}
        placeholder={t("Choose test strings")}
        suggestionsLabel={t("Show test strings")}
        emptyText={t("No matching test strings")}
      />
    </div>
  );
}
