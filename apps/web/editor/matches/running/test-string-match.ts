import type { TestString } from "@sievelab/schemas";
import type { EngineErrorValue } from "@sievelab/worker-client";
import { EngineErrorCode, type MatchRunData } from "../../../engines/index.ts";
import type { MatchRunState } from "../../../page/index.ts";
import type { RegexParseSummary, Settings } from "../../../store/index.ts";
import { emptyMatchGroupIndex, type MatchGroupIndex } from "../results/match-group-index.ts";

/** All that decides what a run over a text finds. */
export interface MatchRunConfiguration
  extends Pick<RegexParseSummary, "regex" | "flavor" | "flags" | "delimiter">,
    Pick<Settings, "maxExecutionTime" | "calculateRegexSteps"> {
  /** A pattern with errors is not run. */
  error: typeof EngineErrorCode.PATTERN_ERROR | null;
}

/** One text with a configuration to run over it. A run is recognised by this very object. */
export interface MatchQueueEntry {
  /** The key of the test string. */
  key: string;
  value: string;
  configuration: MatchRunConfiguration;
  /** What came of it; null until then. */
  match: TestStringMatch | null;
}

/** How the run over one test string stands, and what it found. */
export interface TestStringMatch extends Omit<MatchRunState, "status"> {
  status: MatchRunState["status"] | "queued";
  /** Null while the run is awaited. */
  lookup: MatchGroupIndex | null;
}

/** The run over the selected test string, with what it is run over: as both stand in their editors. */
export interface TestStringRun {
  testStringKey: string;
  text: string;
  regexData: RegexParseSummary;
  match: TestStringMatch;
}

const noResult = { result: null, error: null, steps: null, time: null };

export const idleMatch: TestStringMatch = {
  ...noResult,
  status: "idle",
  lookup: emptyMatchGroupIndex,
};

export function createMatchRunConfiguration(
  { regex, flavor, flags, delimiter, patternError }: RegexParseSummary,
  {
    maxExecutionTime,
    calculateRegexSteps,
  }: Pick<Settings, "maxExecutionTime" | "calculateRegexSteps">,
): MatchRunConfiguration {
  const error = patternError ? EngineErrorCode.PATTERN_ERROR : null;
  return { regex, flavor, flags, delimiter, error, maxExecutionTime, calculateRegexSteps };
}

/** Whether there is anything to run. */
export function canRun({ regex, error }: MatchRunConfiguration): boolean {
  return regex !== "" && error === null;
}

/** The text of a test string; one that nobody has typed into has none. */
export function getTestStringText({ value }: Pick<TestString, "value">): string {
  return value ?? "";
}

/** Whether an entry's outcome holds for this text and configuration too. */
export function isSameMatchInput(
  entry: MatchQueueEntry,
  value: string,
  configuration: MatchRunConfiguration,
): boolean {
  const { configuration: own } = entry;
  if (entry.value !== value) return false;
  return (
    own === configuration ||
    (own.regex === configuration.regex &&
      own.error === configuration.error &&
      own.flavor === configuration.flavor &&
      own.flags === configuration.flags &&
      own.delimiter === configuration.delimiter &&
      own.maxExecutionTime === configuration.maxExecutionTime &&
      own.calculateRegexSteps === configuration.calculateRegexSteps)
  );
}

/** What a run found, ready to be shown. The list, the text and its tooltips share the groups. */
export function createTestStringMatch(
  { result, steps, time }: MatchRunData,
  lookup: MatchGroupIndex,
): TestStringMatch {
  return { status: "success", result, lookup, error: null, steps, time };
}

export function idleOrErrorMatch(error: EngineErrorValue | null): TestStringMatch {
  return error === null ? idleMatch : { ...idleMatch, status: "error", error };
}

export const queuedMatch: TestStringMatch = { ...noResult, status: "queued", lookup: null };
export const runningMatch: TestStringMatch = { ...noResult, status: "running", lookup: null };
