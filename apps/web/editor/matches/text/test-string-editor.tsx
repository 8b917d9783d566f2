import type { EditorView, ViewUpdate } from "@codemirror/view";
import type { GroupTable } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { memo, type Ref, useCallback, useEffect, useLayoutEffect, useMemo, useState } from "react";
import type { MatchGroup } from "../../../engines/index.ts";
import { appEvents } from "../../../page/index.ts";
import { selectColorScheme, useAppSelector } from "../../../store/index.ts";
import { TranslatedText } from "../../../ui/index.ts";
import { BrowseFilesButton } from "../../files/index.ts";
import {
  EditorHoverTooltip,
  isUserEdit,
  type LoadedFile,
  replaceEditorText,
  TextEditor,
  type TextEditorHandle,
  useShownDocument,
} from "../../text-editor/index.ts";
import { matchPainting, repaintMatches } from "../painting/match-painter.ts";
import { matchLookupField } from "../results/match-lookup-field.ts";
import { matchFlashExtension } from "./match-flash.ts";
import { MatchGroupTooltip } from "./match-group-tooltip.tsx";
import { matchHoverExtension } from "./match-hover.ts";
import styles from "./test-string-editor.module.css";

export interface TestStringEditorProps {
  /** Gets what the user makes of the text, and nothing else. Must be stable. */
  onInput: (text: string) => void;
  /** What `onCreate` got, which must be stable. */
  view: EditorView | null;
  onCreate: (view: EditorView) => void;
  /** A new text replaces the one in the editor; while the user types, that runs ahead of it. */
  testString: string;
  testStringKey: string;
  /** The name of each group, or its number. */
  subpatternByNumber: GroupTable;
  allowSelectionAttachment?: boolean;
  readOnly?: boolean;
  /** Adds files as test strings of their own. */
  onFilesAdded?: (files: LoadedFile[]) => void;
  ref?: Ref<TextEditorHandle>;
}

const extensions = [matchLookupField, matchPainting, matchFlashExtension];

function TestStringPlaceholder() {
  return (
    <TranslatedText
      text="Insert your test string here, drop a file, or {1}. Add more test strings to try different cases."
      ph1={<BrowseFilesButton label={t("browse files")} />}
    />
  );
}

// One element for all: with another one all options of the editor are set anew.
const placeholder = <TestStringPlaceholder />;

/** Shows a test string with the matches in it, which `showMatches` gives to its view. */
export const TestStringEditor = memo(function TestStringEditor({
  onInput,
  view,
  onCreate,
  testString,
  testStringKey,
  subpatternByNumber,
  allowSelectionAttachment = false,
  readOnly = false,
  onFilesAdded,
  ref,
}: TestStringEditorProps) {
  const { wrapLines, testAreaLineNumbers, editorTooltips } = useAppSelector(
    ({ settings }) => settings,
  );
  const isReadOnly = useAppSelector(({ config }) => config.isEmbedded) || readOnly;
  const [firstText] = useState(testString);
  const fileInsertion = useMemo(
    () => ({ enabled: true, testStringKey, onAddTestStrings: onFilesAdded }),
    [testStringKey, onFilesAdded],
  );

  const handleChange = useCallback(
    (text: string, update: ViewUpdate) => {
      if (isUserEdit(update)) onInput(text);
    },
    [onInput],
  );

  useShownDocument(view, testStringKey, testString);
  useLayoutEffect(() => {
    if (!view) return;
    replaceEditorText(view, testString, { selection: { anchor: 0 } });
  }, [view, testString]);

  useEffect(() => {
    if (!view) return;
    // Where the text that was there before can be brought back.
    const focus = () => view.focus();
    appEvents.on("example:loaded", focus);
    return () => {
      appEvents.off("example:loaded", focus);
    };
  }, [view]);

  const theme = useAppSelector(({ general }) => general.currentTheme);
  const colorScheme = useAppSelector((state) => selectColorScheme(state, "matchColorScheme"));
  // biome-ignore lint/correctness/useExhaustiveDependencies: both change the colours of the page
  useLayoutEffect(() => {
    view?.dispatch({ effects: repaintMatches.of(null) });
  }, [view, theme, colorScheme]);

  const renderTooltip = (group: MatchGroup) => (
    <MatchGroupTooltip
      group={group}
      groupName={group.groupName ?? subpatternByNumber[group.groupNum] ?? null}
    />
  );

  return (
    <div className={styles.container} data-read-only={readOnly || undefined}>
      <TextEditor
        searchable
        showMatchInfo
        allowSelectionAttachment={allowSelectionAttachment}
        defaultValue={firstText}
        showLineNumbers={testAreaLineNumbers}
        wrapLines={wrapLines}
        ariaLabel={t("Test String")}
        placeholder={isReadOnly ? t("Insert your test string here") : placeholder}
        readOnly={readOnly}
        ref={ref}
        fileInsertion={fileInsertion}
        className={styles.editor}
        extensions={extensions}
        onCreate={onCreate}
        onChange={handleChange}
      />
      {view && editorTooltips && (
        <EditorHoverTooltip
          cmInstance={view}
          hoverExtension={matchHoverExtension}
          renderTooltip={renderTooltip}
        />
      )}
    </div>
  );
});
