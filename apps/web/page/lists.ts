/** Tells whether two lists have the same items in the same order; `areEqual` compares two items. */
export function arraysEqualBy<Item>(
  a: readonly Item[],
  b: readonly Item[],
  areEqual: (a: Item, b: Item) => boolean = Object.is,
): boolean {
  return (
    a === b ||
    (a.length === b.length &&
      a.every((item, index) => {
        const other = b[index]!;
        return item === other || areEqual(item, other);
      }))
  );
}

/**
 * Puts items into the order of their keys; keys that name none are skipped.
 *
 * Gives the list itself when that is its order already, and also when `keys` does not name every
 * item once: the list has changed since the user began to drag, and an item would be lost.
 */
export function reorderByKeys<Item extends { key: string }>(
  items: Item[],
  keys: readonly string[],
): Item[] {
  const byKey = new Map(items.map((item) => [item.key, item]));
  const reordered = keys.flatMap((key) => byKey.get(key) ?? []);
  const isComplete = reordered.length === items.length && new Set(reordered).size === items.length;
  return isComplete && !arraysEqualBy(reordered, items) ? reordered : items;
}
