import type { TestString } from "@sievelab/schemas";
import {
  createMatchRunner,
  type EngineErrorCode,
  type EngineRunResult,
  type MatchRunData,
  type MatchRunner,
} from "../../../engines/index.ts";
import {
  canRun,
  getTestStringText,
  idleOrErrorMatch,
  isSameMatchInput,
  type MatchQueueEntry,
  type MatchRunConfiguration,
  type TestStringMatchUpdate,
  toTestStringMatch,
} from "./test-string-match.ts";

interface QueueListener {
  /** The selected test string is being run. */
  onStart: (entry: MatchQueueEntry) => void;
  /** Brings the outcomes of several test strings at once where it can. */
  onResults: (updates: TestStringMatchUpdate[]) => void;
}

/**
 * Runs a pattern over test strings, one at a time and the selected one first. A run that was
 * overtaken by an edit still ends, but its outcome is dropped: several edits during one run cost one
 * further run.
 */
export class TestStringMatchQueue {
  readonly #listener: QueueListener;
  readonly #runner: MatchRunner;
  readonly #disposal = new AbortController();
  /** What each test string is or was run with last, by its key. */
  #entries = new Map<string, MatchQueueEntry>();
  /** Those not run yet; an entry that takes another one's place keeps it. */
  readonly #waiting = new Map<string, MatchQueueEntry>();
  readonly #unreported = new Map<string, TestStringMatchUpdate>();
  #testStrings: readonly TestString[] = [];
  #configuration: MatchRunConfiguration | undefined;
  #selectedKey: string | undefined;
  #isRunning = false;

  constructor(listener: QueueListener, runner: MatchRunner = createMatchRunner()) {
    this.#listener = listener;
    this.#runner = runner;
  }

  /** Takes the present state; lists and configurations are told apart by identity. */
  update(
    testStrings: readonly TestString[],
    configuration: MatchRunConfiguration,
    selectedKey: string,
  ): void {
    if (testStrings !== this.#testStrings || configuration !== this.#configuration) {
      this.#testStrings = testStrings;
      this.#configuration = configuration;
      this.#replaceEntries(testStrings, configuration);
    }
    if (selectedKey !== this.#selectedKey) {
      this.#selectedKey = selectedKey;
      this.#report();
    }
    if (!this.#isRunning) void this.#runAll();
  }

  /** Ends the worker; nothing is reported any more. */
  dispose(): void {
    this.#disposal.abort();
    this.#runner.dispose();
  }

  #replaceEntries(testStrings: readonly TestString[], configuration: MatchRunConfiguration): void {
    const previous = this.#entries;
    const immediate: TestStringMatchUpdate[] = [];
    this.#entries = new Map();
    for (const testString of testStrings) {
      const { key } = testString;
      const value = getTestStringText(testString);
      const present = previous.get(key);
      if (present && isSameMatchInput(present, value, configuration)) {
        this.#entries.set(key, present);
        continue;
      }
      const entry = { key, value, configuration };
      this.#entries.set(key, entry);
      this.#unreported.delete(key);
      if (canRun(configuration)) {
        this.#waiting.set(key, entry);
      } else {
        this.#waiting.delete(key);
        immediate.push({ input: entry, match: idleOrErrorMatch(configuration.error) });
      }
    }
    for (const [key, input] of previous) {
      if (this.#entries.has(key)) continue;
      this.#waiting.delete(key);
      this.#unreported.delete(key);
      immediate.push({ input, match: null });
    }
    if (immediate.length > 0) this.#listener.onResults(immediate);
  }

  async #runAll(): Promise<void> {
    this.#isRunning = true;
    for (let entry = this.#takeNext(); entry; entry = this.#takeNext()) {
      if (entry.key === this.#selectedKey) this.#listener.onStart(entry);
      const outcome = await this.#run(entry);
      if (this.#disposal.signal.aborted) return;
      // Meanwhile the text or the pattern may have changed, or the test string may be gone.
      if (outcome.status === "aborted" || this.#entries.get(entry.key) !== entry) continue;
      if (outcome.status === "error" && outcome.errorType === "fatal") {
        // An engine that does not start will not start for the others either.
        this.#failAll(outcome.error);
        break;
      }
      const match =
        outcome.status === "success"
          ? toTestStringMatch(entry.value, outcome.data)
          : idleOrErrorMatch(outcome.error);
      this.#unreported.set(entry.key, { input: entry, match });
      if (entry.key === this.#selectedKey) this.#report();
    }
    this.#isRunning = false;
    this.#report();
  }

  #takeNext(): MatchQueueEntry | undefined {
    const selected = this.#selectedKey && this.#waiting.get(this.#selectedKey);
    const entry = selected || this.#waiting.values().next().value;
    if (entry) this.#waiting.delete(entry.key);
    return entry;
  }

  #run({ value, configuration }: MatchQueueEntry): Promise<EngineRunResult<MatchRunData>> {
    const { regex, flavor, flags, delimiter } = configuration;
    return this.#runner.runMatch(
      { regex, delimiter, flags, testString: value },
      {
        timeoutMs: configuration.maxExecutionTime,
        signal: this.#disposal.signal,
        workerOptions: {
          flavor,
          isDebugging: false,
          calculateSteps: configuration.calculateRegexSteps,
        },
      },
    );
  }

  #failAll(error: EngineErrorCode): void {
    this.#waiting.clear();
    const match = idleOrErrorMatch(error);
    for (const [key, input] of this.#entries) this.#unreported.set(key, { input, match });
  }

  #report(): void {
    if (this.#unreported.size === 0) return;
    const updates = [...this.#unreported.values()];
    this.#unreported.clear();
    this.#listener.onResults(updates);
  }
}
