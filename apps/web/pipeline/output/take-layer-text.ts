import { t } from "@sievelab/translations";
import { whenFound } from "../../page/index.ts";
import { type AppStore, getFlushedState, type RootState } from "../../store/index.ts";
import { selectLayerIO } from "../../store/pipeline/index.ts";
import { NoResultError } from "../../ui/index.ts";
import { describeLayerStatus } from "../summary/layer-labels.ts";
import { outputsLost, readOutput } from "../texts/read-output.ts";

/** What goes into a layer, or comes out of it. Without a layer it is the pipeline's input. */
export interface LayerTextSource {
  layerKey: string | null;
  side: "input" | "output";
}

/** Where a text is, or why there is none; null while the pipeline is still making it. */
type FoundText = { text: string } | { outputKey: string } | { obstacle: string };

function findText(state: RootState, { layerKey, side }: LayerTextSource): FoundText | null {
  const { initialInput, status, validation } = state.textPipeline;
  const io = selectLayerIO(state, layerKey);
  if (layerKey === null || (side === "input" && io && !io.previousLayer)) {
    return { text: initialInput };
  }
  const maker =
    side === "input" && io?.previousLayer ? selectLayerIO(state, io.previousLayer.key) : io;
  if (!maker) return { obstacle: t("Not run") };
  const { layer, result, isOutputCurrent } = maker;
  if (isOutputCurrent && result.outputKey !== null) return { outputKey: result.outputKey };
  if (status === "queued" || status === "running") return null;
  return { obstacle: describeLayerStatus(layer, result, validation[layer.key]) };
}

/** Says why the text that is shown is not what the pipeline makes now; null if it is. */
export function findLayerTextObstacle(store: AppStore, source: LayerTextSource): string | null {
  const found = findText(getFlushedState(store), source);
  if (!found) return t("Running pipeline");
  return "obstacle" in found ? found.obstacle : null;
}

/** Gives a text as soon as the pipeline has made it; a `NoResultError` says why there is none. */
export async function takeLayerText(store: AppStore, source: LayerTextSource): Promise<string> {
  // What was typed last starts another run.
  getFlushedState(store);
  const found = await whenFound(() => findText(store.getState(), source), store.subscribe);
  if ("text" in found) return found.text;
  if ("obstacle" in found) throw new NoResultError(found.obstacle);
  try {
    return await readOutput(found.outputKey);
  } catch {
    const loss = outputsLost([found.outputKey]);
    store.dispatch(loss);
    throw new NoResultError(loss.payload.message);
  }
}
