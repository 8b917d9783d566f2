import {
  type ChangeSpec,
  EditorSelection,
  type EditorState,
  type StateCommand,
} from "@codemirror/state";
import { lineBreaks } from "../../../page/formats/index.ts";
import { getContentEnd } from "../line-endings/line-break-pairs.ts";
import { lineEndingFacet } from "../line-endings/line-ending-state.ts";

/*
 * These move and copy what lines say, and leave their line breaks in place. The editor's own commands
 * take the "\r" of a Windows line break for a part of the line, and the last line has none to give.
 */

type Target = Parameters<StateCommand>[0];

/** Where the selected lines begin, and where they end before their last line break. */
function getSelectedLines({ doc, selection }: EditorState) {
  const { from, to, empty } = selection.main;
  const last = doc.lineAt(to);
  // A selection of whole lines ends at the start of a line that is not selected.
  const lastEnd = !empty && to === last.from ? last.from - 1 : last.to;
  return { from: doc.lineAt(from).from, to: getContentEnd(doc, lastEnd), lastEnd };
}

function edit(
  { state, dispatch }: Target,
  changes: ChangeSpec,
  shift: number,
  userEvent: string,
): boolean {
  const changeSet = state.changes(changes);
  const { anchor, head } = state.selection.main;
  const move = (pos: number) => Math.min(pos + shift, changeSet.newLength);
  dispatch(
    state.update({
      changes: changeSet,
      selection: EditorSelection.single(move(anchor), move(head)),
      scrollIntoView: true,
      userEvent,
    }),
  );
  return true;
}

/** Exchanges the selected lines with the one above them. */
export const moveLinesUp: StateCommand = (target) => {
  const { doc, readOnly } = target.state;
  const { from, to } = getSelectedLines(target.state);
  if (readOnly || from === 0) return false;
  const above = doc.lineAt(from - 1);
  const aboveEnd = getContentEnd(doc, above.to);
  const insert = doc.slice(aboveEnd, from).append(doc.slice(above.from, aboveEnd));
  const changes = [
    { from: above.from, to: from },
    { from: to, insert },
  ];
  return edit(target, changes, above.from - from, "move.line");
};

/** Exchanges the selected lines with the one below them. */
export const moveLinesDown: StateCommand = (target) => {
  const { doc, readOnly } = target.state;
  const { from, to, lastEnd } = getSelectedLines(target.state);
  if (readOnly || lastEnd === doc.length) return false;
  const below = doc.lineAt(lastEnd + 1);
  const belowEnd = getContentEnd(doc, below.to);
  const insert = doc.slice(below.from, belowEnd).append(doc.slice(to, below.from));
  const changes = [
    { from, insert },
    { from: to, to: belowEnd },
  ];
  return edit(target, changes, insert.length, "move.line");
};

/** Copies the selected lines; the selection stays on the upper or goes to the lower copy. */
function copyLines(target: Target, side: "above" | "below"): boolean {
  const { state } = target;
  if (state.readOnly) return false;
  const { from, to } = getSelectedLines(state);
  const lines = state.doc.slice(from, to);
  const lineBreak = state.toText(lineBreaks[state.facet(lineEndingFacet)]);
  const changes = { from: to, insert: lineBreak.append(lines) };
  const shift = side === "above" ? 0 : lineBreak.length + lines.length;
  return edit(target, changes, shift, "input.copyline");
}

export const copyLinesUp: StateCommand = (target) => copyLines(target, "above");
export const copyLinesDown: StateCommand = (target) => copyLines(target, "below");
