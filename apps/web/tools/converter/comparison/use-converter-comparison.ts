/*
 * Ties a comparison to the life of a component: it starts on mount, starts over when source, mode
 * or time limit changes, and is aborted in between. The engines outlive these restarts and are
 * disposed of when the component goes away.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { useEffect, useState } from "react";
import { createEngineRunner } from "../../../engines/index.ts";
import { useAppSelector } from "../../../store/index.ts";
import type { ConverterSource } from "../converter-source.ts";
import {
  type ConverterRow,
  createConverterRows,
  runConverterComparison,
} from "./run-converter-comparison.ts";

/** Compares the flavours, and again whenever the settings want something else. */
export function useConverterComparison(source: ConverterSource): readonly ConverterRow[] {
  const mode = useAppSelector(({ settings }) => settings.regexConversionMode);
  const timeoutMs = useAppSelector(({ settings }) => settings.maxExecutionTime);
  // Queued rows are there for the first render, before the effect has run.
  const [rows, setRows] = useState<readonly ConverterRow[]>(() => createConverterRows(source));
  const [engines] = useState(createEngines);
  // The function itself is the cleanup, which works unbound because it reads the map from its
  // closure.
  useEffect(() => engines.dispose, [engines]);
  useEffect(() => {
    const comparison = new AbortController();
    const { signal } = comparison;
    const { getEngine } = engines;
    void runConverterComparison(source, { mode, timeoutMs, signal, getEngine, onRows: setRows });
    // An aborted comparison reports no more, so its late results cannot overwrite the rows of the
    // next one.
    return () => comparison.abort();
  }, [source, mode, timeoutMs, engines]);
  return rows;
}

/** Keeps the engine of every flavour: most of the time of a comparison goes into loading them. */
function createEngines() {
  const runners = new Map<RegexFlavor, ReturnType<typeof createEngineRunner>>();
  return {
    getEngine(flavor: RegexFlavor) {
      // Made when a flavour is first asked for, then shared by later comparisons.
      const runner = runners.get(flavor) ?? createEngineRunner();
      runners.set(flavor, runner);
      return runner;
    },
    dispose() {
      for (const runner of runners.values()) runner.dispose();
    },
  };
}
