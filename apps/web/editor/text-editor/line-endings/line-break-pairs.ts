import {
  type ChangeSet,
  type ChangeSpec,
  EditorSelection,
  EditorState,
  type Extension,
  Prec,
  Text,
} from "@codemirror/state";
import { EditorView, keymap } from "@codemirror/view";

/*
 * With "\n" between the lines, the "\r" of a Windows line break is the last character of its line.
 * The editor would put the cursor behind it, and what is typed there would tear the two apart. So no
 * cursor rests between them, and no change begins or ends there.
 */

// As a string it would be read as a line break of its own.
const carriageReturn = Text.of(["\r"]);

function isInsidePair(doc: Text, pos: number): boolean {
  const line = doc.lineAt(pos);
  const isLineEnd = pos === line.to && pos > line.from && line.number < doc.lines;
  return isLineEnd && doc.sliceString(pos - 1, pos) === "\r";
}

/** The end of a line for its reader: before the whole line break. */
export function getContentEnd(doc: Text, lineEnd: number): number {
  return isInsidePair(doc, lineEnd) ? lineEnd - 1 : lineEnd;
}

/** What puts back together, in the new text, the pairs that a change has torn apart. */
function findRepairs(doc: Text, changes: ChangeSet): ChangeSpec[] {
  const repairs: ChangeSpec[] = [];
  changes.iterChanges((oldFrom, oldTo, from, to, inserted) => {
    // The halves that the change has left standing on its two sides.
    const hasReturn = isInsidePair(doc, oldFrom);
    const hasFeed = isInsidePair(doc, oldTo);
    const isDeletion = inserted.length === 0;
    // With nothing between them they are a pair again.
    if (isDeletion && hasReturn && hasFeed) return;
    if (hasReturn) repairs.push({ from: from - 1, to: from });
    if (!hasFeed) return;
    const isReturnDeleted = isDeletion && oldTo - oldFrom === 1;
    repairs.push(isReturnDeleted ? { from: to, to: to + 1 } : { from: to, insert: carriageReturn });
  });
  return repairs;
}

const pairRepair = EditorState.transactionFilter.of((transaction) => {
  const changes = findRepairs(transaction.startState.doc, transaction.changes);
  return changes.length ? [transaction, { changes, sequential: true }] : transaction;
});

/** Takes the cursor out of a pair after the fact: undo and redo pass by all filters. */
const cursorGuard = EditorView.updateListener.of(({ view }) => {
  const { doc, selection } = view.state;
  const { anchor, head, goalColumn, bidiLevel } = selection.main;
  if (!isInsidePair(doc, anchor) && !isInsidePair(doc, head)) return;
  const range = EditorSelection.range(
    getContentEnd(doc, anchor),
    getContentEnd(doc, head),
    goalColumn,
    bidiLevel ?? undefined,
  );
  view.dispatch({ selection: EditorSelection.create([range]) });
});

/** With nothing selected the editor copies the line that the cursor is on, up to the "\n". */
const lineCopy = EditorView.clipboardOutputFilter.of((text, { selection }) =>
  selection.main.empty ? text.replace(/\r$/, "") : text,
);

/** Takes the cursor over a pair: the editor's own step would end inside and be taken back. */
function stepOverPair(view: EditorView, isExtending: boolean): boolean {
  const { doc, selection } = view.state;
  const { anchor, head, empty } = selection.main;
  if (!empty && !isExtending) return false;
  if (head + 1 > doc.length || !isInsidePair(doc, head + 1)) return false;
  const next = head + 2;
  view.dispatch({
    selection: { anchor: isExtending ? anchor : next, head: next },
    scrollIntoView: true,
    userEvent: "select",
  });
  return true;
}

const stepForward = {
  run: (view: EditorView) => stepOverPair(view, false),
  shift: (view: EditorView) => stepOverPair(view, true),
};

/**
 * Treats the two characters of a Windows line break as one. It must stand before every extension that
 * changes what is inserted: the last filter is the first to run.
 */
export const lineBreakPairs: Extension = [
  pairRepair,
  lineCopy,
  // Whoever else listens hears first of what led here.
  Prec.lowest(cursorGuard),
  Prec.high(
    keymap.of([
      { key: "ArrowRight", ...stepForward },
      { mac: "Ctrl-f", ...stepForward },
    ]),
  ),
];
