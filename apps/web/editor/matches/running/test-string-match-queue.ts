import type { EditorView } from "@codemirror/view";
import type { TestString } from "@sievelab/schemas";
import type { WorkerRunOutcome } from "@sievelab/worker-client";
import {
  createMatchRunner,
  type FailedRun,
  getRunError,
  type MatchRunData,
  type MatchRunner,
} from "../../../engines/index.ts";
import type { LineReach } from "../preview/line-reach.ts";
import { LONGEST_PART } from "../preview/longest-part.ts";
import { emptyMatchGroupIndex, MatchGroupIndex } from "../results/match-group-index.ts";
import { matchLookupField } from "../results/match-lookup-field.ts";
import { startEngineWait } from "./engine-loading.ts";
import {
  canRun,
  createTestStringMatch,
  getTestStringText,
  idleOrErrorMatch,
  isSameMatchInput,
  type MatchQueueEntry,
  type MatchRunConfiguration,
  queuedMatch,
  runningMatch,
  type TestStringMatch,
} from "./test-string-match.ts";

/** How long the next frame waits for matches that may be due, in milliseconds. */
const PATIENCE = 3;
/** How long typing must pause before a long text is run whose matches can be seen, in milliseconds. */
const TYPING_PAUSE = 300;

/**
 * Runs a pattern over test strings, one at a time and the selected one first. A run that is overtaken
 * by an edit is given up; the engine still ends it, so several edits meanwhile cost one further run.
 */
export class TestStringMatchQueue {
  readonly #onResults: () => void;
  readonly #runner: MatchRunner;
  /** What each test string is or was run with last, and what came of it, by its key. */
  #entries = new Map<string, MatchQueueEntry>();
  /** Those not run yet; an entry that takes another one's place keeps it. */
  readonly #waiting = new Map<string, MatchQueueEntry>();
  #hasUnreported = false;
  #testStrings: readonly TestString[] = [];
  #configuration: MatchRunConfiguration | undefined;
  #selectedKey: string | undefined;
  #view: EditorView | null = null;
  /** The entry that is run, until an edit overtakes it. */
  #running: MatchQueueEntry | undefined;
  #overtaking = new AbortController();
  /** The last run that a frame could wait for took no longer than that. */
  #isQuick = true;
  /** What each lookup was found with. */
  readonly #sources = new WeakMap<MatchGroupIndex, MatchRunConfiguration>();
  #reach: { configuration: MatchRunConfiguration; value: LineReach | null } | undefined;
  #endPause = () => {};

  /** `onResults` hears when something was found, for several test strings at once where possible. */
  constructor(onResults: () => void, runner: MatchRunner = createMatchRunner()) {
    this.#onResults = onResults;
    this.#runner = runner;
  }

