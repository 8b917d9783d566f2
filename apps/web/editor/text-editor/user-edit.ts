import { Transaction } from "@codemirror/state";
import type { ViewUpdate } from "@codemirror/view";

/**
 * Whether the text was changed here and not by `replaceEditorText`. `onChange` of a text editor
 * reports both; whoever writes the text back to its owner asks this first.
 */
export function isUserEdit({ transactions }: Pick<ViewUpdate, "transactions">): boolean {
  return transactions.some(
    (transaction) => transaction.docChanged && !transaction.annotation(Transaction.remote),
  );
}
