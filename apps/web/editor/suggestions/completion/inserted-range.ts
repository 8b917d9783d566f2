import { StateField, type Transaction } from "@codemirror/state";

/** A stretch of the pattern in UTF-16 code units. */
export interface InsertedRange {
  from: number;
  to: number;
}

/** What the user wrote last, as long as the caret stays at its end. */
export const insertedRangeField = StateField.define<InsertedRange | null>({
  create: () => null,
  update(range, transaction) {
    const { main } = transaction.state.selection;
    const found = transaction.docChanged ? findInsertedRange(transaction) : range;
    return found && main.empty && main.head === found.to ? found : null;
  },
});

function findInsertedRange(transaction: Transaction): InsertedRange | null {
  if (!transaction.isUserEvent("input")) return null;
  const ranges: InsertedRange[] = [];
  transaction.changes.iterChangedRanges((_fromA, _toA, from, to) => ranges.push({ from, to }));
  const [range] = ranges;
  return range && ranges.length === 1 && range.from < range.to ? range : null;
}
