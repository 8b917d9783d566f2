import { configureStore } from "@reduxjs/toolkit";
import type { PipelineLayer } from "@sievelab/schemas";
import { expect, test } from "vitest";
import { appReducer, createStoreListeners, settingsUpdated } from "../../store/index.ts";
import {
  initialInputChanged,
  layerDisabledChanged,
  layerSettingsChanged,
  pipelineLayersReplaced,
  pipelineOutputs,
} from "../../store/pipeline/index.ts";
import { applyLayer } from "../operations/apply-layer.ts";
import { measureText } from "../operations/text-lines.ts";
import type { LayerRunner } from "./layer-runner.ts";
import { PipelineRunner } from "./pipeline-runner.ts";

const common = { name: null, disabled: false, type: "text" } as const;
const layers: PipelineLayer[] = [
  { ...common, key: "trim", operation: "trim-lines", settings: {} },
  { ...common, key: "unique", operation: "unique-lines", settings: {} },
  { ...common, key: "case", operation: "case-transform", settings: { case: "uppercase" } },
  { ...common, key: "sort", operation: "sort-lines", settings: { direction: "ascending" } },
];
/** A layer that cannot run before it has a pattern. */
const missing: PipelineLayer = {
  ...common,
  type: "regex",
  key: "missing",
  operation: "filter-lines",
  settings: { mode: "keep" },
  regex: "",
  flags: "",
  delimiter: "/",
  flavor: "pcre2",
};

/** A page with this pipeline, which runs in the place where its workers would be. */
function openPipeline(input: string, ...pipeline: PipelineLayer[]) {
  const store = configureStore({
    reducer: appReducer,
    // The listeners go in front of the default middleware, so they see an action before the
    // default checks do.
    middleware: (defaults) => defaults().prepend(createStoreListeners().middleware),
  });
  const { dispatch, getState } = store;
  const log: string[] = [];
  const layerRunner: Pick<LayerRunner, "run" | "stop" | "dispose"> = {
    async run(text, layer, { signal }) {
      log.push(layer.key);
      // Makes every layer take at least one task, which leaves a gap in which a test can edit or
      // cancel during a run.
      await nextTask();
      if (signal.aborted || typeof text !== "string") return { status: "aborted" };
      // This one input acts as a text that exceeds the time limit, so that no test has to wait for
      // it.
      if (text === "too long") {
        return { status: "error", error: { type: "text-error", message: "Execution timed out" } };
      }
      // No engine is needed: the only regex layer here has an empty pattern and is not meant to
      // get this far.
      const { output, effect } = applyLayer(text, layer, null);
      return { status: "success", data: { output, effect, metrics: measureText(output), time: 1 } };
    },
    stop: () => log.push("stop"),
    dispose() {},
  };
  dispatch(initialInputChanged(input));
  dispatch(pipelineLayersReplaced(pipeline));
  return {
    dispatch,
    runner: new PipelineRunner(store, layerRunner),
    /** Waits until nothing runs; gives what ran, how the pipeline and its layers stand, and their outputs. */
    async settle() {
      // Waits once before the first look, since a change that was just dispatched may not have
      // been queued yet.
      do await nextTask();
      while (["queued", "running"].includes(getState().textPipeline.status));
      const { status, results, layers } = getState().textPipeline;
      // Taking the entries out of the log empties it, so each call reports only what ran since the
      // one before.
      return {
        ran: log.splice(0).join(" "),
        status,
        layers: layers.map(({ key }) => results[key]!.status).join(" "),
        outputs: layers.map(({ key }) => pipelineOutputs.get(results[key]!.outputKey ?? "")),
      };
    },
    getMetrics: () => getState().textPipeline.inputMetrics,
  };
}

const nextTask = () => new Promise((resolve) => setTimeout(resolve));

