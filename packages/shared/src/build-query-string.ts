type QueryValue = string | number | boolean | null | undefined;

/**
 * Writes parameters as the query of an address, without its "?", over those that `base` brings. A
 * list becomes one entry for each of its values; null and undefined take a parameter away.
 */
export function buildQueryString(
  parameters: Record<string, QueryValue | readonly QueryValue[]>,
  base?: URLSearchParams | string,
): string {
  const query = new URLSearchParams(base);
  for (const [name, value] of Object.entries(parameters)) {
    if (typeof value === "object" || value === undefined) {
      query.delete(name);
      for (const item of value ?? []) {
        if (item !== null && item !== undefined) query.append(name, String(item));
      }
    } else {
      query.set(name, String(value));
    }
  }
  return query.toString();
}
