/*
 * Draws the filtered tests as a sortable list, with one menu shared by its rows. Tests, filter and
 * opened keys come straight from the store, while results and running keys come through a hook and
 * are deferred, so they may lag behind for a moment. The rows and the menu report which test the
 * user is busy with, and that feeds back into the filtering. Each listed test has its list item,
 * but its row is drawn only when the hook for drawn tests names it.
 */
import type { UnitTest } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { Funnel } from "lucide-react";
import { useDeferredValue, useEffect, useMemo, useRef, useState } from "react";
import {
  type RootState,
  selectSubpatternByNumber,
  shallowEqual,
  useAppDispatch,
  useAppSelector,
} from "../../store/index.ts";
import {
  type UnitTestResult,
  unitTestHighlightCleared,
  unitTestOrderChanged,
} from "../../store/unit-tests/index.ts";
import { Button, EmptyState, pageIcons, SortableList } from "../../ui/index.ts";
import { getTargetLabel } from "../assertions.ts";
import { useShownResults } from "../running/use-shown-results.ts";
import { getTestName } from "../test-name.ts";
import styles from "./unit-test-list.module.css";
import { UnitTestRow } from "./unit-test-row.tsx";
import { UnitTestRowMenu } from "./unit-test-row-menu.tsx";
import { useDrawnTests } from "./use-drawn-tests.ts";

const TestsIcon = pageIcons["unit-tests"];

/** How long a test that was opened from elsewhere stands out, in milliseconds. */
const HIGHLIGHT_TIME = 1500;

/** Whether a filter lets a test through; those that have not run pass for the time being. */
function isLetThrough(filter: "pass" | "fail", result: UnitTestResult | undefined): boolean {
  // A test without a result and one whose error is null both count as not failed, so "pass" lets
  // them through and "fail" drops them. Only a result with an error, even an empty one, passes
  // "fail".
  const hasFailed = result !== undefined && result.error !== null;
  return hasFailed === (filter === "fail");
}

/** The results, which change all the time while tests run, come by another way. */
function selectList({ unitTests }: RootState) {
  // This makes a new object at each call, so it has to be used with shallowEqual; otherwise each
  // change in the store would draw the list again. A field that the list is to react to must be
  // added here.
  const { tests, testFilter, expandedTestKeys, highlightedTest, focusTestKey } = unitTests;
  return { tests, testFilter, expandedTestKeys, highlightedTest, focusTestKey };
}

interface UnitTestListProps {
  onClearFilter: () => void;
  onDeleteRequest: (key: string) => void;
}