test("an edit runs only what follows it", async () => {
  const { dispatch, settle } = openPipeline(" b\na\nb\n", ...layers);
  // Trimming removes the space, so the two "b" lines become equal and one is dropped. Then come
  // capitals and sorting, each working on the output before it.
  expect(await settle()).toEqual({
    ran: "trim unique case sort",
    status: "success",
    layers: "success success success success",
    outputs: ["b\na\nb\n", "b\na\n", "B\nA\n", "A\nB\n"],
  });
  dispatch(layerSettingsChanged({ layerKey: "case", settings: { case: "lowercase" } }));
  // Trimming and dropping duplicates keep their results. The text is already in lower case, so
  // this layer changes nothing and shares the output before it: four layers, three texts.
  expect(await settle()).toMatchObject({
    ran: "case sort",
    outputs: ["b\na\nb\n", "b\na\n", "b\na\n", "a\nb\n"],
  });
  // What nothing has changed is kept only once.
  expect(pipelineOutputs.size).toBe(3);
  dispatch(layerDisabledChanged({ layerKey: "trim", disabled: true }));
  // A disabled layer passes its input on. With the space back, " b" and "b" differ, so no
  // duplicate is found, and a space sorts before letters: all four outputs equal the input.
  expect(await settle()).toMatchObject({
    ran: "unique case sort",
    layers: "disabled success success success",
    outputs: [" b\na\nb\n", " b\na\nb\n", " b\na\nb\n", " b\na\nb\n"],
  });
});

test("an edit in the middle of a run overtakes it", async () => {
  const { dispatch, settle } = openPipeline("b\na", ...layers);
  await nextTask();
  await nextTask();
  dispatch(initialInputChanged("d\nc"));
  const { ran, outputs } = await settle();
  // How far the first run gets in two tasks may vary by one layer, so both are accepted. What
  // matters is the stop, and that all four layers then start over with the new input.
  expect(ran).toMatch(/^trim unique( case)? stop trim unique case sort$/);
  expect(outputs.at(-1)).toBe("C\nD\n");
});

test("a cancelled run goes on from the layer where it stopped", async () => {
  const { runner, settle } = openPipeline("b\na", ...layers);
  await nextTask();
  runner.cancel();
  // The second layer had started but not finished, so it is logged and yet counts as not run. Only
  // the first keeps its result, and the next run begins with the second.
  expect(await settle()).toMatchObject({
    ran: "trim unique stop",
    status: "cancelled",
    layers: "success not-run not-run not-run",
  });
  runner.run();
  expect(await settle()).toMatchObject({ ran: "unique case sort", status: "success" });
});

test("runs up to the first layer that cannot run, and stops at a failure", async () => {
  const [trim, unique, ...rest] = layers as [PipelineLayer, PipelineLayer, ...PipelineLayer[]];
  const { dispatch, runner, settle, getMetrics } = openPipeline("a", trim, missing, unique);
  // The layer after the one without a pattern is not tried either, as it would have no input.
  expect(await settle()).toMatchObject({
    ran: "trim",
    status: "not-run",
    layers: "success not-run not-run",
  });
  dispatch(pipelineLayersReplaced([missing, ...rest]));
  expect(await settle()).toMatchObject({ ran: "", status: "not-run" });

  dispatch(pipelineLayersReplaced([trim, unique]));
  dispatch(initialInputChanged("too long"));
  // The failed layer carries the error, and the one behind it is blocked instead of merely not
  // run.
  expect(await settle()).toMatchObject({ status: "error", layers: "error blocked" });
  dispatch(settingsUpdated({ maxExecutionTime: 3000 }));
  // A new time limit is reason enough to try the failed layer again. It fails once more, so the
  // second one is still not reached.
  expect(await settle()).toMatchObject({ ran: "trim" });

  dispatch(settingsUpdated({ autoRunTextPipeline: false }));
  dispatch(initialInputChanged("a\nb"));
  dispatch(pipelineLayersReplaced([]));
  expect(await settle()).toMatchObject({ status: "not-run" });
  // With no layers there is nothing to compute, but the run still succeeds and measures the input:
  // "a", a line break and "b" are two lines and three characters.
  runner.run();
  expect(await settle()).toMatchObject({ status: "success" });
  expect(getMetrics()).toEqual({ lines: 2, characters: 3 });
});
