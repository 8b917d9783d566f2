/*
 * Takes the ticked examples of a suggestion into the editor and out again, in one hook for test
 * strings and one for unit tests. `add` drops what the editor has already, dispatches the rest,
 * and keeps the records that the store made of them in the assistant state. `undo` starts from
 * these records: it compares them with the present ones to see whether edits would be lost, and
 * removes them by key. The kept list is null before adding and empty when nothing was new.
 */
import type { AssistantTest, TestString, UnitTest } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { showToast } from "../../page/index.ts";
import {
  additionalTestStringAdded,
  getFlushedState,
  testStringRemoved,
  testStringsLoaded,
  useAppStore,
} from "../../store/index.ts";
import {
  unitTestInputFocused,
  unitTestRemoved,
  unitTestsAdded,
} from "../../store/unit-tests/index.ts";
import { confirmAssistantAction } from "../launching/confirm-assistant-action.tsx";
import type { RegexSuggestion } from "../state/assistant-records.ts";
import { selectAssistant } from "../state/assistant-selectors.ts";
import { regexAddedTestStringsChanged, regexAddedTestsChanged } from "../state/assistant-slice.ts";
import { trackSuggestion } from "./track-suggestion.ts";
import { useModeSwitch } from "./use-mode-switch.ts";

interface ExampleActions {
  add: () => void;
  undo: () => void;
}

/** The ticked examples that the editor does not have yet, each once; `getIdentity` tells them apart. */
export function pickNewExamples<Example, Existing>(
  examples: readonly Example[],
  ticked: readonly number[],
  existing: readonly Existing[],
  getIdentity: (example: Example | Existing) => string,
): Example[] {
  // Starts with what the editor has and grows with each pick, which also drops duplicates among
  // the examples. With "a" in the editor and "a", "b", "b" all ticked, only the first "b" is
  // returned.
  const known = new Set(existing.map(getIdentity));
  return examples.filter((example, index) => {
    const identity = getIdentity(example);
    // An example that is not ticked leaves before it becomes known; otherwise it would keep out an
    // equal one further down that is ticked.
    if (!ticked.includes(index) || known.has(identity)) return false;
    known.add(identity);
    return true;
  });
}

/** Tells whether an added record was edited or removed since: any edit makes a new record. */
const isModified = <Item>(added: readonly Item[], present: readonly Item[]) =>
  added.some((item) => !present.includes(item));

/** Adds the ticked test strings to the editor, and takes them out again. */
export function useTestStringActions({ candidate }: RegexSuggestion): ExampleActions {
  const store = useAppStore();
  const switchMode = useModeSwitch();
  return {
    add() {
      // Read at the click and not at the render, so that ticks and edits made since are taken into
      // account.
      const state = getFlushedState(store);
      const { selectedTestStrings, addedTestStrings } = selectAssistant(state).regex;
      // An empty list is truthy, so adding is also refused after a try that found nothing new,
      // until `undo` sets null again.
      if (addedTestStrings || selectedTestStrings.length === 0) return;
      const { testStrings } = state.regexEditor;
      const added = pickNewExamples(
        candidate.examples.testStrings,
        selectedTestStrings,
        testStrings,
        ({ value }: Pick<TestString, "value">) => value ?? "",
      );
      if (added.length === 0) {
        showToast(t("These test strings are already in the editor."), { type: "info" });
      } else {
        // A name of nothing but spaces becomes null, and " a " becomes "a".
        const records = added.map(({ name, value }) => ({ name: name?.trim() || null, value }));
        store.dispatch(testStringsLoaded(records));
        trackSuggestion("add", "test-strings", "regex", added.length);
      }
      // Has to be read anew after the dispatch: the kept records must be the store's own objects,
      // as `isModified` compares by identity. Slicing relies on new ones being put at the end.
      // With 3 before and 2 added, `slice(3)` gives those two; with none added it gives an empty
      // list.
      const present = store.getState().regexEditor.testStrings;
      store.dispatch(regexAddedTestStringsChanged(present.slice(testStrings.length)));
      if (state.workspace.editorMode === "unit-tests") switchMode("match");
    },
    undo() {
      const { regexEditor } = getFlushedState(store);
      const added = selectAssistant(store.getState()).regex.addedTestStrings ?? [];
      confirmAssistantAction(isModified(added, regexEditor.testStrings), {
        title: t("Undo added test strings?"),
        message: t(
          "Some added test strings have been modified. Undo will remove them, including your edits.",
        ),
        confirmText: t("Undo"),
        // Looks at the editor once more, as it can have changed between the question and the
        // answer.
        onConfirm() {
          // Keys and not the records themselves, since an edited record is another object but has
          // to go as well.
          const keys = new Set(added.map(({ key }) => key));
          const { testStrings } = getFlushedState(store).regexEditor;
          // The editor always has one.
          if (testStrings.every(({ key }) => keys.has(key))) {
            // Comes before the removals, so that the list is at no moment empty: with 2 left, both
            // of them added, it grows to 3 and then shrinks to 1.
            store.dispatch(additionalTestStringAdded());
          }
          for (const key of keys) store.dispatch(testStringRemoved(key));
          store.dispatch(regexAddedTestStringsChanged(null));
          trackSuggestion("undo", "test-strings", "regex", added.length);
        },
      });
    },
  };
}

