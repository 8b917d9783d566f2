import { t } from "@sievelab/translations";
import { Copy } from "lucide-react";
import {
  type AppStore,
  getFlushedState,
  shallowEqual,
  useAppSelector,
  useAppStore,
} from "../../store/index.ts";
import { selectLayerIO } from "../../store/pipeline/index.ts";
import { CopyButton, Submenu } from "../../ui/index.ts";
import { outputsLost, readOutput } from "../texts/read-output.ts";

type Side = "input" | "output";

/** Gives a text to copy; null when an edit has made it stale. Without a layer it is the pipeline's input. */
function getLayerText(store: AppStore, layerKey: string | null, side: Side) {
  const state = getFlushedState(store);
  const io = selectLayerIO(state, layerKey);
  if (layerKey === null || (io && side === "input" && !io.previousLayer)) {
    return state.textPipeline.initialInput;
  }
  const isCurrent = side === "input" ? io?.isInputCurrent : io?.isOutputCurrent;
  const outputKey = side === "input" ? io?.inputKey : io?.result.outputKey;
  if (!isCurrent || !outputKey) return null;
  return readOutput(outputKey).catch((error: unknown) => {
    store.dispatch(outputsLost([outputKey]));
    throw error;
  });
}

/** Copies what goes into a layer, or what comes out of it. Without a layer it copies the pipeline's input. */
export function LayerCopyMenu({ layerKey }: { layerKey: string | null }) {
  const store = useAppStore();
  const io = useAppSelector((state) => selectLayerIO(state, layerKey), shallowEqual);
  return (
    <Submenu icon={Copy} trigger={t("Copy…")}>
      <CopyButton
        variant="menu"
        text={t("Input")}
        disabled={io !== null && !io.isInputCurrent}
        getCopyText={() => getLayerText(store, layerKey, "input")}
      />
      {io && (
        <CopyButton
          variant="menu"
          text={t("Output")}
          disabled={!io.isOutputCurrent}
          getCopyText={() => getLayerText(store, layerKey, "output")}
        />
      )}
    </Submenu>
  );
}

/** Copies what the whole pipeline gives. */
export function CopyFinalOutput() {
  const store = useAppStore();
  const io = useAppSelector(
    (state) => selectLayerIO(state, state.textPipeline.layers.at(-1)?.key ?? null),
    shallowEqual,
  );
  return (
    <CopyButton
      variant="menu"
      text={t("Copy final output")}
      disabled={!io?.isOutputCurrent}
      getCopyText={() => io && getLayerText(store, io.layer.key, "output")}
    />
  );
}
