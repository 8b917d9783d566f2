import type { EditorView, ViewUpdate } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { type Ref, useCallback, useContext, useLayoutEffect, useState } from "react";
import { AssistantLauncherContext } from "../../connections/index.ts";
import { BrowseFilesButton } from "../../editor/files/index.ts";
import {
  isUserEdit,
  replaceEditorText,
  TextEditor,
  type TextEditorHandle,
  useShownDocument,
} from "../../editor/text-editor/index.ts";
import { useDebounced } from "../../page/index.ts";
import { isKeyboardHeld } from "../../shortcuts/index.ts";
import { useAppSelector, useAppStore } from "../../store/index.ts";
import { initialInputChanged } from "../../store/pipeline/index.ts";
import { Button, TranslatedText } from "../../ui/index.ts";
import styles from "./pipeline-input-editor.module.css";

/** How long typing may pause before it is written, in milliseconds. */
const WRITE_DELAY = 500;

// One of each for all: with another one all options of the editor are set anew.
const fileInsertion = { enabled: true };
const placeholder = <PipelineInputPlaceholder />;

/** The text that goes into the first layer. */
export function PipelineInputEditor({ ref }: { ref: Ref<TextEditorHandle> }) {
  const { dispatch, getState } = useAppStore();
  const { wrapLines, testAreaLineNumbers } = useAppSelector(({ settings }) => settings);
  const initialInput = useAppSelector(({ textPipeline }) => textPipeline.initialInput);
  const routeLoadId = useAppSelector(({ regexEditor }) => regexEditor.routeLoadId);
  const [firstInput] = useState(initialInput);
  const [view, setView] = useState<EditorView | null>(null);

  const write = useDebounced(
    (text: string) => {
      // What was typed into a workspace that is gone does not belong into the next one.
      if (getState().regexEditor.routeLoadId === routeLoadId) dispatch(initialInputChanged(text));
    },
    WRITE_DELAY,
    "flush",
    [routeLoadId],
  );
  const handleChange = useCallback(
    (text: string, update: ViewUpdate) => {
      if (isUserEdit(update)) write(text);
    },
    [write],
  );
  useShownDocument(view, "pipeline-input", initialInput);
  useLayoutEffect(() => {
    replaceEditorText(view, initialInput, { preserveScroll: true });
  }, [view, initialInput]);

  return (
    <TextEditor
      ref={ref}
      // Its tab has just been chosen.
      autoFocus={isKeyboardHeld()}
      searchable
      showMatchInfo
      allowSelectionAttachment
      fileInsertion={fileInsertion}
      wrapLines={wrapLines}
      showLineNumbers={testAreaLineNumbers}
      ariaLabel={t("Input")}
      placeholder={placeholder}
      defaultValue={firstInput}
      className={styles.editor}
      onCreate={setView}
      onChange={handleChange}
    />
  );
}

/** Says how the text gets into an empty input. */
function PipelineInputPlaceholder() {
  const launcher = useContext(AssistantLauncherContext);
  return (
    <div className={styles.placeholder}>
      <TranslatedText
        text="Paste text here, drop files, or {1}."
        ph1={<BrowseFilesButton label={t("browse files")} />}
      />
      {launcher && (
        <TranslatedText
          text="Describe what you need and let {1} build the pipeline for you."
          ph1={
            <Button
              variant="text"
              text={t("AI Assistant")}
              onClick={() => launcher.open("pipeline-placeholder")}
            />
          }
        />
      )}
    </div>
  );
}
