import type { UnknownAction } from "@reduxjs/toolkit";
import type { RegexLayerEdits } from "../pipeline/layer-edits.ts";
import { layerEditsPublished, layerParsingStarted } from "../pipeline/pipeline-slice.ts";
import { type QuizTaskEntry, quizLatestEntryModified } from "../quiz/quiz-slice.ts";
import {
  extractionStringChanged,
  regexDelimiterChanged,
  regexFlagsChanged,
  regexFlavorChanged,
  regexParsed,
  regexParsingStarted,
  regexStringChanged,
  substStringChanged,
  testStringChanged,
} from "../regex-editor/regex-editor-slice.ts";
import type { AppStore } from "../root-state.ts";
import { type RegexSource, selectRegexSourceData } from "./regex-source.ts";

/** A change of the active pattern and its texts; what is absent stays as it is. */
export interface RegexSourceEdit extends RegexLayerEdits {
  /** A test string, the selected one without a key. Only the regex editor has them. */
  input?: { key?: string; value: string };
  /** Only the regex editor has one beside the substitution. */
  extraction?: string;
}

type EditStore = Pick<AppStore, "getState" | "dispatch">;

/** Writes an edit at once; one for a source that is gone is dropped. */
export function writeRegexSourceEdit(
  { getState, dispatch }: EditStore,
  source: RegexSource,
  edit: RegexSourceEdit,
): void {
  const present = selectRegexSourceData(getState(), source);
  if (!present) return;
  if (source.kind === "quiz") {
    dispatch(quizLatestEntryModified({ taskNumber: source.taskNumber, ...pickAnswer(edit) }));
    return;
  }
  if (source.kind === "pipeline-layer") {
    const { input: _, extraction: __, ...edits } = edit;
    dispatch(layerEditsPublished({ layerKey: source.layerKey, ...edits }));
    return;
  }
  const { flavor, flags, delimiter, regex, input, substitution, extraction, regexResult } = edit;
  const write = <Value>(value: Value | undefined, action: (value: Value) => UnknownAction) => {
    if (value !== undefined) dispatch(action(value));
  };
  // A new flavour resets flags and delimiter, so those of the edit come after it.
  if (flavor !== present.flavor) write(flavor, regexFlavorChanged);
  write(flags, regexFlagsChanged);
  write(delimiter, regexDelimiterChanged);
  write(input, ({ key, value }) => testStringChanged({ testStringKey: key, value }));
  write(substitution, substStringChanged);
  write(extraction, extractionStringChanged);
  // A parse brings its pattern along: nobody sees the one without the other.
  if (regex !== regexResult?.regex) write(regex, regexStringChanged);
  write(regexResult, regexParsed);
}

/** What an edit changes of an answer in the quiz. */
function pickAnswer({ regex, flags, delimiter, substitution }: RegexSourceEdit): QuizTaskEntry {
  const fields = Object.entries({ regex, flags, delimiter, substitution });
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined));
}

/** Collects what is typed into one source, to write it together. */
interface PendingEdit {
  /** Takes an edit in; tells whether it has to be written later. */
  add(edit: RegexSourceEdit): boolean;
  write(): void;
}

/** Begins to collect for a source; without one, nothing is taken in. */
export function createPendingEdit(store: EditStore, source: RegexSource | null): PendingEdit {
  let pending: RegexSourceEdit | null = null;

  const write = () => {
    const edit = pending;
    pending = null;
    if (edit && source) writeRegexSourceEdit(store, source, edit);
  };

  /** Every tool is drawn anew by this, so the letter is painted first. */
  const markParsing = () => {
    if (!pending?.regexResult || !selectRegexSourceData(store.getState(), source)) return;
    if (source?.kind === "regex-editor") store.dispatch(regexParsingStarted());
    if (source?.kind === "pipeline-layer") store.dispatch(layerParsingStarted(source.layerKey));
  };

  return {
    write,
    add(edit) {
      const state = store.getState();
      if (!source || !selectRegexSourceData(state, source)) return false;
      // A timer alone could come before the frame.
      if (edit.regexResult) requestAnimationFrame(() => setTimeout(markParsing));
      // The text belongs to the test string that is selected now, not to the one selected later.
      const { key = state.regexEditor.selectedTestStringKey, value } = edit.input ?? {};
      const input = value === undefined ? undefined : { key, value };
      // Two test strings can be typed into before the first is written.
      if (input && pending?.input && pending.input.key !== input.key) write();
      pending = { ...pending, ...edit, ...(input && { input }) };
      return true;
    },
  };
}
