/** How much the pages' shared storage may hold, in UTF-16 units: as much as a browser's own. */
const QUOTA = 5 * 1024 * 1024;

/** Whether a storage has room for one more value, which may take the place of an older one. */
export function hasRoom(items: ReadonlyMap<string, string>, key: string, value: string): boolean {
  let length = key.length + value.length;
  for (const [other, held] of items) if (other !== key) length += other.length + held.length;
  return length <= QUOTA;
}
