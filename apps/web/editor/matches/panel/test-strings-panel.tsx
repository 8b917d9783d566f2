import { t } from "@sievelab/translations";
import { Plus } from "lucide-react";
import { createContext, memo, useContext, useLayoutEffect, useMemo, useRef } from "react";
import { flushSync } from "react-dom";
import { TestStringTabs } from "../../../frame/index.ts";
import { useNewFeatureIndicator } from "../../../page/index.ts";
import { type RegexParseSummary, useAppSelector } from "../../../store/index.ts";
import { IconButton, NewIndicator } from "../../../ui/index.ts";
import type { LoadedFile, TextEditorHandle } from "../../text-editor/index.ts";
import type { TestStringMatch } from "../running/test-string-match.ts";
import {
  type TestStringMatches,
  useTestStringMatches,
} from "../running/use-test-string-matches.ts";
import { TestStringEditor, type TestStringEditorProps } from "../text/test-string-editor.tsx";
import styles from "./test-strings-panel.module.css";
import { getRunStatus, useTabStatuses } from "./use-tab-statuses.ts";
import { useTestStringEditing } from "./use-test-string-editing.ts";

/** The run of a pattern over the selected test string, as both stand in their editors. */
export interface TestStringRun {
  testStringKey: string;
  text: string;
  regexData: RegexParseSummary;
  match: TestStringMatch;
}

interface TestStringsPanelProps {
  /** The parse of the pattern as it stands in its input. */
  regexData: RegexParseSummary;
  readOnly: boolean;
  /** Hears of every change of the selected test string and of what is found in it. Must be stable. */
  onRunChange?: (run: TestStringRun) => void;
}

/** The test strings in their tabs, with what the pattern finds in the selected one. */
export function TestStringsPanel({ regexData, readOnly, onRunChange }: TestStringsPanelProps) {
  const { matches, activeMatch, selectedKey, text, setText, view, setView } =
    useTestStringMatches(regexData);
  useLayoutEffect(() => {
    onRunChange?.({ testStringKey: selectedKey, text, match: activeMatch, regexData });
  }, [onRunChange, selectedKey, text, activeMatch, regexData]);
  return (
    <SelectedTestString
      value={{
        lookup: activeMatch.lookup,
        testString: text,
        testStringKey: selectedKey,
        onInput: setText,
        view,
        onCreate: setView,
        subpatternByNumber: regexData.subpatternByNumber,
        readOnly,
      }}
    >
      <PanelTabs selectedKey={selectedKey} statuses={useTabStatuses(matches)} readOnly={readOnly} />
    </SelectedTestString>
  );
}

/**
 * What changes with every key press. It goes past the tabs, which have much more to draw than the
 * editor in their midst.
 */
const SelectedTestString = createContext<Omit<
  TestStringEditorProps,
  "onFilesAdded" | "ref"
> | null>(null);

function SelectedTestStringEditor(props: Pick<TestStringEditorProps, "onFilesAdded" | "ref">) {
  const selected = useContext(SelectedTestString);
  return selected && <TestStringEditor allowSelectionAttachment {...selected} {...props} />;
}

interface PanelTabsProps {
  selectedKey: string;
  statuses: TestStringMatches["matches"];
  readOnly: boolean;
}

const PanelTabs = memo(function PanelTabs({ selectedKey, statuses, readOnly }: PanelTabsProps) {
  const editor = useRef<TextEditorHandle>(null);
  const { select, add, addFiles, ...editing } = useTestStringEditing();
  const testStrings = useAppSelector(({ regexEditor }) => regexEditor.testStrings);
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);

  const { onSelect, onFind, onLoadFiles, onAdd, onFilesAdded } = useMemo(() => {
    // At once, so that the editor holds the text of the tab when it is told what to do.
    const selectAndRun = (key: string, run: (editor: TextEditorHandle) => void) => {
      flushSync(() => select(key));
      if (editor.current) run(editor.current);
    };
    return {
      onSelect: (key: string) => selectAndRun(key, ({ focus }) => focus()),
      onFind: (key: string) => selectAndRun(key, ({ openSearch }) => openSearch()),
      onLoadFiles: (key: string) => selectAndRun(key, ({ openFiles }) => openFiles()),
      onAdd() {
        flushSync(add);
        editor.current?.focus();
      },
      onFilesAdded(files: LoadedFile[]) {
        addFiles(files);
        editor.current?.focus();
      },
    };
  }, [select, add, addFiles]);

  return (
    <TestStringTabs
      testStrings={testStrings}
      selectedKey={selectedKey}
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
      <SelectedTestStringEditor ref={editor} onFilesAdded={onFilesAdded} />
    </TestStringTabs>
  );
});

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
