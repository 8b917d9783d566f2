import { useSortable } from "@dnd-kit/sortable";
import type { UnitTest } from "@sievelab/schemas";
import { ChevronRight, GripVertical } from "lucide-react";
import { type FocusEvent, memo, useEffect, useRef } from "react";
import type { TextEditorHandle } from "../../editor/text-editor/index.ts";
import { useAppDispatch } from "../../store/index.ts";
import {
  type UnitTestResult,
  unitTestDetailsToggled,
  unitTestInputFocused,
} from "../../store/unit-tests/index.ts";
import { BaseButton, TestStatusIcon } from "../../ui/index.ts";
import { UnitTestEditor } from "../editor/unit-test-editor.tsx";
import styles from "./unit-test-row.module.css";
import { RowMenuButton } from "./unit-test-row-menu.tsx";
import { UnitTestTitle } from "./unit-test-title.tsx";

interface UnitTestRowProps {
  test: UnitTest;
  /** Its place in the whole list, from 0. */
  position: number;
  name: string;
  targetLabel: string;
  result: UnitTestResult | undefined;
  /** How the run stands that it is part of; null when it is part of none. */
  progress: "running" | "queued" | null;
  isOpen: boolean;
  isSortable: boolean;
  isHighlighted: boolean;
  /** Its text is to take the focus. */
  wantsFocus: boolean;
  /** Told the key of the test when the focus comes into the row, and null when it leaves. */
  onFocusChange: (key: string | null) => void;
}

/** A test in the list: one line, and when it is open also its fields. */
export const UnitTestRow = memo(function UnitTestRow({
  test,
  position,
  name,
  targetLabel,
  result,
  progress,
  isOpen,
  isSortable,
  isHighlighted,
  wantsFocus,
  onFocusChange,
}: UnitTestRowProps) {
  const { key } = test;
  const dispatch = useAppDispatch();
  const testString = useRef<TextEditorHandle>(null);
  const { node, setNodeRef, listeners, isDragging } = useSortable({
    id: key,
    disabled: !isSortable,
  });

  useEffect(() => {
    if (!wantsFocus || !testString.current) return;
    // All of the test, if there is room, but its text in any case.
    node.current?.parentElement?.scrollIntoView({ block: "nearest" });
    testString.current.select();
    dispatch(unitTestInputFocused());
  }, [wantsFocus, node, dispatch]);

  function handleBlur({ currentTarget, relatedTarget }: FocusEvent) {
    // The focus that goes with the window comes back with it.
    if (document.hasFocus() && !currentTarget.contains(relatedTarget)) onFocusChange(null);
  }

  const resultStatus = result && (result.error === null ? "passed" : "failed");
  const status = progress ?? resultStatus ?? null;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears whether the user is in it
    <div
      ref={setNodeRef}
      className={styles.row}
      data-status={status}
      data-open={isOpen || undefined}
      data-highlighted={isHighlighted || undefined}
      data-dragging={isDragging || undefined}
      onFocus={() => onFocusChange(key)}
      onBlur={handleBlur}
    >
      <div className={styles.head}>
        <BaseButton
          className={styles.trigger}
          aria-expanded={isOpen}
          onClick={() => dispatch(unitTestDetailsToggled(key))}
          {...listeners}
        >
          <ChevronRight className={styles.chevron} />
          <TestStatusIcon testStatus={status} />
          <UnitTestTitle test={test} name={name} targetLabel={targetLabel} result={result} />
          {isSortable && <GripVertical className={styles.grip} />}
        </BaseButton>
        <RowMenuButton testKey={key} position={position} className={styles.menu} />
      </div>
      {isOpen && <UnitTestEditor existingTest={test} result={result} testStringRef={testString} />}
    </div>
  );
});
