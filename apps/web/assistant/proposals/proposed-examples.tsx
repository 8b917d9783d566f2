/*
 * Lists the examples that a suggestion brings as checkboxes, with a button that takes the ticked
 * ones into the editor and, after that, one that undoes it. `ProposedExamples` is the view for
 * both kinds and keeps no state; the two exported components feed it from the candidate and the
 * assistant state. A tick goes out as a dispatch and comes back through `useAssistant`. Adding and
 * undoing are left to the hooks for example actions, whose stored records decide which button is
 * shown.
 */
import { type TextKey, t } from "@sievelab/translations";
import { useNumberFormat } from "../../page/index.ts";
import { useAppDispatch, useAppSelector } from "../../store/index.ts";
import { Button, Checkbox } from "../../ui/index.ts";
import type { RegexSuggestion } from "../state/assistant-records.ts";
import { selectAssistantBusy, useAssistant } from "../state/assistant-selectors.ts";
import {
  regexSelectedTestStringsChanged,
  regexSelectedTestsChanged,
} from "../state/assistant-slice.ts";
import { CheckLine } from "./check-line.tsx";
import styles from "./proposed-examples.module.css";
import { useTestStringActions, useUnitTestActions } from "./use-example-actions.ts";

interface ProposedExamplesProps {
  /**
   * Keys and not finished texts: `ProposedExamples` passes them through `t` when it renders.
   */
  texts: Record<"heading" | "section" | "add" | "added" | "undo", TextKey>;
  /**
   * `length` is that of a JavaScript string, in UTF-16 units, so a character outside the basic
   * plane counts as 2.
   */
  examples: { label: string; length: number }[];
  /** Places of the ticked ones. */
  ticked: readonly number[];
  /**
   * Gets the whole new list and not the one that was toggled. With [0, 2] ticked, ticking 1 gives
   * [0, 2, 1] and clearing 0 gives [2], so the places stand in the order of the clicks.
   */
  onTickedChange: (ticked: number[]) => void;
  /** How many were taken into the editor; null before that. */
  addedCount: number | null;
  onAdd: () => void;
  onUndo: () => void;
}

/**
 * An `addedCount` of 0 is not the same as null: the ticked examples were all in the editor
 * already. The ticks are then locked and the success line shows, but without Undo, as there is
 * nothing to take out.
 */
function ProposedExamples({
  texts,
  examples,
  ticked,
  onTickedChange,
  addedCount,
  onAdd,
  onUndo,
}: ProposedExamplesProps) {
  // Holds back adding and undoing; ticking depends on `addedCount` alone.
  const isBusy = useAppSelector(selectAssistantBusy);
  const format = useNumberFormat();
  // Has to stay below the hooks, which React needs in the same order on each render.
  if (examples.length === 0) return null;
  return (
    <section aria-label={t(texts.section)} className={styles.examples}>
      <h3>{t(texts.heading)}</h3>
      {examples.map(({ label, length }, index) => (
        <Checkbox
          // biome-ignore lint/suspicious/noArrayIndexKey: the proposed examples never move
          key={index}
          checked={ticked.includes(index)}
          disabled={addedCount !== null}
          onCheckedChange={(isTicked) =>
            onTickedChange(isTicked ? [...ticked, index] : ticked.filter((each) => each !== index))
          }
        >
          {t("{1} ({2} chars)", label, format(length))}
        </Checkbox>
      ))}
      {addedCount === null ? (
        <Button
          variant="text"
          text={t(texts.add)}
          disabled={isBusy || ticked.length === 0}
          onClick={onAdd}
        />
      ) : (
        <CheckLine tone="success">
          {t(texts.added)}{" "}
          {addedCount > 0 && (
            <Button
              variant="text"
              text={t("Undo")}
              aria-label={t(texts.undo)}
              disabled={isBusy}
              onClick={onUndo}
            />
          )}
        </CheckLine>
      )}
    </section>
  );
}

interface ExamplesProps {
  suggestion: RegexSuggestion;
}

/** Test strings to take over. */
export function ProposedTestStrings({ suggestion }: ExamplesProps) {
  const dispatch = useAppDispatch();
  // Null until something is added. The optional chain below turns that into undefined, and `??
  // null` turns it back, because the view compares with null strictly.
  const { selectedTestStrings, addedTestStrings } = useAssistant(({ regex }) => regex);
  const { add, undo } = useTestStringActions(suggestion);
  return (
    <ProposedExamples
      texts={{
        heading: "Test strings",
        section: "Proposed test strings",
        add: "Add selected test strings",
        added: "Test strings added",
        undo: "Undo added test strings",
      }}
      examples={suggestion.candidate.examples.testStrings.map(({ name, value }, index) => ({
        label: name || t("Test string {1}", index + 1),
        length: value.length,
      }))}
      ticked={selectedTestStrings}
      onTickedChange={(ticked) => dispatch(regexSelectedTestStringsChanged(ticked))}
      addedCount={addedTestStrings?.length ?? null}
      onAdd={add}
      onUndo={undo}
    />
  );
}

/** Unit tests to take over. */
export function ProposedUnitTests({ suggestion }: ExamplesProps) {
  const dispatch = useAppDispatch();
  // Kept apart from the fields for test strings, so that one list can be added or undone while the
  // other stays as it is.
  const { selectedTests, addedTests } = useAssistant(({ regex }) => regex);
  const { add, undo } = useUnitTestActions(suggestion);
  return (
    <ProposedExamples
      texts={{
        heading: "Unit tests",
        section: "Proposed unit tests",
        add: "Add selected unit tests",
        added: "Unit tests added",
        undo: "Undo added unit tests",
      }}
      examples={suggestion.candidate.examples.tests.map(({ description, testString }, index) => ({
        label: description || t("Test {1}", index + 1),
        length: testString.length,
      }))}
      ticked={selectedTests}
      onTickedChange={(ticked) => dispatch(regexSelectedTestsChanged(ticked))}
      addedCount={addedTests?.length ?? null}
      onAdd={add}
      onUndo={undo}
    />
  );
}
