import { type AppStore, getFlushedState, type RootState } from "../../store/index.ts";
import {
  executionCancelled,
  runRequested,
  selectRunnableLayerCount,
} from "../../store/pipeline/index.ts";
import type { LayerRunner } from "./layer-runner.ts";
import { runPipeline } from "./run-pipeline.ts";

type LayerActions = Pick<LayerRunner, "run" | "stop" | "dispose">;

/** Runs the pipeline of a store when told to, and by itself after every change of it. */
export class PipelineRunner {
  readonly #store: AppStore;
  readonly #layerRunner: LayerActions;
  readonly #unsubscribe: () => void;
  #run: AbortController | null = null;
  /** The revision that was last run by itself; null while the setting for it is off. */
  #followedRevision: number | null = null;

  constructor(store: AppStore, layerRunner: LayerActions) {
    this.#store = store;
    this.#layerRunner = layerRunner;
    this.#unsubscribe = store.subscribe(() => this.#follow());
    this.#follow();
  }

  /** Runs what is not current, with all that has been typed. */
  run(): void {
    this.#request(getFlushedState(this.#store));
  }

  cancel(): void {
    this.#store.dispatch(executionCancelled());
  }

  /** Ends for good; the outputs that are there stay. */
  dispose(): void {
    this.cancel();
    this.#unsubscribe();
    this.#layerRunner.dispose();
  }

  #follow(): void {
    const state = this.#store.getState();
    const { status, executionRevision, executionInputRevision } = state.textPipeline;
    if (executionRevision === null) this.#abort();
    if (status === "queued") void this.#start();
    const revision = state.settings.autoRunTextPipeline ? executionInputRevision : null;
    if (revision === this.#followedRevision) return;
    this.#followedRevision = revision;
    if (revision !== null && status !== "queued" && status !== "running") this.#request(state);
  }

  #request(state: RootState): void {
    const isEmpty = state.textPipeline.layers.length === 0;
    if (isEmpty || selectRunnableLayerCount(state) > 0) this.#store.dispatch(runRequested());
  }

  async #start(): Promise<void> {
    this.#abort();
    const run = new AbortController();
    this.#run = run;
    const lastReport = await runPipeline(this.#store, this.#layerRunner, run.signal);
    if (!lastReport || run.signal.aborted) return;
    // The report ends the run in the store; it is not to be taken for one that was overtaken.
    this.#run = null;
    this.#store.dispatch(lastReport);
  }

  #abort(): void {
    if (!this.#run) return;
    this.#run.abort();
    this.#run = null;
    this.#layerRunner.stop();
  }
}
