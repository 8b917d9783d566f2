/*
 * Lays out the pipeline page: tabs around either the editor for the pipeline's input or the panels
 * of one layer. The selection in the store decides between them, as the input editor is shown when
 * the selected key yields no layer. Loading files uses the same switch: it clears the selection
 * first and then calls the input editor through its handle.
 */
import { t } from "@sievelab/translations";
import { useCallback, useRef } from "react";
import { flushSync } from "react-dom";
import type { TextEditorHandle } from "../editor/text-editor/index.ts";
import { ResizableColumn, ResizablePanel } from "../frame/index.ts";
import { useKeyboardAtStart } from "../shortcuts/index.ts";
import { shallowEqual, useAppDispatch, useAppSelector } from "../store/index.ts";
import { type LayerIO, layerSelected, selectLayerIO } from "../store/pipeline/index.ts";
import { joinClasses } from "../ui/index.ts";
import { LayerSettingsBar } from "./editing/layer-settings-bar.tsx";
import { PipelineInputEditor } from "./editing/pipeline-input-editor.tsx";
import { RegexLayerEditor } from "./editing/regex-layer-editor.tsx";
import { PipelineLayerTabs } from "./layers/pipeline-layer-tabs.tsx";
import { LayerIOPanels } from "./output/layer-io-panels.tsx";
import { useShownTexts } from "./output/use-shown-texts.ts";
import { PipelineActionsMenu } from "./running/pipeline-actions-menu.tsx";
import styles from "./text-pipeline-page.module.css";

/** A text that goes through layers, with what each of them makes of it. */
export function TextPipelinePage() {
  useKeyboardAtStart();
  const dispatch = useAppDispatch();
  // Compared field by field, so a fresh object with the same fields does not render the page
  // again.
  const io = useAppSelector(
    (state) => selectLayerIO(state, state.textPipeline.selectedLayerKey),
    shallowEqual,
  );
  // Called with nulls when no layer is selected, since a hook must not be skipped.
  useShownTexts(io?.inputKey ?? null, io?.result.outputKey ?? null);

  const input = useRef<TextEditorHandle>(null);
  const loadFiles = useCallback(() => {
    // At once, so that the editor that takes the files is there.
    flushSync(() => dispatch(layerSelected(null)));
    // The ref is set once the editor is mounted. If a layer was selected and the update were left
    // to React's batching, it would still be null here and no files would be opened.
    input.current?.openFiles();
  }, [dispatch]);

  return (
    <PipelineLayerTabs actions={<PipelineActionsMenu />} onLoadFiles={loadFiles}>
      {io ? <LayerPanels io={io} /> : <PipelineInputEditor ref={input} />}
    </PipelineLayerTabs>
  );
}

function LayerPanels({ io }: { io: LayerIO }) {
  const { layer, result } = io;
  // The list of panels and the children both depend on this and must agree: the "regex" key is
  // listed exactly when its panel is rendered.
  const isRegex = layer.type === "regex";
  return (
    <>
      <LayerSettingsBar layer={layer} />
      <ResizableColumn
        sizeKey="editor"
        className={joinClasses(
          styles.layer,
          isRegex &&
            (layer.operation === "filter-lines" ? styles.pattern : styles.patternAndReplacement),
        )}
        fitFirstPanel={isRegex}
        panels={[
          ...(isRegex ? [{ key: "regex", label: t("Regular Expression") }] : []),
          { key: "input", label: t("Input") },
          { key: "output", label: t("Output") },
        ]}
      >
        {isRegex && (
          <ResizablePanel panelKey="regex">
            {/* Each layer has an undo history and a cursor of its own. */}
            <RegexLayerEditor key={layer.key} layer={layer} result={result} />
          </ResizablePanel>
        )}
        <LayerIOPanels io={io} />
      </ResizableColumn>
    </>
  );
}
