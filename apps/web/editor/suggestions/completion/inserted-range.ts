import { StateField, type Transaction } from "@codemirror/state";

/** A stretch of the pattern in UTF-16 code units. */
export interface InsertedRange {
  from: number;
  to: number;
}

/**
 * What the user wrote last, as long as the caret stays at its end. One key press after the other makes
 * one range: in "(|)" it takes both "(" and "?" to see that a new group begins before the ")".
 */
export const insertedRangeField = StateField.define<InsertedRange | null>({
  create: () => null,
  update(range, transaction) {
    const { main } = transaction.state.selection;
    const found = transaction.docChanged ? findInsertedRange(transaction, range) : range;
    return found && main.empty && main.head === found.to ? found : null;
  },
});

function findInsertedRange(
  transaction: Transaction,
  before: InsertedRange | null,
): InsertedRange | null {
  if (!transaction.isUserEvent("input")) return null;
  const ranges: InsertedRange[] = [];
  transaction.changes.iterChangedRanges((_fromA, _toA, from, to) => ranges.push({ from, to }));
  const [range] = ranges;
  if (!range || ranges.length > 1 || range.from === range.to) return null;
  return before?.to === range.from ? { from: before.from, to: range.to } : range;
}
