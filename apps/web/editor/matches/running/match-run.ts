import type { EditorView } from "@codemirror/view";
import type { TestString } from "@sievelab/schemas";
import { createPageValue } from "../../../page/index.ts";
import { type RegexParseSummary, type Settings, shallowEqual } from "../../../store/index.ts";
import { showMatches } from "../results/match-lookup-field.ts";
import {
  createMatchRunConfiguration,
  getTestStringText,
  idleMatch,
  type MatchRunConfiguration,
  type TestStringMatch,
  type TestStringRun,
} from "./test-string-match.ts";
import { TestStringMatchQueue } from "./test-string-match-queue.ts";

/** What the store says of the test strings; what was typed last may not have come there yet. */
interface StoredTestStrings {
  enabled: readonly TestString[];
  selected: TestString;
  settings: Pick<Settings, "maxExecutionTime" | "calculateRegexSteps">;
}

/**
 * The run of the pattern over the test strings, as all of them stand in their editors: the one source
 * for whoever shows something of it. The text's editor has its matches within the frame of a letter.
 * Everybody else hears of a change in a task after it. So no key press waits for them, and none of
 * them draws the page again while it is being drawn.
 */
export class MatchRun {
  /** Over the selected test string; null before the first run. */
  readonly selected = createPageValue<TestStringRun | null>(null);
  /** Over every test string that is not switched off, by its key. */
  readonly matches = createPageValue<ReadonlyMap<string, TestStringMatch>>(new Map());

  readonly #queue = new TestStringMatchQueue(() => {
    this.#showFound();
    this.#tellLater();
  });
  #stored: StoredTestStrings | null = null;
  #regexData: RegexParseSummary | null = null;
  #configuration: MatchRunConfiguration | null = null;
  /** Of the selected test string, with all that was typed. */
  #text = "";
  #view: EditorView | null = null;
  #telling: ReturnType<typeof setTimeout> | undefined;

  /** Takes the present state of the store, and the editor that shows the selected test string. */
  readonly update = (stored: StoredTestStrings, view: EditorView | null): void => {
    const { key, value } = stored.selected;
    const last = this.#stored?.selected;
    if (last?.key !== key || last.value !== value) this.#text = getTestStringText(stored.selected);
    const hasOtherSettings = stored.settings !== this.#stored?.settings;
    this.#stored = stored;
    this.#view = view;
    if (hasOtherSettings) this.#configure();
    this.#run();
  };

  /** Takes what was typed into the selected test string. */
  readonly setText = (text: string): void => {
    this.#text = text;
    this.#run();
  };

  /** Takes the parse of what was typed into the pattern. */
  readonly setPattern = (regexData: RegexParseSummary): void => {
    this.#regexData = regexData;
    this.#configure();
    this.#run();
  };

  /** Ends the engine, until there are test strings again. */
  readonly stop = (): void => {
    this.#stored = null;
    clearTimeout(this.#telling);
    this.#telling = undefined;
    this.#queue.dispose();
  };

  /** Not with every text: the queue tells by the very record what matches were found with. */
  #configure(): void {
    if (!this.#stored || !this.#regexData) return;
    this.#configuration = createMatchRunConfiguration(this.#regexData, this.#stored.settings);
  }

  #run(): void {
    if (!this.#stored || !this.#configuration) return;
    const { enabled, selected } = this.#stored;
    const testStrings = enabled.map((testString) =>
      testString.key === selected.key ? { ...testString, value: this.#text } : testString,
    );
    this.#queue.update(testStrings, this.#configuration, selected.key, this.#view);
    // An editor that tells of its text is still busy with it.
    queueMicrotask(() => this.#showFound());
    this.#tellLater();
  }

  /** Leaves the last matches in the editor for as long as the next may come within the same frame. */
  #showFound(): void {
    const lookup = this.#getSelectedMatch()?.lookup;
    if (lookup && this.#view) showMatches(this.#view, lookup);
  }

  #tellLater(): void {
    this.#telling ??= setTimeout(() => {
      this.#telling = undefined;
      this.#tell();
    });
  }

  #tell(): void {
    const match = this.#getSelectedMatch();
    if (!this.#stored || !this.#regexData || !match) return;
    const { enabled, selected } = this.#stored;
    if (this.#view) showMatches(this.#view, match.lookup);
    const run: TestStringRun = {
      testStringKey: selected.key,
      text: this.#text,
      regexData: this.#regexData,
      match,
    };
    if (!shallowEqual(this.selected.get(), run)) this.selected.set(run);
    this.matches.set(new Map(enabled.map(({ key }) => [key, this.#queue.get(key) ?? idleMatch])));
  }

  #getSelectedMatch(): TestStringMatch | null {
    return this.#stored && (this.#queue.get(this.#stored.selected.key) ?? idleMatch);
  }
}
