import { type AppStore, getFlushedState, type RootState, watchState } from "../../store/index.ts";
import {
  executionCancelled,
  runRequested,
  selectRunnableLayerCount,
} from "../../store/pipeline/index.ts";
import type { LayerRunner } from "./layer-runner.ts";
import { runPipeline } from "./run-pipeline.ts";

type LayerActions = Pick<LayerRunner, "run" | "stop" | "dispose">;

/** The revision to be run by itself; null while the setting for it is off. */
const selectFollowedRevision = ({ settings, textPipeline }: RootState) =>
  settings.autoRunTextPipeline ? textPipeline.executionInputRevision : null;

/** Runs the pipeline of a store when told to, and by itself after every change of it. */
export class PipelineRunner {
  readonly #store: AppStore;
  readonly #layerRunner: LayerActions;
  readonly #watches: readonly (() => void)[];
  #run: AbortController | null = null;

  constructor(store: AppStore, layerRunner: LayerActions) {
    this.#store = store;
    this.#layerRunner = layerRunner;
    const follow = () => this.#follow();
    const followInput = () => this.#followInput();
    this.#watches = [
      watchState(store, ({ textPipeline }) => textPipeline, follow),
      watchState(store, selectFollowedRevision, followInput),
    ];
    follow();
    followInput();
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
    for (const stopWatching of this.#watches) stopWatching();
    this.#layerRunner.dispose();
  }

  #follow(): void {
    const { status, executionRevision } = this.#store.getState().textPipeline;
    if (executionRevision === null) this.#abort();
    if (status === "queued") void this.#start();
  }

  #followInput(): void {
    const state = this.#store.getState();
    const { status } = state.textPipeline;
    const isUnderWay = status === "queued" || status === "running";
    if (selectFollowedRevision(state) !== null && !isUnderWay) this.#request(state);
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
