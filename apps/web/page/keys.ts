/** An item as saved workspaces hold it: its key exists only while it is edited. */
export type WithoutKey<Item> = Item extends unknown ? Omit<Item, "key"> : never;

/**
 * Makes a key for an item of a list (test strings, unit tests, pipeline layers): about eleven
 * letters and digits. That two of one list are equal is left to chance.
 */
export function createRandomKey(): string {
  return Math.random().toString(36).slice(2);
}

/** Copies an item under a new key. */
export function withNewKey<Item extends object>(item: Item): Item & { key: string } {
  return { ...item, key: createRandomKey() };
}