/**
 * Two tests are the same if these four fields are; the description and the `id` do not count. As
 * JSON, the fields cannot run into each other: "a" with "bc" differs from "ab" with "c".
 */
const getTestIdentity = ({
  target,
  criteria,
  testString,
  compareString,
}: UnitTest | AssistantTest) => JSON.stringify([target, criteria, testString, compareString]);

/** Adds the ticked unit tests to the workspace, and takes them out again. */
export function useUnitTestActions({ candidate }: RegexSuggestion): ExampleActions {
  const store = useAppStore();
  const switchMode = useModeSwitch();
  return {
    add() {
      const state = getFlushedState(store);
      const { selectedTests, addedTests } = selectAssistant(state).regex;
      if (addedTests || selectedTests.length === 0) return;
      const { tests } = state.unitTests;
      const added = pickNewExamples(
        candidate.examples.tests,
        selectedTests,
        tests,
        getTestIdentity,
      );
      if (added.length === 0) {
        showToast(t("These tests are already in Unit Tests."), { type: "info" });
      } else {
        // Leaves the answer's own `id` behind; `undo` goes by the `key` of the stored records.
        store.dispatch(unitTestsAdded(added.map(({ id: _, ...test }) => test)));
        // Its text is not to be written anew, as that of an empty test is.
        store.dispatch(unitTestInputFocused());
        trackSuggestion("add", "unit-tests", "regex", added.length);
      }
      // Finds the new records by their place at the end, as for the test strings, and so has to
      // follow the dispatch.
      const present = store.getState().unitTests.tests;
      store.dispatch(regexAddedTestsChanged(present.slice(tests.length)));
      // Happens even if nothing was new, as the tests that the toast speaks of are found there.
      switchMode("unit-tests");
    },
    undo() {
      const { unitTests } = getFlushedState(store);
      const added = selectAssistant(store.getState()).regex.addedTests ?? [];
      confirmAssistantAction(isModified(added, unitTests.tests), {
        title: t("Undo added unit tests?"),
        message: t(
          "Some added unit tests have been modified. Undo will remove them, including your edits.",
        ),
        confirmText: t("Undo"),
        onConfirm() {
          // Skips tests that were removed by hand in the meantime. No spare one is put in first,
          // unlike with test strings, so the list can end up empty.
          const present = new Set(getFlushedState(store).unitTests.tests.map(({ key }) => key));
          for (const { key } of added) if (present.has(key)) store.dispatch(unitTestRemoved(key));
          store.dispatch(regexAddedTestsChanged(null));
          trackSuggestion("undo", "unit-tests", "regex", added.length);
        },
      });
    },
  };
}
