/**
 * A table of numbers, column by column. A million rows as records would take seconds to make and to hand
 * over; the columns' buffers cross from a worker as they are. -1 stands for null.
 */
export type Columns<Name extends string> = Record<Name, Int32Array<ArrayBuffer>> & {
  /** Of rows; the columns may have room for more. */
  length: number;
};

export function createColumns<Name extends string>(
  names: readonly Name[],
  capacity: number,
): Columns<Name> {
  const columns = names.map((name) => [name, new Int32Array(capacity)]);
  return Object.assign(Object.fromEntries(columns), { length: 0 });
}

/** Doubles the room for rows. */
export function growColumns<Name extends string>(
  table: Record<Name, Int32Array<ArrayBuffer>>,
  names: readonly Name[],
): void {
  for (const name of names) {
    const longer = new Int32Array(2 * table[name].length);
    longer.set(table[name]);
    table[name] = longer;
  }
}
