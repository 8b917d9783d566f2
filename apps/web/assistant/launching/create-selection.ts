import type { Text } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import type { AssistantSelection } from "@sievelab/schemas";
import { ASSISTANT_LIMITS } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { getSelectionMatchStatus } from "../../editor/matches/index.ts";
import { createRandomKey } from "../../page/index.ts";
import type { RootState } from "../../store/index.ts";
import { selectAssistantMode } from "../state/assistant-selectors.ts";

/** How much of the text around it a selection brings along on each side, in UTF-16 code units. */
const LONGEST_CONTEXT = 500;

interface Range {
  from: number;
  to: number;
}

/** Widens a selection to the lines next to it, as far as there is room. */
export function getExcerptRange(text: Text, { from, to }: Range): Range {
  const room = ASSISTANT_LIMITS.attachmentCharacters - (to - from);
  const context = Math.min(LONGEST_CONTEXT, Math.floor(room / 2));
  const firstLine = text.line(Math.max(text.lineAt(from).number - 1, 1));
  const lastLine = text.line(Math.min(text.lineAt(to).number + 1, text.lines));
  return {
    from: Math.max(0, from - context, firstLine.from),
    to: Math.min(text.length, to + context, lastLine.to),
  };
}

function getTextName(state: RootState): string {
  if (selectAssistantMode(state) === "pipeline") return t("Pipeline input");
  const { testStrings, selectedTestStringKey } = state.regexEditor;
  const index = testStrings.findIndex(({ key }) => key === selectedTestStringKey);
  return testStrings[index]?.name || t("Input {1}", index + 1);
}

/** Takes the selected text of an editor with some of what surrounds it. */
export function createAssistantSelection(view: EditorView, state: RootState): AssistantSelection {
  const { doc, selection } = view.state;
  const { from, to } = selection.main;
  const excerpt = getExcerptRange(doc, { from, to });
  return {
    key: createRandomKey(),
    name: getTextName(state).slice(0, ASSISTANT_LIMITS.nameLength),
    input: doc.sliceString(excerpt.from, excerpt.to),
    ...{ from, to },
    excerptFrom: excerpt.from,
    inputLength: doc.length,
    matchStatus: getSelectionMatchStatus(view),
  };
}
