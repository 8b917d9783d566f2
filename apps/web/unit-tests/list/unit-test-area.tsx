/*
 * Puts together the header, the list or its empty state, and the dialog that confirms a deletion.
 * Adding and clearing the filter are defined here since several children offer them, and the focus
 * is looked after here because the element that had it may vanish. A deletion takes two steps: a
 * row's menu asks with a key, which opens the dialog, and only the confirmation removes the test
 * from the store.
 */
import { t } from "@sievelab/translations";
import { useRef, useState } from "react";
import { appEvents, trackEvent } from "../../page/index.ts";
import { shortcuts, useShortcuts } from "../../shortcuts/index.ts";
import { useAppDispatch, useAppSelector } from "../../store/index.ts";
import {
  unitTestAdded,
  unitTestFilterChanged,
  unitTestRemoved,
} from "../../store/unit-tests/index.ts";
import {
  Button,
  DialogRoot,
  EmptyState,
  PortalConfirmDialogPopup,
  pageIcons,
} from "../../ui/index.ts";
import styles from "./unit-test-area.module.css";
import { UnitTestList } from "./unit-test-list.tsx";
import { UnitTestListHeader } from "./unit-test-list-header.tsx";

/** The button that opens the test after another one, or before it when that is the last. */
function findNeighbour(area: HTMLElement | null, key: string): HTMLElement | null {
  // The key is escaped because it stands inside a quoted selector, where a quote or backslash
  // would break the query.
  const place = area?.querySelector(`[data-key="${CSS.escape(key)}"]`);
  // With A, B and C in the list, deleting B gives C and deleting C gives B. A sole test has no
  // neighbour, so the result is null and the caller has to fall back.
  const neighbour = place?.nextElementSibling ?? place?.previousElementSibling;
  return neighbour?.querySelector("button") ?? null;
}

/** The unit tests of the workspace: a list in which each can be opened and edited. */
export function UnitTestArea() {
  const dispatch = useAppDispatch();
  // Selecting the boolean and not the array keeps the area from being drawn anew for each edit of
  // a test.
  const hasTests = useAppSelector(({ unitTests }) => unitTests.tests.length > 0);
  const actionsButton = useRef<HTMLButtonElement>(null);
  const area = useRef<HTMLElement>(null);
  /** Takes the focus once a test is deleted. */
  const neighbour = useRef<HTMLElement>(null);
  // The key of the test that waits for confirmation. It is also what opens the dialog: null means
  // closed.
  const [deletedKey, setDeletedKey] = useState<string | null>(null);

  function addTest() {
    trackEvent("tool.used", { tool: "unit-tests", action: "add" });
    dispatch(unitTestAdded());
  }
  // The empty dependency list keeps the first addTest, which is enough because it reads nothing
  // from the component but dispatch.
  useShortcuts(
    () => [
      {
        shortcut: shortcuts.addUnitTest,
        group: "unit-tests",
        description: t("Add unit test"),
        handler: addTest,
      },
    ],
    [],
  );

  function askToDelete(key: string) {
    // Without this, cancelling would send the focus to the neighbour found at an earlier deletion.
    neighbour.current = null;
    setDeletedKey(key);
  }

  function clearFilter() {
    dispatch(unitTestFilterChanged("all"));
    // The button that did it is gone.
    actionsButton.current?.focus();
  }

  return (
    <section ref={area} className={styles.area} aria-label={t("Unit Tests")}>
      <UnitTestListHeader
        onAddTest={addTest}
        onClearFilter={clearFilter}
        actionsRef={actionsButton}
      />
      {hasTests ? (
        <UnitTestList onClearFilter={clearFilter} onDeleteRequest={askToDelete} />
      ) : (
        <EmptyState
          className={styles.empty}
          icon={pageIcons["unit-tests"]}
          actions={<Button color="primary" text={t("Add unit test")} onClick={addTest} />}
        >
          {t("There are no unit tests.")}
        </EmptyState>
      )}
      <DialogRoot
        open={deletedKey !== null}
        onOpenChange={(open) => {
          if (!open) setDeletedKey(null);
        }}
      >
        <PortalConfirmDialogPopup
          title={t("Delete unit test?")}
          confirmText={t("Delete unit test")}
          isDanger
          onConfirmClick={() => {
            // What was typed into the test would come too late.
            appEvents.emit("flush:state");
            if (deletedKey !== null) {
              // Has to come before the dispatch: once the test is removed its element goes too,
              // and its siblings can no longer be found from it. The actions button stands in when
              // there is no neighbour.
              neighbour.current = findNeighbour(area.current, deletedKey) ?? actionsButton.current;
              dispatch(unitTestRemoved(deletedKey));
            }
            setDeletedKey(null);
          }}
          finalFocus={() => neighbour.current}
        >
          {t("Are you sure you want to delete this unit test?")}
        </PortalConfirmDialogPopup>
      </DialogRoot>
    </section>
  );
}
