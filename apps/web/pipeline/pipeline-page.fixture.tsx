/*
 * Puts the pipeline editor and its summary side by side on one page, with a store that holds the
 * given input and layers, so that tests can drive both together. The caller gets back two
 * functions over that same store: one changes settings, the other reads the layers.
 */
import type { PipelineLayer } from "@sievelab/schemas";
import { drawPage } from "../frame/page-around.fixture.tsx";
import { appEvents } from "../page/index.ts";
import { type Settings, settingsUpdated } from "../store/index.ts";
import { createTextPipelineState } from "../store/pipeline/index.ts";
import { PipelineSummarySection, TextPipeline } from "./index.ts";

function Page() {
  return (
    <div style={{ display: "flex", height: "100vh", background: "var(--color-surface-field)" }}>
      <main style={{ display: "flex", flex: 2, minWidth: 0 }}>
        <TextPipeline />
      </main>
      <section style={{ display: "flex", flex: 1, minWidth: 0 }} aria-label="Summary">
        <PipelineSummarySection />
      </section>
    </div>
  );
}

/** Opens a pipeline with these layers; the last one is selected. */
export async function openPipelinePage(initialInput: string, layers: PipelineLayer[]) {
  const selectedLayerKey = layers.at(-1)?.key ?? null;
  const { store } = await drawPage({
    element: <Page />,
    handle: { editorMode: "text-pipeline", editorRegexSource: "pipeline-layer" },
    change: () => ({
      textPipeline: createTextPipelineState({ initialInput, layers, selectedLayerKey }),
    }),
  });
  return {
    set: (settings: Partial<Settings>) => store.dispatch(settingsUpdated(settings)),
    /** Gives them as they would be saved now. */
    readLayers() {
      // Editors may hold back the last keys typed. The event asks for them before the store is
      // read; without it the layers could lack the newest edit.
      appEvents.emit("flush:state");
      return store.getState().textPipeline.layers;
    },
  };
}
