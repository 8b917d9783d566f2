/*
 * Draws a select for the variants of a layer's operation and, for limit-lines, a number field for
 * the count. Both end in the same dispatch of layerSettingsChanged, which carries a settings
 * object for the layer's key. The select dispatches at once, while edits in the field wait for a
 * pause of 500 ms or for a commit.
 */
import type { PipelineLayer } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { useDebounced } from "../../page/index.ts";
import { useAppDispatch } from "../../store/index.ts";
import { layerSettingsChanged } from "../../store/pipeline/index.ts";
import { NumberField, Select } from "../../ui/index.ts";
import { getLayerChoice } from "../layers/layer-choice.ts";
import styles from "./layer-settings-bar.module.css";

/** How the layer works, in one line; nothing for an operation that leaves no choice. */
export function LayerSettingsBar({ layer }: { layer: PipelineLayer }) {
  const dispatch = useAppDispatch();
  const change = (settings: PipelineLayer["settings"]) =>
    dispatch(layerSettingsChanged({ layerKey: layer.key, settings }));
  // Who saves or runs the pipeline with the cursor still in the field means the number in it.
  const changeCount = useDebounced(
    (count: number | null) => {
      // An emptied field gives null and leaves the stored count as it was. Fractions are rounded
      // below, so 2.6 is stored as 3.
      if (layer.operation !== "limit-lines" || count === null) return;
      change({ ...layer.settings, count: Math.round(count) });
    },
    500,
    "flush",
    [layer],
  );
  const choice = getLayerChoice(layer);
  // Has to stay below the hooks: React needs the same hooks in the same order on each render,
  // whether or not there is a choice.
  if (!choice) return null;
  return (
    <div className={styles.bar}>
      {choice.caption}
      <Select
        variant="inline"
        color="action"
        aria-label={choice.label}
        value={choice.value}
        options={choice.options.map(({ value, label }) => ({ value, label }))}
        onValueChange={(value) => {
          // The select knows only values and labels, so the settings that belong to a value are
          // looked up here.
          const option = choice.options.find((found) => found.value === value);
          if (option) change(option.settings);
        }}
      />
      {layer.operation === "limit-lines" && (
        <>
          <NumberField
            className={styles.count}
            aria-label={t("Line count")}
            decrementLabel={t("Decrease line count")}
            incrementLabel={t("Increase line count")}
            min={1}
            max={Number.MAX_SAFE_INTEGER}
            value={layer.settings.count}
            onValueEdited={changeCount}
            onValueCommitted={(count) => {
              // The call comes first so that the flush has this count to write, not an earlier one
              // still waiting.
              changeCount(count);
              changeCount.flush();
            }}
          />
          {t("lines")}
        </>
      )}
    </div>
  );
}
