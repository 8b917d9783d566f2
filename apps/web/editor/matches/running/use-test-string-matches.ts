import type { EditorView } from "@codemirror/view";
import type { TestString } from "@sievelab/schemas";
import { useCallback, useEffect, useLayoutEffect, useState } from "react";
import { loadEngineAhead } from "../../../engines/index.ts";
import { firstView } from "../../../page/index.ts";
import {
  selectEnabledTestStrings,
  selectSelectedTestString,
  useActiveRegexEditor,
  useAppSelector,
} from "../../../store/index.ts";
import type { MatchRun } from "./match-run.ts";
import { publishMatch } from "./publish-match.ts";

interface SelectedTestString {
  /** As the store has it; what is typed comes there later. */
  selected: TestString;
  /** Takes what the user typed. */
  setText: (text: string) => void;
  /** Shows the selected test string, once it is there. */
  view: EditorView | null;
  setView: (view: EditorView) => void;
}

/** Runs the pattern over the test strings of the store and what is typed, and publishes the outcome. */
export function useTestStringMatches(run: MatchRun): SelectedTestString {
  const selected = useAppSelector(selectSelectedTestString);
  const enabled = useAppSelector(selectEnabledTestStrings);
  const settings = useAppSelector((state) => state.settings);
  const flavor = useAppSelector(({ regexEditor }) => regexEditor.flavor);
  const [view, setView] = useState<EditorView | null>(null);

  // After the first view, so that the first letter of a pattern finds its engine ready.
  useEffect(() => void firstView.then(() => loadEngineAhead(flavor)), [flavor]);
  useEffect(() => publishMatch(run), [run]);
  useLayoutEffect(() => run.stop, [run]);
  // The editor within has the text by now: its effects come first.
  useLayoutEffect(
    () => run.update({ enabled, selected, settings }, view),
    [run, enabled, selected, settings, view],
  );

  const { schedule } = useActiveRegexEditor();
  const setText = useCallback(
    (text: string) => {
      run.setText(text);
      schedule({ input: { value: text } });
    },
    [run, schedule],
  );
  return { selected, setText, view, setView };
}
