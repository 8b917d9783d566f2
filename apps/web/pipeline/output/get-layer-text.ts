import { type AppStore, getFlushedState } from "../../store/index.ts";
import { selectLayerIO } from "../../store/pipeline/index.ts";
import type { CopyText } from "../../ui/index.ts";
import { outputsLost, readOutput } from "../texts/read-output.ts";

/** Gives a text to copy; null when an edit has made it stale. Without a layer it is the pipeline's input. */
export function getLayerText(
  store: AppStore,
  layerKey: string | null,
  side: "input" | "output",
): CopyText {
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
