import { type ChangeSpec, EditorState, type Extension, Transaction } from "@codemirror/state";

const lineBreaks = /[\n\r\u2028\u2029]+/g;

/** Takes the line breaks out of whatever is inserted. */
export const singleLineFilter: Extension = EditorState.transactionFilter.of((transaction) => {
  if (!transaction.docChanged) return transaction;
  const removals: ChangeSpec[] = [];
  transaction.changes.iterChanges((_oldFrom, _oldTo, from, _to, inserted) => {
    for (const { index, 0: found } of inserted.toString().matchAll(lineBreaks)) {
      removals.push({ from: from + index, to: from + index + found.length });
    }
  });
  // A second step leaves the first whole: its selection and effects move along.
  return removals.length ? [transaction, { changes: removals, sequential: true }] : transaction;
});

/** Lets only texts through that the owner of the editor puts in. */
export const remoteOnlyFilter: Extension = EditorState.transactionFilter.of((transaction) =>
  transaction.docChanged && !transaction.annotation(Transaction.remote) ? [] : transaction,
);
