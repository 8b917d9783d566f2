import { invertedEffects } from "@codemirror/commands";
import {
  ChangeSet,
  type ChangeSpec,
  EditorState,
  type Extension,
  Text,
  Transaction,
  type TransactionSpec,
} from "@codemirror/state";
import {
  convertLineEndings,
  detectLineEnding,
  type LineEnding,
  type LineEndingMode,
  type TextChange,
} from "../../../page/formats/index.ts";
import {
  getLineSeparator,
  LINE_ENDING_EVENT,
  lineEndingCompartment,
  lineEndingExtensions,
  lineEndingFacet,
  lineEndingModeFacet,
} from "./line-ending-state.ts";

/** Keeps the line breaks of an editor as the mode wants them, whoever changes its text. */
export function lineEndingHandling(mode: LineEndingMode): Extension {
  return [lineEndingModeFacet.of(mode), lineEndingFilter, lineEndingUndo];
}

const lineEndingFilter = EditorState.transactionFilter.of((transaction) => {
  const { startState } = transaction;
  const oldMode = startState.facet(lineEndingModeFacet);
  // The new state is costly to ask for, and only effects can change the mode.
  const mode = transaction.effects.length ? transaction.state.facet(lineEndingModeFacet) : oldMode;
  const isExplicit = transaction.isUserEvent(LINE_ENDING_EVENT);
  const convertsAll = isExplicit || mode !== oldMode;
  if (!transaction.docChanged && !convertsAll) return transaction;

  const current = startState.facet(lineEndingFacet);
  let wanted: LineEndingMode;
  if (isExplicit) wanted = transaction.state.facet(lineEndingFacet);
  else if (mode !== oldMode || (mode === "auto" && !isTyping(transaction))) wanted = mode;
  else wanted = current;

  const target = wanted === "auto" ? detectNewLineEnding(transaction, current) : wanted;
  const separator = getLineSeparator(target);
  const isSplitAnew = separator !== startState.lineBreak;
  const conversions: TextChange[] = [];
  let replacement: Text | null = null;
  if (isSplitAnew || (wanted !== "auto" && convertsAll)) {
    const { newDoc } = transaction;
    const text = newDoc.sliceString(0, newDoc.length, startState.lineBreak);
    const converted = wanted === "auto" ? text : convertLineEndings(text, wanted, conversions);
    if (isSplitAnew) replacement = Text.of(converted.split(separator));
  } else if (wanted !== "auto") {
    transaction.changes.iterChanges((_oldFrom, _oldTo, from, _to, inserted) => {
      const text = inserted.sliceString(0, inserted.length, startState.lineBreak);
      convertLineEndings(text, wanted, conversions, from);
    });
  }
  if (!conversions.length && target === current) return transaction;

  const changes = toChanges(conversions, separator);
  const step: TransactionSpec = {
    ...(replacement ? replaceAll(transaction, changes, replacement) : { changes }),
    effects:
      isExplicit || target === current
        ? []
        : lineEndingCompartment.reconfigure(lineEndingExtensions(target)),
    sequential: true,
  };
  // The owner of a text that came back converted must learn of it, so it is no remote one any more.
  return conversions.length && transaction.annotation(Transaction.remote)
    ? [{ annotations: Transaction.remote.of(false) }, transaction, step]
    : [transaction, step];
});

/** Typed line breaks follow the line ending of the text; pasted ones may be meant as they are. */
function isTyping(transaction: Transaction): boolean {
  return (
    transaction.annotation(Transaction.userEvent) === "input" ||
    transaction.isUserEvent("input.type")
  );
}

/** A text that is new as a whole brings its own line ending, if it has line breaks. */
function detectNewLineEnding(transaction: Transaction, current: LineEnding): LineEnding {
  const { changes, newDoc, startState } = transaction;
  let isNewText = false;
  changes.iterChangedRanges((from, to) => {
    isNewText ||= from === 0 && to === startState.doc.length;
  });
  if (!isNewText) return current;
  // Two characters more show a CRLF that the old separator may have cut.
  const sampleEnd = Math.min(newDoc.line(1).to + 2, newDoc.length);
  return detectLineEnding(newDoc.sliceString(0, sampleEnd, startState.lineBreak)) ?? current;
}

function toChanges(conversions: readonly TextChange[], separator: string): ChangeSpec[] {
  return conversions.map(({ from, to, insert }) => ({
    from,
    to,
    insert: Text.of(insert.split(separator)),
  }));
}

function replaceAll(
  { newDoc, newSelection }: Transaction,
  conversions: ChangeSpec[],
  replacement: Text,
): TransactionSpec {
  return {
    changes: { from: 0, to: newDoc.length, insert: replacement },
    selection: newSelection.map(ChangeSet.of(conversions, newDoc.length)),
  };
}

/** Undoing a change of the line ending brings back the old one together with its characters. */
const lineEndingUndo = invertedEffects.of(({ startState, state }) => {
  const before = startState.facet(lineEndingFacet);
  return before === state.facet(lineEndingFacet)
    ? []
    : [lineEndingCompartment.reconfigure(lineEndingExtensions(before))];
});