/** The tests that the filter lets through, in an order that can be changed by dragging. */
export function UnitTestList({ onClearFilter, onDeleteRequest }: UnitTestListProps) {
  const dispatch = useAppDispatch();
  const { tests, testFilter, expandedTestKeys, highlightedTest, focusTestKey } = useAppSelector(
    selectList,
    shallowEqual,
  );
  const groupNames = useAppSelector(selectSubpatternByNumber);
  // A long list is drawn anew between two key presses, not during one.
  const { testResults, runningTestKeys } = useDeferredValue(useShownResults());
  // This and menuKey exempt a test from the filter. Under "fail", a test that is being edited and
  // now passes would otherwise vanish along with its editor; it leaves once the focus has gone and
  // its menu is closed.
  const [focusedKey, setFocusedKey] = useState<string | null>(null);
  const [menuKey, setMenuKey] = useState<string | null>(null);
  const list = useRef<HTMLUListElement>(null);

  // The focus is set without scrolling, then the whole item is scrolled just as far as needed. The
  // cleanup stops the timer when another test is highlighted, as the old one would end the new
  // highlight too early.
  useEffect(() => {
    if (!highlightedTest) return;
    const place = list.current?.querySelector(`[data-key="${CSS.escape(highlightedTest.key)}"]`);
    place?.querySelector("button")?.focus({ preventScroll: true });
    place?.scrollIntoView({ block: "nearest" });
    const timer = setTimeout(() => dispatch(unitTestHighlightCleared()), HIGHLIGHT_TIME);
    return () => clearTimeout(timer);
  }, [highlightedTest, dispatch]);

  // Positions are counted in the whole list, not the filtered one. If only the third test passes
  // the filter, it still has position 2 and is shown as test 3.
  const positions = useMemo(() => new Map(tests.map(({ key }, index) => [key, index])), [tests]);
  // For "all" the store's own array is given back, so results that arrive during a run do not
  // change the identity of the items.
  const listed = useMemo(
    () =>
      testFilter === "all"
        ? tests
        : tests.filter(
            // What the user is busy with stays, whatever comes of it.
            ({ key }) =>
              key === focusedKey || key === menuKey || isLetThrough(testFilter, testResults[key]),
          ),
    [tests, testFilter, testResults, focusedKey, menuKey],
  );
  // Rows that are to take the focus or stand out must be drawn for that to work, so their keys are
  // passed on as wanted. The filter drops null and undefined.
  const wantedKeys = [focusTestKey, highlightedTest?.key].filter((key) => typeof key === "string");
  const { drawnKeys, watch } = useDrawnTests(tests, wantedKeys);
  const openKeys = new Set(expandedTestKeys);
  const queuedKeys = new Set(runningTestKeys);
  // The first of the running keys is the test at work and the others wait. With b and c in
  // runningTestKeys, b is "running", c is "queued" and a gets null, so its row shows its last
  // result.
  const getProgress = (key: string) => {
    if (!queuedKeys.has(key)) return null;
    return key === runningTestKeys[0] ? "running" : "queued";
  };
  const describe = (test: UnitTest) => {
    const position = positions.get(test.key) ?? 0;
    return { position, name: getTestName(test, position) };
  };

  if (listed.length === 0) {
    return (
      <EmptyState
        className={styles.empty}
        icon={Funnel}
        actions={<Button variant="ghost" text={t("Show all tests")} onClick={onClearFilter} />}
      >
        {t("No tests match your filter.")}
      </EmptyState>
    );
  }
  return (
    <>
      <SortableList
        items={listed}
        onReorder={(reordered) => dispatch(unitTestOrderChanged(reordered))}
        renderOverlay={(test) => <UnitTestDragOverlay {...test} {...describe(test)} />}
      >
        {(shown) => (
          <ul ref={list} className={styles.list}>
            {shown.map((test) => {
              // The item is there even when its row is not, because data-key is how the highlight
              // effect and the search for a neighbour after a deletion find it.
              const isOpen = openKeys.has(test.key);
              return (
                <li
                  key={test.key}
                  ref={watch}
                  className={styles.place}
                  data-key={test.key}
                  data-open={isOpen || undefined}
                >
                  {drawnKeys.has(test.key) && (
                    <UnitTestRow
                      test={test}
                      {...describe(test)}
                      targetLabel={getTargetLabel(test.target, groupNames)}
                      result={testResults[test.key]}
                      progress={getProgress(test.key)}
                      isOpen={isOpen}
                      isSortable={listed.length > 1}
                      isHighlighted={test.key === highlightedTest?.key}
                      wantsFocus={test.key === focusTestKey}
                      onFocusChange={setFocusedKey}
                    />
                  )}
                </li>
              );
            })}
          </ul>
        )}
      </SortableList>
      <UnitTestRowMenu onTestChange={setMenuKey} onDeleteRequest={onDeleteRequest} />
    </>
  );
}

/** What hangs at the pointer while a test is dragged. */
function UnitTestDragOverlay({
  description,
  position,
}: Pick<UnitTest, "description"> & { position: number }) {
  // A description of nothing but spaces counts as none. Position 2 with the description " digits "
  // gives "Test 3 — digits" in English, and "Test 3" without it.
  const name = description?.trim();
  return (
    <div className={styles.overlay}>
      <TestsIcon />
      <span>
        {t("Test {1}", position + 1)}
        {name && ` — ${name}`}
      </span>
    </div>
  );
}
