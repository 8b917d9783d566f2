/*
 * Shows the selected layer's input beside its output, or beside the changes between them. Keys in
 * `io` say which texts belong to the layer, and the shared text pair supplies them once its keys
 * agree. Until then the views are told that they are loading.
 */
import { t } from "@sievelab/translations";
import { useRef, useState } from "react";
import { flushSync } from "react-dom";
import { ResizablePanel } from "../../frame/index.ts";
import { useAppSelector } from "../../store/index.ts";
import {
  getLayerOperationLabel,
  type LayerIO,
  usePipelineTextPair,
} from "../../store/pipeline/index.ts";
import { ExtractionHint } from "../../substitution/index.ts";
import { Select } from "../../ui/index.ts";
import { LayerChangesView } from "../changes/layer-changes-view.tsx";
import { LayerTextView } from "./layer-text-view.tsx";

type OutputViewMode = "output" | "changes";

/** The panels "input" and "output" of the selected layer. */
export function LayerIOPanels({ io }: { io: LayerIO }) {
  const { layer, inputKey, isInputCurrent, isOutputCurrent, previousLayer, result } = io;
  const [mode, setMode] = useState<OutputViewMode>("output");
  const controls = useRef<HTMLDivElement>(null);
  const initialInput = useAppSelector(({ textPipeline }) => textPipeline.initialInput);
  const pair = usePipelineTextPair();

  const { outputKey } = result;
  // The pair may still hold another layer's texts. If it has key "k1" while the layer asks for
  // "k2", the text counts as absent, not as a wrong one to show.
  const keptInput = inputKey === pair.inputKey ? pair.input : null;
  // The first layer reads the pipeline's input straight from the store.
  const input = previousLayer ? keptInput : initialInput;
  const output = outputKey === pair.outputKey ? pair.output : null;
  const isLoading =
    (inputKey !== null && keptInput === null) || (outputKey !== null && output === null);

  function chooseMode(chosen: OutputViewMode) {
    // The new view must be in the DOM before the next line looks for its button; a deferred update
    // would focus the old one, which then disappears.
    flushSync(() => setMode(chosen));
    // Each view brings a select of its own, and the one that was used is gone.
    controls.current?.querySelector("button")?.focus();
  }
  const viewSelect = (
    <div ref={controls}>
      <Select<OutputViewMode>
        variant="inline"
        color="action"
        aria-label={t("Output view")}
        value={mode}
        onValueChange={chooseMode}
        options={[
          { value: "output", label: t("Output") },
          { value: "changes", label: t("Changes") },
        ]}
        renderValue={(value) => t("View: {1}", value === "output" ? t("Output") : t("Changes"))}
      />
    </div>
  );
  // An extraction with an empty substitution gives an empty text even where it matches, so a hint
  // takes the place of a blank panel.
  const takesNothing = layer.operation === "extract" && layer.substitution === "";
  const outputPlaceholder =
    output === null
      ? t("Run pipeline to generate output")
      : takesNothing && <ExtractionHint flavor={layer.flavor} />;
  // Checked against null because an empty text can be compared as well.
  const canCompare = isInputCurrent && isOutputCurrent && input !== null && output !== null;
  // Keys force fresh views: `outputKey` for each new comparison, and `mode` so that the text which
  // `LayerTextView` retains while loading doesn't reappear under the other label.
  return (
    <>
      <ResizablePanel panelKey="input">
        <LayerTextView
          label={
            previousLayer
              ? t(
                  "Output from {1}",
                  previousLayer.name ?? getLayerOperationLabel(previousLayer.operation),
                )
              : t("Input")
          }
          value={input}
          source={{ layerKey: layer.key, side: "input" }}
          isCurrent={isInputCurrent}
          isLoading={isLoading}
          placeholder={input === null && t("Run pipeline to generate input")}
        />
      </ResizablePanel>
      <ResizablePanel panelKey="output">
        {mode === "changes" && canCompare ? (
          <LayerChangesView key={outputKey} input={input} output={output} controls={viewSelect} />
        ) : (
          <LayerTextView
            key={mode}
            label={mode === "output" ? t("Output") : t("Changes")}
            value={mode === "output" ? output : null}
            source={{ layerKey: layer.key, side: "output" }}
            isCurrent={isOutputCurrent}
            isLoading={isLoading}
            placeholder={mode === "output" ? outputPlaceholder : t("Run pipeline to view changes")}
            controls={viewSelect}
          />
        )}
      </ResizablePanel>
    </>
  );
}
