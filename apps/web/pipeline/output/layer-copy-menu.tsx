/*
 * Offers copy buttons for the texts around one layer and for the result of the last layer. Both
 * components select the layer's state to decide what is enabled, and leave fetching the text to
 * `takeLayerText`, called from the button's callback.
 */
import { t } from "@sievelab/translations";
import { Copy } from "lucide-react";
import { shallowEqual, useAppSelector, useAppStore } from "../../store/index.ts";
import { selectLayerIO } from "../../store/pipeline/index.ts";
import { CopyButton, Submenu } from "../../ui/index.ts";
import { takeLayerText } from "./take-layer-text.ts";

/** Copies what goes into a layer, or what comes out of it. Without a layer it copies the pipeline's input. */
export function LayerCopyMenu({ layerKey }: { layerKey: string | null }) {
  const store = useAppStore();
  // Compared field by field, so a new object with equal fields causes no render. Null leaves the
  // input entry enabled and hides the output entry.
  const io = useAppSelector((state) => selectLayerIO(state, layerKey), shallowEqual);
  return (
    <Submenu icon={Copy} trigger={t("Copy…")}>
      <CopyButton
        variant="menu"
        text={t("Input")}
        disabled={io !== null && !io.isInputCurrent}
        getCopyText={() => takeLayerText(store, { layerKey, side: "input" })}
      />
      {io && (
        <CopyButton
          variant="menu"
          text={t("Output")}
          disabled={!io.isOutputCurrent}
          getCopyText={() => takeLayerText(store, { layerKey, side: "output" })}
        />
      )}
    </Submenu>
  );
}

/** Copies what the whole pipeline gives. */
export function CopyFinalOutput() {
  const store = useAppStore();
  // The last layer gives the final output; an empty pipeline yields a null key.
  const io = useAppSelector(
    (state) => selectLayerIO(state, state.textPipeline.layers.at(-1)?.key ?? null),
    shallowEqual,
  );
  // A missing `io` disables the button too.
  return (
    <CopyButton
      variant="menu"
      text={t("Copy final output")}
      disabled={!io?.isOutputCurrent}
      getCopyText={() => io && takeLayerText(store, { layerKey: io.layer.key, side: "output" })}
    />
  );
}
