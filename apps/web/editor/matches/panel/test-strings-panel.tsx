/*
 * Connects the tabs of the test strings with the one editor that they share. Choosing a tab
 * changes the store, the selected test string comes back through the run's matches, and its text
 * and key go to the editor; typed text takes the other way through `setText`. Commands that need
 * the editor after a change of tab wait for React to draw it first, then act through the ref.
 */
import { t } from "@sievelab/translations";
import { Plus } from "lucide-react";
import { useMemo, useRef } from "react";
import { flushSync } from "react-dom";
import { TestStringTabs } from "../../../frame/index.ts";
import { useNewFeatureIndicator } from "../../../page/index.ts";
import { selectSubpatternByNumber, useAppSelector } from "../../../store/index.ts";
import { IconButton, NewIndicator } from "../../../ui/index.ts";
import type { TextEditorHandle } from "../../text-editor/index.ts";
import type { MatchRun } from "../running/match-run.ts";
import { getTestStringText } from "../running/test-string-match.ts";
import { useTestStringMatches } from "../running/use-test-string-matches.ts";
import { TestStringEditor } from "../text/test-string-editor.tsx";
import styles from "./test-strings-panel.module.css";
import { getRunStatus, useTabStatuses } from "./use-tab-statuses.ts";
import { useTestStringEditing } from "./use-test-string-editing.ts";

interface TestStringsPanelProps {
  run: MatchRun;
  readOnly: boolean;
}

/**
 * The test strings in their tabs, with what the pattern finds in the selected one. What is typed goes
 * from the editor to the run, so that none of this is drawn again with a key press.
 */
export function TestStringsPanel({ run, readOnly }: TestStringsPanelProps) {
  const editor = useRef<TextEditorHandle>(null);
  // What remains in `editing` is passed on to the tabs as it is, so its names have to match what
  // `TestStringTabs` expects.
  const { select, add, addFiles, ...editing } = useTestStringEditing();
  const { selected, view, setView, setText } = useTestStringMatches(run);
  const testStrings = useAppSelector(({ regexEditor }) => regexEditor.testStrings);
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);
  const subpatternByNumber = useAppSelector(selectSubpatternByNumber);
  // These may lag behind the run by up to 100 ms. If a tab that shows a success runs again and
  // succeeds after 40 ms, its status does not change in between.
  const statuses = useTabStatuses(run);

  // `select` and `add` stay the same as long as `dispatch` does, and so do these handlers. The ref
  // needs no place among the dependencies, as it is read only on a call.
  const { onSelect, onFind, onLoadFiles, onAdd } = useMemo(() => {
    // At once, so that the editor holds the text of the tab when it is told what to do.
    const selectAndRun = (key: string, run: (editor: TextEditorHandle) => void) => {
      flushSync(() => select(key));
      // Here `run` is the argument, which hides the match run of the panel. Without a mounted
      // editor the tab is still selected, and nothing more happens.
      if (editor.current) run(editor.current);
    };
    return {
      // The functions are taken off the handle and called without it, so they must not depend on
      // `this`.
      onSelect: (key: string) => selectAndRun(key, ({ focus }) => focus()),
      onFind: (key: string) => selectAndRun(key, ({ openSearch }) => openSearch()),
      onLoadFiles: (key: string) => selectAndRun(key, ({ openFiles }) => openFiles()),
      onAdd() {
        // Without `flushSync`, React could draw the new state only after the focus was set.
        flushSync(add);
        editor.current?.focus();
      },
    };
  }, [select, add]);

  return (
    <TestStringTabs
      testStrings={testStrings}
      selectedKey={selected.key}
      getStatus={(key) => getRunStatus(statuses.get(key))}
      onSelect={onSelect}
      onFind={onFind}
      editing={{
        ...editing,
        canEdit: !readOnly,
        onLoadFiles: isEmbedded ? undefined : onLoadFiles,
      }}
      actions={!readOnly && <AddButton onAdd={onAdd} />}
      className={styles.panel}
      panelClassName={styles.content}
    >
      <TestStringEditor
        allowSelectionAttachment
        ref={editor}
        testString={getTestStringText(selected)}
        testStringKey={selected.key}
        onInput={setText}
        view={view}
        onCreate={setView}
        subpatternByNumber={subpatternByNumber}
        readOnly={readOnly}
        onFilesAdded={addFiles}
      />
    </TestStringTabs>
  );
}

/**
 * Mounted only when the panel can be edited, so the hook for the indicator does not run otherwise.
 */
function AddButton({ onAdd }: { onAdd: () => void }) {
  const { isVisible, markSeen } = useNewFeatureIndicator({ id: "pro-multiple-test-strings" });
  function handleClick() {
    markSeen();
    onAdd();
  }
  return (
    <>
      <IconButton
        variant="ghost"
        icon={Plus}
        tooltip={t("Add test string")}
        className={styles.add}
        onClick={handleClick}
      />
      <NewIndicator variant="badge" visible={isVisible} />
    </>
  );
}
