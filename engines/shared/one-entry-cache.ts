/**
 * Keeps the latest thing that was built, so that a run with the same texts reuses it. The one before
 * is released only after the next one was built: a failed build changes nothing.
 */
export function createOneEntryCache<Key extends readonly string[], Entry>(
  build: (...key: Key) => Entry,
  release: (entry: Entry) => void,
): (...key: Key) => Entry {
  let latest: { key: Key; entry: Entry } | undefined;
  return (...key) => {
    if (latest?.key.every((text, index) => text === key[index])) return latest.entry;
    const entry = build(...key);
    if (latest) release(latest.entry);
    latest = { key, entry };
    return entry;
  };
}
