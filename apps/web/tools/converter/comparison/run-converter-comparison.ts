import type { ConversionMode } from "@sievelab/regex-converter";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { type TextKey, t } from "@sievelab/translations";
import type { EngineErrorValue, WorkerRunOutcome } from "@sievelab/worker-client";
import {
  getAllFlavorInfos,
  getRunError,
  type MatchRunData,
  type MatchRunner,
  type SubstRunner,
  type SubstWorkerResult,
} from "../../../engines/index.ts";
import { getEnabledTestStrings } from "../../../store/index.ts";
import type { ConverterSource } from "../converter-source.ts";
import { loadRegexConverter } from "../load-regex-converter.ts";
import { type ConverterConversion, summarizeConversion } from "./converter-conversion.ts";

/** What became of a run: it waits, is under way, was left out, or has ended. */
export type RunOutcome<Data> =
  | { status: "queued" | "running" | "blocked" }
  | { status: "error"; error: EngineErrorValue }
  | { status: "success"; count: number; data: Data };

/** What the converted pattern does with one test string. */
export interface ConverterRun {
  /** That of the test string. */
  key: string;
  match: RunOutcome<MatchRunData>;
  /** Null while there is no replacement to convert. */
  replacement: RunOutcome<SubstWorkerResult> | null;
}

/** What becomes of the pattern in one flavour. */
export interface ConverterRow {
  flavor: RegexFlavor;
  status: "queued" | "running" | "done";
  conversion: ConverterConversion | null;
  /** Why it ended too early. */
  error: TextKey | null;
  /** One for each enabled test string, in their order. */
  runs: readonly ConverterRun[];
}

interface ComparisonOptions {
  mode: ConversionMode;
  /** For each run, in milliseconds. */
  timeoutMs: number;
  signal: AbortSignal;
  /** Gives the runner of a flavour. */
  getEngine: (flavor: RegexFlavor) => MatchRunner & SubstRunner;
  /** Gets all rows, in the order in which flavours are listed, whenever one has changed. */
  onRows: (rows: readonly ConverterRow[]) => void;
}

/** How many flavours are compared at a time. */
const LANES = 3;

/** How often the rows tell of single runs, in milliseconds: there may be a thousand test strings. */
const REPORT_INTERVAL = 100;

/** Converts a pattern to every flavour, and runs what comes of it over the test strings. */
export async function runConverterComparison(
  source: ConverterSource,
  options: ComparisonOptions,
): Promise<void> {
  let rows: readonly ConverterRow[] = createConverterRows(source);
  options.onRows(rows);
  const setRow = (row: ConverterRow) => {
    rows = rows.map((present) => (present.flavor === row.flavor ? row : present));
    options.onRows(rows);
  };
  const waiting = rows.values();
  const work = async () => {
    for (const { flavor } of waiting) {
      // Between two conversions the page can be drawn.
      await new Promise((resolve) => setTimeout(resolve));
      if (options.signal.aborted) return;
      await compareFlavor(flavor, source, { ...options, setRow });
    }
  };
  await Promise.all(Array.from({ length: LANES }, work));
}

/** The rows before anything has begun. */
export function createConverterRows(source: ConverterSource): ConverterRow[] {
  const runs = listRuns(source, { status: "queued" });
  return getAllFlavorInfos().map(({ flavor }) => ({
    flavor,
    status: "queued",
    conversion: null,
    error: null,
    runs,
  }));
}

type Outcomes<Data> = ReadonlyMap<string, RunOutcome<Data>>;

function listRuns(
  { testStrings, replacement }: ConverterSource,
  rest: RunOutcome<never>,
  matches: Outcomes<MatchRunData> = new Map(),
  replacements: Outcomes<SubstWorkerResult> = new Map(),
): ConverterRun[] {
  return getEnabledTestStrings(testStrings).map(({ key }) => ({
    key,
    match: matches.get(key) ?? rest,
    replacement: replacement === undefined ? null : (replacements.get(key) ?? rest),
  }));
}

async function compareFlavor(
  flavor: RegexFlavor,
  source: ConverterSource,
  {
    mode,
    timeoutMs,
    signal,
    getEngine,
    setRow,
  }: ComparisonOptions & { setRow: (row: ConverterRow) => void },
): Promise<void> {
  const matches = new Map<string, RunOutcome<MatchRunData>>();
  const replacements = new Map<string, RunOutcome<SubstWorkerResult>>();
  let conversion: ConverterConversion | null = null;
  let reportedAt = 0;

  function report(status: "running" | "done", error: TextKey | null = null) {
    if (signal.aborted) return;
    reportedAt = performance.now();
    const rest: RunOutcome<never> = error
      ? { status: "error", error: t(error) }
      : { status: status === "done" ? "blocked" : status };
    const runs = listRuns(source, rest, matches, replacements);
    setRow({ flavor, status, conversion, error, runs });
  }

  async function run({ pattern, replacement }: ConverterConversion) {
    const engine = getEngine(flavor);
    const { regex, flags, delimiter = "" } = pattern.target;
    const substString = replacement?.status === "incompatible" ? undefined : replacement?.target;
    for (const { key, value } of getEnabledTestStrings(source.testStrings)) {
      const payload = { regex, flags, delimiter, testString: value ?? "" };
      const match = await engine.runMatch(payload, {
        signal,
        timeoutMs,
        workerOptions: { flavor, isDebugging: false, calculateSteps: false },
      });
      matches.set(
        key,
        toRunOutcome(match, ({ result }) => result.matchCount),
      );
      if (substString !== undefined && match.status === "success") {
        const substitution = await engine.runSubst(
          { ...payload, substString },
          { signal, timeoutMs, workerOptions: { flavor, extractionMode: source.extractionMode } },
        );
        replacements.set(
          key,
          toRunOutcome(substitution, ({ replacements: count }) => count),
        );
      }
      if (signal.aborted) return;
      if (performance.now() - reportedAt > REPORT_INTERVAL) report("running");
    }
  }

  try {
    const { convertRegex } = await loadRegexConverter();
    if (signal.aborted) return;
    const result = convertRegex({ ...source, mode }, flavor);
    conversion = summarizeConversion(result, mode);
    if (conversion.suggestExact) {
      // Often the closer conversion is the same.
      const { target } = convertRegex({ ...source, mode: "exact" }, flavor).pattern;
      conversion.suggestExact = target.regex !== result.pattern.target.regex;
    }
    if (conversion.pattern.status !== "incompatible") {
      report("running");
      await run(conversion);
    }
    report("done");
  } catch (error) {
    console.error(`Unable to compare the pattern in ${flavor}`, error);
    report(
      "done",
      conversion
        ? "The engine could not complete this run. Try reopening this dialog."
        : "Conversion failed. Try reopening this dialog.",
    );
  }
}

function toRunOutcome<Data>(
  outcome: WorkerRunOutcome<Data>,
  count: (data: Data) => number,
): RunOutcome<Data> {
  if (outcome.status === "aborted") return { status: "blocked" };
  if (outcome.status !== "success") return { status: "error", error: getRunError(outcome) };
  return { status: "success", count: count(outcome.data), data: outcome.data };
}
