import { t } from "@sievelab/translations";
import {
  type FailedRun,
  getEngineErrorMessage,
  getRunError,
  type MatchRunner,
} from "../../engines/index.ts";
import {
  type AppStore,
  createSelector,
  getFlushedState,
  type RegexParseSummary,
  type RootState,
  watchState,
} from "../../store/index.ts";
import {
  type UnitTestReport,
  unitTestingFinished,
  unitTestingStarted,
  unitTestingStatusChanged,
  unitTestsInvalidated,
} from "../../store/unit-tests/index.ts";
import { runUnitTest } from "./run-unit-test.ts";

/** How long results are gathered before the page hears of them, in milliseconds. */
const REPORT_INTERVAL = 50;

/** The pattern when tests can run against it; null while it is empty, wrong or being typed. */
export function selectUnitTestRegex({ regexEditor }: RootState): RegexParseSummary | null {
  const { hasParsed, result } = regexEditor.parserState;
  return hasParsed && result?.regex && !result.patternError ? result : null;
}

/** What decides about the tests: another record whenever they must be looked at again. */
const selectDemand = createSelector(
  [
    (state: RootState) => selectUnitTestRegex(state) !== null,
    ({ settings }: RootState) => settings.autoRunUnitTests,
    ({ unitTests }: RootState) => unitTests.invalidatedTestKeys,
    ({ unitTests }: RootState) => unitTests.tests,
  ],
  (isReady, isAutomatic, staleKeys) => ({ isReady, isAutomatic, staleKeys }),
);

/**
 * Runs the unit tests of a store, one after another: those whose results an edit made stale by itself,
 * all of them when told to.
 */
export class UnitTestRunner {
  readonly #store: AppStore;
  readonly #matchRunner: MatchRunner;
  readonly #unsubscribe: () => void;
  #run: AbortController | null = null;
  #reports: UnitTestReport[] = [];
  #reportTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(store: AppStore, matchRunner: MatchRunner) {
    this.#store = store;
    this.#matchRunner = matchRunner;
    this.#unsubscribe = watchState(store, selectDemand, () => this.#follow());
    this.#follow();
  }

  /** Runs every test, also those that are typed into at the moment. */
  runAll(): void {
    const { tests } = getFlushedState(this.#store).unitTests;
    this.#start(tests.map(({ key }) => key));
  }

  /** Ends the run; tests without a result stay without one. */
  cancel(): void {
    this.#abort();
    this.#store.dispatch(unitTestingFinished());
  }

  /** Ends for good. What has not run will run when there is a runner again. */
  dispose(): void {
    this.#unsubscribe();
    this.#postpone();
    this.#matchRunner.dispose();
  }

  #follow(): void {
    const { isReady, isAutomatic, staleKeys } = selectDemand(this.#store.getState());
    const isStale = staleKeys.length > 0;
    if (!isReady || (isStale && !isAutomatic)) this.#postpone();
    else if (isStale) this.#start(staleKeys);
  }

  /** Ends the run, and leaves the rest of it for later. */
  #postpone(): void {
    if (!this.#run) return;
    const { runningTestKeys } = this.#store.getState().unitTests;
    this.cancel();
    this.#store.dispatch(unitTestsInvalidated(runningTestKeys));
  }

  /** Runs these tests, and those that the run before did not get to. */
  async #start(testKeys: readonly string[]): Promise<void> {
    const state = this.#store.getState();
    const { unitTests, settings } = state;
    const regex = selectUnitTestRegex(state);
    if (!regex) return;
    const keys = new Set([...testKeys, ...unitTests.runningTestKeys]);
    const tests = unitTests.tests.filter(({ key }) => keys.has(key));
    if (tests.length === 0) return;

    this.#abort();
    const run = new AbortController();
    this.#run = run;
    this.#store.dispatch(unitTestingStarted(tests.map(({ key }) => key)));
    const options = { signal: run.signal, timeoutMs: settings.maxExecutionTime };
    for (const [index, test] of tests.entries()) {
      const outcome = await runUnitTest(test, regex, this.#matchRunner, options);
      if (run.signal.aborted || outcome.status === "aborted") return;
      if (outcome.status === "success") {
        this.#report({ key: test.key, ...outcome.data });
        continue;
      }
      const error = describeFailure(outcome);
      this.#report({ key: test.key, error });
      if (outcome.status === "fatal-error" && outcome.phase === "init") {
        // An engine that does not start will not start for the others either.
        for (const { key } of tests.slice(index + 1)) this.#report({ key, error });
        break;
      }
    }
    this.#sendReports();
    this.#run = null;
    this.#store.dispatch(unitTestingFinished());
  }

  #report(report: UnitTestReport): void {
    this.#reports.push(report);
    this.#reportTimer ??= setTimeout(() => this.#sendReports(), REPORT_INTERVAL);
  }

  #sendReports(): void {
    const reports = this.#takeReports();
    if (reports.length > 0) this.#store.dispatch(unitTestingStatusChanged(reports));
  }

  #takeReports(): UnitTestReport[] {
    clearTimeout(this.#reportTimer);
    this.#reportTimer = undefined;
    return this.#reports.splice(0);
  }

  #abort(): void {
    this.#run?.abort();
    this.#run = null;
    this.#takeReports();
  }
}

/** Names what went wrong in the engine. Its numbers tell nobody anything, so their meaning is given. */
function describeFailure(run: FailedRun): string {
  const error = getRunError(run);
  const text = typeof error === "number" ? getEngineErrorMessage(error) : error;
  return t("Internal engine error: {1}", text);
}
