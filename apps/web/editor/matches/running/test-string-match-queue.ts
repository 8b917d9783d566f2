import type { TestString } from "@sievelab/schemas";
import {
  createMatchRunner,
  type EngineRunResult,
  type MatchRunData,
  type MatchRunner,
} from "../../../engines/index.ts";
import { getLineReach } from "../preview/line-reach.ts";
import type { KnownMatches } from "../preview/match-preview.ts";
import type { MatchGroupIndex } from "../results/match-group-index.ts";
import { startEngineWait } from "./engine-loading.ts";
import {
  canRun,
  createMatchResult,
  getTestStringText,
  idleOrErrorMatch,
  isSameMatchInput,
  type MatchQueueEntry,
  type MatchRunConfiguration,
  type TestStringMatch,
  type TestStringMatchUpdate,
  toTestStringMatch,
} from "./test-string-match.ts";
import { waitForPaint } from "./wait-for-paint.ts";

/** In UTF-16 code units. */
const LONG_TEXT = 100_000;
/** How long typing must pause before a long text is run whose matches can be seen, in milliseconds. */
const TYPING_PAUSE = 300;

/** Hears of outcomes, of several test strings at once where that is possible. */
type ResultListener = (updates: TestStringMatchUpdate[]) => void;

/**
 * Runs a pattern over test strings, one at a time and the selected one first. A run that was
 * overtaken by an edit still ends, but its outcome is dropped: several edits during one run cost one
 * further run.
 */
export class TestStringMatchQueue {
  readonly #onResults: ResultListener;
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
  #isPreviewed = false;
  #endPause = () => {};

  constructor(onResults: ResultListener, runner: MatchRunner = createMatchRunner()) {
    this.#onResults = onResults;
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
      this.#endPause();
    }
    if (selectedKey !== this.#selectedKey) {
      this.#selectedKey = selectedKey;
      this.#report();
    }
    if (!this.#isRunning) void this.#runAll();
  }

  /** Ends the worker; nothing is reported any more. */
  dispose(): void {
    this.#entries.clear();
    this.#waiting.clear();
    this.#unreported.clear();
    this.#endPause();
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
    if (immediate.length > 0) this.#onResults(immediate);
  }

  async #runAll(): Promise<void> {
    this.#isRunning = true;
    for (let entry = this.#takeNext(); entry; entry = this.#takeNext()) {
      const match = await this.#run(entry);
      if (match && this.#isPresent(entry)) {
        this.#unreported.set(entry.key, { input: entry, match });
        if (entry.key === this.#selectedKey) this.#report();
      }
    }
    this.#isRunning = false;
    this.#report();
  }

  /** Whether the text and the pattern are still those of the entry, and the test string is there. */
  #isPresent(entry: MatchQueueEntry): boolean {
    return this.#entries.get(entry.key) === entry;
  }

  #takeNext(): MatchQueueEntry | undefined {
    const selected = this.#selectedKey && this.#waiting.get(this.#selectedKey);
    const entry = selected || this.#waiting.values().next().value;
    if (entry) this.#waiting.delete(entry.key);
    return entry;
  }

  async #run(entry: MatchQueueEntry): Promise<TestStringMatch | null> {
    const { value, configuration } = entry;
    const isLong = value.length > LONG_TEXT;
    if (isLong) {
      // To hand it to the worker takes a while; what was typed is shown before that.
      this.#isPreviewed = false;
      await waitForPaint();
      if (this.#isPreviewed && this.#isPresent(entry)) await this.#waitForTypingPause();
      if (!this.#isPresent(entry)) return null;
    }
    const endEngineWait = startEngineWait();
    const outcome = await this.#runEngine(value, configuration, {
      onStart: endEngineWait,
      calculateSteps: configuration.calculateRegexSteps,
    });
    endEngineWait();
    if (!this.#isPresent(entry)) return null;
    if (outcome.status === "aborted") {
      // The search for a preview took its place.
      this.#waiting.set(entry.key, entry);
      return null;
    }
    if (outcome.status === "success") {
      const { result, lookup } = createMatchResult(value, outcome.data);
      await lookup.prepare();
      const known = isLong ? this.#createKnownMatches(lookup, configuration) : undefined;
      return toTestStringMatch(result, { lookup, isPending: false, known }, outcome.data);
    }
    const match = idleOrErrorMatch(outcome.error);
    // An engine that does not start will not start for the others either.
    if (outcome.errorType === "fatal") this.#failAll(match);
    return match;
  }

  #runEngine(
    testString: string,
    { regex, flavor, flags, delimiter, maxExecutionTime }: MatchRunConfiguration,
    { onStart, calculateSteps }: { onStart?: () => void; calculateSteps: boolean },
  ): Promise<EngineRunResult<MatchRunData>> {
    return this.#runner.runMatch(
      { regex, delimiter, flags, testString },
      {
        onStart,
        timeoutMs: maxExecutionTime,
        signal: this.#disposal.signal,
        workerOptions: { flavor, isDebugging: false, calculateSteps },
      },
    );
  }

  #createKnownMatches(index: MatchGroupIndex, configuration: MatchRunConfiguration): KnownMatches {
    return {
      index,
      reach: getLineReach(configuration),
      findMatches: async (part) => {
        if (this.#configuration !== configuration) return null;
        const outcome = await this.#runEngine(part, configuration, { calculateSteps: false });
        return outcome.status === "success" ? createMatchResult(part, outcome.data).lookup : null;
      },
      onPreview: () => {
        this.#isPreviewed = true;
      },
    };
  }

  /** Ends early when there is something else to run. */
  #waitForTypingPause(): Promise<void> {
    return new Promise((resolve) => {
      const timer = setTimeout(resolve, TYPING_PAUSE);
      this.#endPause = () => {
        clearTimeout(timer);
        resolve();
      };
    });
  }

  #failAll(match: TestStringMatch): void {
    this.#waiting.clear();
    for (const [key, input] of this.#entries) this.#unreported.set(key, { input, match });
  }

  #report(): void {
    if (this.#unreported.size === 0) return;
    const updates = [...this.#unreported.values()];
    this.#unreported.clear();
    this.#onResults(updates);
  }
}
