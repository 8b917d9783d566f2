import type { PipelineLayer } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { useAppDispatch } from "../../store/index.ts";
import { layerSettingsChanged } from "../../store/pipeline/index.ts";
import { NumberField, Select } from "../../ui/index.ts";
import { getLayerChoice } from "../layers/layer-choice.ts";
import styles from "./layer-settings-bar.module.css";

/** How the layer works, in one line; nothing for an operation that leaves no choice. */
export function LayerSettingsBar({ layer }: { layer: PipelineLayer }) {
  const dispatch = useAppDispatch();
  const choice = getLayerChoice(layer);
  if (!choice) return null;
  const change = (settings: PipelineLayer["settings"]) =>
    dispatch(layerSettingsChanged({ layerKey: layer.key, settings }));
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
            onValueCommitted={(count) => change({ ...layer.settings, count: Math.round(count) })}
          />
          {t("lines")}
        </>
      )}
    </div>
  );
}
