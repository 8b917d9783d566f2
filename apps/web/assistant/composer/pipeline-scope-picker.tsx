/*
 * Renders a popover in which a range slider picks the first and last layer of the editing scope.
 * The stored scope is fitted to the current layers, turned into positions for the slider, and each
 * slider change goes back through `moveWindow` and `getScope` into the store. Nothing is held
 * locally, so the slider always shows what the store and the layers give.
 */
import { ASSISTANT_LIMITS } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { clamp } from "../../page/index.ts";
import { useAppDispatch, useAppSelector } from "../../store/index.ts";
import { Button, InfoPopover, Slider } from "../../ui/index.ts";
import {
  clampPipelineScope,
  findScope,
  getLayerName,
  getPipelineScopeLabel,
  getScope,
} from "../asking/pipeline-scope.ts";
import { selectAssistantThinking, useAssistant } from "../state/assistant-selectors.ts";
import { pipelineScopeChanged } from "../state/assistant-slice.ts";
import styles from "./pipeline-scope-picker.module.css";

type LayerRange = readonly [start: number, end: number];

/** Of a long pipeline a window of so many layers moves as a whole, by the thumb that was moved. */
function moveWindow(range: LayerRange, [start, end]: LayerRange, count: number): LayerRange {
  // The thumb that stayed put tells which one moved: an unchanged start means that the end was
  // dragged. With a limit of 5, 12 layers and the range 2–6, dragging the end to 9 gives 5–9, and
  // dragging the start to 10 is clamped to 7, giving 7–11.
  const size = ASSISTANT_LIMITS.pipelineLayers;
  if (count <= size) return [start, end];
  const wanted = start === range[0] ? end - size + 1 : start;
  const first = clamp(wanted, 0, count - size);
  return [first, first + size - 1];
}

/** Chooses the layers that the assistant may change. */
export function PipelineScopePicker() {
  const dispatch = useAppDispatch();
  const layers = useAppSelector(({ textPipeline }) => textPipeline.layers);
  const isThinking = useAppSelector(selectAssistantThinking);
  const chosen = useAssistant(({ pipeline }) => pipeline.scope);
  // With fewer than two layers there is nothing to choose. The return has to stay below the hooks,
  // which React needs in the same order on each render.
  if (layers.length < 2) return null;

  const scope = clampPipelineScope(layers, chosen);
  const label = getPipelineScopeLabel(layers, scope);
  const found = scope && findScope(layers, scope);
  // Without a scope that can be found among the layers, the thumbs span the whole pipeline.
  const range: LayerRange = found ?? [0, layers.length - 1];
  const nameLayer = (index: number) =>
    t("Layer {1} ({2})", index + 1, getLayerName(layers[index]!));
  return (
    <InfoPopover
      title={t("Editing scope")}
      tooltip={t("Editing scope: {1}", label)}
      trigger={
        <Button variant="text" text={label} aria-label={t("Editing scope")} disabled={isThinking} />
      }
    >
      <div className={styles.picker}>
        <Slider
          ariaLabel={t("Editing scope")}
          min={0}
          max={layers.length - 1}
          tickCount={layers.length}
          formatTick={nameLayer}
          getAriaValueText={nameLayer}
          value={range}
          onValueChange={(next) => {
            // `range` is still the range before this change, which `moveWindow` compares with the
            // new one.
            const [start, end] = moveWindow(range, next, layers.length);
            dispatch(pipelineScopeChanged(getScope(layers, start, end)));
          }}
        />
        <p>{found ? [...new Set(found)].map(nameLayer).join(" – ") : label}</p>
      </div>
    </InfoPopover>
  );
}
