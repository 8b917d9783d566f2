import { hasRoom } from "../../storage-quota.ts";
import type { Connection } from "./connection.ts";

/**
 * Puts a storage that all views share in place of the page's own local storage, which ends at the
 * view's site. Other views hear of changes through real storage events.
 */
export function shareStorage(connection: Connection, entries: [string, string][]): void {
  const items = new Map(entries);
  const change = (key: string, value: string | null) => {
    if (value === null) items.delete(key);
    else items.set(key, value);
  };

  const storage: Storage = {
    get length() {
      return items.size;
    },
    key: (index) => [...items.keys()][index] ?? null,
    getItem: (key) => items.get(String(key)) ?? null,
    setItem(key, value) {
      if (!hasRoom(items, String(key), String(value))) {
        throw new DOMException("The storage is full.", "QuotaExceededError");
      }
      change(String(key), String(value));
      connection.post({ type: "store", key: String(key), value: String(value) });
    },
    removeItem(key) {
      change(String(key), null);
      connection.post({ type: "store", key: String(key), value: null });
    },
    clear() {
      items.clear();
      connection.post({ type: "store", key: null, value: null });
    },
  };
  Object.setPrototypeOf(storage, Storage.prototype);
  const shown = new Proxy(storage, asRecord(items));
  Object.defineProperty(globalThis, "localStorage", { get: () => shown });

  connection.on("stored", ({ key, value }) => {
    const oldValue = key === null ? null : (items.get(key) ?? null);
    if (key === null) items.clear();
    else change(key, value);
    const event = new StorageEvent("storage", {
      key,
      oldValue,
      newValue: value,
      url: location.href,
    });
    // The constructor takes only a browser's own storage.
    Object.defineProperty(event, "storageArea", { value: shown });
    dispatchEvent(event);
  });
}

/** Lets the stored items be used like the fields of a record, as a browser's storage does. */
function asRecord(items: Map<string, string>): ProxyHandler<Storage> {
  const isItem = (storage: Storage, key: string | symbol): key is string =>
    typeof key === "string" && !(key in storage);
  return {
    get: (storage, key) => (isItem(storage, key) ? items.get(key) : Reflect.get(storage, key)),
    set(storage, key, value) {
      if (isItem(storage, key)) storage.setItem(key, value);
      return true;
    },
    deleteProperty(storage, key) {
      if (isItem(storage, key)) storage.removeItem(key);
      return true;
    },
    has: (storage, key) => key in storage || (typeof key === "string" && items.has(key)),
    ownKeys: () => [...items.keys()],
    getOwnPropertyDescriptor: (_storage, key) =>
      typeof key === "string" && items.has(key)
        ? { value: items.get(key), writable: true, enumerable: true, configurable: true }
        : undefined,
  };
}
