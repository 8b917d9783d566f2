/*
 * Draws the heading, a chip for the active filter and the toolbar. It reads the filter from the
 * store itself but leaves adding and clearing to its parent, and passes the parent's ref on to the
 * menu button so that the focus can be put there once the chip is gone.
 */
import { type TextKey, t } from "@sievelab/translations";
import { Plus } from "lucide-react";
import type { Ref } from "react";
import { shortcuts } from "../../shortcuts/index.ts";
import { useAppSelector } from "../../store/index.ts";
import type { UnitTestFilter } from "../../store/unit-tests/index.ts";
import { IconButton, PreviewChip } from "../../ui/index.ts";
import { UnitTestActionsMenu } from "./unit-test-actions-menu.tsx";
import styles from "./unit-test-area.module.css";

interface UnitTestListHeaderProps {
  onAddTest: () => void;
  onClearFilter: () => void;
  actionsRef: Ref<HTMLButtonElement>;
}

/**
 * Null marks the filter that leaves nothing out, for which no chip is drawn. The Record type
 * demands an entry for each filter.
 */
const filterNames: Record<UnitTestFilter, TextKey | null> = {
  all: null,
  pass: "Passed only",
  fail: "Failed only",
};

/** Names the list, says what is left out of it, and adds to it. */
export function UnitTestListHeader({
  onAddTest,
  onClearFilter,
  actionsRef,
}: UnitTestListHeaderProps) {
  const filterName = filterNames[useAppSelector(({ unitTests }) => unitTests.testFilter)];
  return (
    <div className={styles.header}>
      <h2>{t("Unit Tests")}</h2>
      {filterName !== null && <PreviewChip text={t(filterName)} onRemove={onClearFilter} />}
      <div className={styles.toolbar}>
        <IconButton
          variant="ghost"
          icon={Plus}
          tooltip={t("Add unit test")}
          shortcut={shortcuts.addUnitTest}
          onClick={onAddTest}
        />
        <UnitTestActionsMenu triggerRef={actionsRef} />
      </div>
    </div>
  );
}
