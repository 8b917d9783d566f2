/** Makes a property compute its value when it is first read; with `cache` false, at every read. */
export function defineLazyProperty<T extends object, K extends keyof T>(
  object: T,
  key: K,
  compute: () => T[K],
  options: { cache?: boolean; enumerable?: boolean; writable?: boolean } = {},
): void {
  const { cache = true, enumerable = false, writable = false } = options;
  Object.defineProperty(object, key, {
    configurable: true,
    enumerable,
    get() {
      const value = compute();
      if (cache) {
        Object.defineProperty(object, key, { value, configurable: true, enumerable, writable });
      }
      return value;
    },
  });
}
