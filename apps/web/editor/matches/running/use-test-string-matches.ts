import type { EditorView } from "@codemirror/view";
import type { TestString } from "@sievelab/schemas";
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import { loadEngineAhead } from "../../../engines/index.ts";
import { firstView } from "../../../page/index.ts";
import {
  type RegexParseSummary,
  selectEnabledTestStrings,
  selectSelectedTestString,
  useActiveRegexEditor,
  useAppSelector,
} from "../../../store/index.ts";
import {
  canRun,
  createMatchRunConfiguration,
  getTestStringText,
  idleOrErrorMatch,
  isSameMatchInput,
  type MatchQueueEntry,
  type MatchRunConfiguration,
  pendingTestStringMatch,
  type TestStringMatch,
} from "./test-string-match.ts";
import { TestStringMatchQueue } from "./test-string-match-queue.ts";
import { usePublishedMatch } from "./use-published-match.ts";

/** An outcome with what it came from. */
interface StoredMatch {
  input: MatchQueueEntry;
  match: TestStringMatch;
}

export interface TestStringMatches {
  /** Of the selected test string. */
  activeMatch: TestStringMatch;
  /** Of every enabled test string, by key. */
  matches: ReadonlyMap<string, TestStringMatch>;
  /** The selected test string's text with all that was typed; the store follows later. */
  text: string;
  selectedKey: string;
  /** Takes what the user typed. */
  setText: (text: string) => void;
  /** Shows the selected test string, once it is there. */
  view: EditorView | null;
  setView: (view: EditorView) => void;
}

const idle = idleOrErrorMatch(null);

/** Runs the pattern over the test strings, again after every change, and publishes the outcome. */
export function useTestStringMatches(regexData: RegexParseSummary): TestStringMatches {
  const configuration = useMatchRunConfiguration(regexData);
  const selected = useAppSelector(selectSelectedTestString);
  const [text, setText] = useLiveText(selected);
  const enabled = useAppSelector(selectEnabledTestStrings);
  const testStrings = useMemo(
    () =>
      enabled.map((testString) =>
        testString.key === selected.key && getTestStringText(testString) !== text
          ? { ...testString, value: text }
          : testString,
      ),
    [enabled, selected.key, text],
  );

  const [view, setView] = useState<EditorView | null>(null);
  const stored = useMatchQueue(testStrings, configuration, selected.key, view);
  const matches = useMemo(
    () =>
      new Map(
        testStrings.map((testString) => [
          testString.key,
          // The selected one goes before all others.
          getPresentMatch(
            testString,
            configuration,
            stored.get(testString.key),
            testString.key === selected.key ? "running" : "queued",
          ),
        ]),
      ),
    [testStrings, configuration, stored, selected.key],
  );
  // After the first view, so that the first letter of a pattern finds its engine ready.
  const { flavor } = configuration;
  useEffect(() => void firstView.then(() => loadEngineAhead(flavor)), [flavor]);
  const activeMatch = matches.get(selected.key) ?? idle;
  usePublishedMatch(activeMatch, selected.key);
  return { activeMatch, matches, text, selectedKey: selected.key, setText, view, setView };
}

function useMatchRunConfiguration(regexData: RegexParseSummary): MatchRunConfiguration {
  const maxExecutionTime = useAppSelector(({ settings }) => settings.maxExecutionTime);
  const calculateRegexSteps = useAppSelector(({ settings }) => settings.calculateRegexSteps);
  return useMemo(
    () => createMatchRunConfiguration(regexData, { maxExecutionTime, calculateRegexSteps }),
    [regexData, maxExecutionTime, calculateRegexSteps],
  );
}

/** What is typed into a test string, until the store has another text or another one is selected. */
function useLiveText(selected: TestString): [string, (text: string) => void] {
  const { schedule } = useActiveRegexEditor();
  const [live, setLive] = useState({ selected, text: getTestStringText(selected) });
  const isStale = live.selected.key !== selected.key || live.selected.value !== selected.value;
  const current = isStale ? { selected, text: getTestStringText(selected) } : live;
  if (isStale) setLive(current);
  const setText = useCallback(
    (text: string) => {
      setLive((last) => ({ ...last, text }));
      schedule({ input: { value: text } });
    },
    [schedule],
  );
  return [current.text, setText];
}

function useMatchQueue(
  testStrings: readonly TestString[],
  configuration: MatchRunConfiguration,
  selectedKey: string,
  view: EditorView | null,
): ReadonlyMap<string, StoredMatch> {
  const [stored, setStored] = useState<ReadonlyMap<string, StoredMatch>>(() => new Map());
  const queue = useRef<TestStringMatchQueue>(null);

  useLayoutEffect(() => {
    const created = new TestStringMatchQueue((updates) =>
      setStored((last) => {
        const next = new Map(last);
        for (const { input, match } of updates) {
          if (match) next.set(input.key, { input, match });
          else next.delete(input.key);
        }
        return next;
      }),
    );
    queue.current = created;
    return () => created.dispose();
  }, []);

  // Before the page is drawn, so that a key press is on its way to the engine at once.
  useLayoutEffect(
    () => queue.current?.update(testStrings, configuration, selectedKey, view),
    [testStrings, configuration, selectedKey, view],
  );
  return stored;
}

function getPresentMatch(
  testString: TestString,
  configuration: MatchRunConfiguration,
  last: StoredMatch | undefined,
  pendingStatus: "queued" | "running",
): TestStringMatch {
  if (last && isSameMatchInput(last.input, getTestStringText(testString), configuration)) {
    return last.match;
  }
  return canRun(configuration)
    ? pendingTestStringMatch(pendingStatus)
    : idleOrErrorMatch(configuration.error);
}