  /** How the run over a test string stands; undefined for one that is not run. */
  get(key: string): TestStringMatch | undefined {
    const entry = this.#entries.get(key);
    return entry && (entry.match ?? (key === this.#selectedKey ? runningMatch : queuedMatch));
  }

  /**
   * Takes the present state, with the editor that shows the selected test string. Lists and
   * configurations are told apart by identity. What needs no run is known right after.
   */
  update(
    testStrings: readonly TestString[],
    configuration: MatchRunConfiguration,
    selectedKey: string,
    view: EditorView | null = null,
  ): void {
    this.#view = view;
    if (testStrings !== this.#testStrings || configuration !== this.#configuration) {
      this.#testStrings = testStrings;
      this.#configuration = configuration;
      this.#replaceEntries(testStrings, configuration);
      this.#endPause();
    }
    this.#selectedKey = selectedKey;
    if (!this.#running) void this.#runAll();
  }

  /** Ends the worker; nothing is reported any more. */
  dispose(): void {
    this.#testStrings = [];
    this.#entries.clear();
    this.#waiting.clear();
    this.#hasUnreported = false;
    this.#endPause();
    this.#overtaking.abort();
    this.#runner.dispose();
  }

  #replaceEntries(testStrings: readonly TestString[], configuration: MatchRunConfiguration): void {
    const previous = this.#entries;
    this.#entries = new Map();
    for (const testString of testStrings) {
      const { key } = testString;
      const value = getTestStringText(testString);
      const present = previous.get(key);
      if (present && isSameMatchInput(present, value, configuration)) {
        this.#entries.set(key, present);
        continue;
      }
      const match = canRun(configuration) ? null : idleOrErrorMatch(configuration.error);
      const entry = { key, value, configuration, match };
      this.#entries.set(key, entry);
      if (match) this.#waiting.delete(key);
      else this.#waiting.set(key, entry);
    }
    for (const key of previous.keys()) {
      if (!this.#entries.has(key)) this.#waiting.delete(key);
    }
    if (this.#running && !this.#isPresent(this.#running)) this.#overtaking.abort();
  }

  async #runAll(): Promise<void> {
    for (let entry = this.#takeNext(); entry; entry = this.#takeNext()) {
      this.#running = entry;
      this.#overtaking = new AbortController();
      const match = await this.#run(entry);
      if (match && this.#isPresent(entry)) {
        entry.match = match;
        this.#hasUnreported = true;
        if (entry.key === this.#selectedKey) this.#report();
      }
    }
    this.#running = undefined;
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
    const { key, value, configuration } = entry;
    const isLong = value.length > LONGEST_PART;
    const isSelected = key === this.#selectedKey;
    const preview = isLong && isSelected ? await this.#preview(configuration) : null;
    if (preview?.isShown) await this.#waitForTypingPause();
    if (!this.#isPresent(entry)) return null;

    const outcome =
      preview?.failure ??
      (await this.#runEngine(value, configuration, {
        calculateSteps: configuration.calculateRegexSteps,
        isUrgent: isSelected && !isLong,
      }));
    if (!this.#isPresent(entry) || outcome.status === "aborted") return null;
    if (outcome.status === "success") {
      const lookup = new MatchGroupIndex(outcome.data.result);
      await lookup.prepare();
      this.#sources.set(lookup, configuration);
      return createTestStringMatch(outcome.data, lookup);
    }
    const match = idleOrErrorMatch(getRunError(outcome));
    // An engine that does not start will not start for the others either.
    if (outcome.status === "fatal-error") this.#failAll(match);
    return match;
  }

  async #runEngine(
    testString: string,
    { regex, flavor, flags, delimiter, maxExecutionTime }: MatchRunConfiguration,
    { calculateSteps, isUrgent }: { calculateSteps: boolean; isUrgent: boolean },
  ): Promise<WorkerRunOutcome<MatchRunData>> {
    const endEngineWait = startEngineWait();
    const outcome = await this.#runner.runMatch(
      { regex, delimiter, flags, testString },
      {
        onStart: endEngineWait,
        timeoutMs: maxExecutionTime,
        patienceMs: isUrgent && this.#isQuick ? PATIENCE : 0,
        signal: this.#overtaking.signal,
        workerOptions: { flavor, isDebugging: false, calculateSteps },
      },
    );
    endEngineWait();
    if (isUrgent && outcome.status !== "aborted") {
      this.#isQuick = outcome.status === "success" && outcome.data.time < PATIENCE;
    }
    return outcome;
  }

  /**
   * Paints the matches in view after a search of a part of the text, if that is possible. What fails
   * on a part fails on the whole text too.
   */
  async #preview(
    configuration: MatchRunConfiguration,
  ): Promise<{ isShown: boolean; failure?: FailedRun }> {
    // Few texts are so long. Without a preview, the matches come after the whole search.
    const preview = await import("../preview/show-preview.ts").catch(() => null);
    if (!preview || !this.#view) return { isShown: false };
    const failures: FailedRun[] = [];
    if (this.#reach?.configuration !== configuration) {
      this.#reach = { configuration, value: preview.getLineReach(configuration) };
    }
    const { lookup } = this.#view.state.field(matchLookupField);
    const isShown = await preview.showPreview(this.#view, {
      index: this.#sources.get(lookup) === configuration ? lookup : emptyMatchGroupIndex,
      reach: this.#reach.value,
      findMatches: async (part) => {
        if (failures.length > 0) return null;
        const outcome = await this.#runEngine(part, configuration, {
          calculateSteps: false,
          isUrgent: true,
        });
        if (outcome.status === "success") {
          return this.#configuration === configuration
            ? new MatchGroupIndex(outcome.data.result)
            : null;
        }
        if (outcome.status !== "aborted") failures.push(outcome);
        return null;
      },
    });
    return { isShown, failure: failures[0] };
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
    for (const entry of this.#entries.values()) entry.match = match;
  }

  #report(): void {
    if (!this.#hasUnreported) return;
    this.#hasUnreported = false;
    this.#onResults();
  }
}
