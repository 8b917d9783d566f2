import { type StateEffect, Transaction, type TransactionSpec } from "@codemirror/state";
import type { EditorView, ViewUpdate } from "@codemirror/view";
import { getDocumentText } from "./document-text.ts";

interface ReplaceOptions {
  /** Keeps what the user looks at in place, as far as the new text has it. */
  preserveScroll?: boolean;
  /** In positions of the new text. */
  selection?: TransactionSpec["selection"];
  /** Dispatched in any case, also when the editor holds the text already. */
  effects?: StateEffect<unknown> | readonly StateEffect<unknown>[];
}

/**
 * Puts another text into an editor as a remote change, which is no edit of the user.
 * A component that passes a text down must call it in a layout effect: a passive one may run after
 * the next key press, with a text that does not have it yet, and take it back.
 */
export function replaceEditorText(
  view: EditorView | null | undefined,
  text: string,
  { preserveScroll = false, selection, effects }: ReplaceOptions = {},
): void {
  if (!view) return;
  if (getDocumentText(view.state) === text) {
    if (effects) view.dispatch({ effects });
    return;
  }
  const { scrollTop, scrollLeft } = view.scrollDOM;
  view.dispatch({
    changes: { from: 0, to: view.state.doc.length, insert: text },
    selection,
    effects,
    annotations: Transaction.remote.of(true),
  });
  if (preserveScroll) {
    view.scrollDOM.scrollTop = scrollTop;
    view.scrollDOM.scrollLeft = scrollLeft;
  }
}

/**
 * Whether the text was changed here and not by `replaceEditorText`. `onChange` of a text editor
 * reports both; whoever writes the text back to its owner asks this first.
 */
export function isUserEdit({ transactions }: Pick<ViewUpdate, "transactions">): boolean {
  return transactions.some(
    (transaction) => transaction.docChanged && !transaction.annotation(Transaction.remote),
  );
}
