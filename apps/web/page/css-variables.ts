/** How many values are remembered: reading one makes the browser compute the styles of the page. */
const CACHE_SIZE = 50;

/** The least recently used one comes first. */
const cache = new Map<string, number | string>();

/** Durations become milliseconds, lengths and plain numbers the number alone, all else stays text. */
export function parseCssValue(text: string): number | string {
  const [, digits, unit] = /^(\d+(?:\.\d+)?)(s|ms|px|em|rem)?$/.exec(text) ?? [];
  if (digits === undefined) return text;
  return unit === "s" ? Number(digits) * 1000 : Number(digits);
}

/** Reads a custom property of the page's root element afresh. */
export function readCssVariable(name: string): number | string {
  const text = getComputedStyle(document.documentElement).getPropertyValue(name).trim();
  if (text === "") console.error(`CSS Variable '${name}' was empty`);
  return parseCssValue(text);
}

/** Reads a custom property of the page's root element, or remembers what it was. */
export function getCssVariable(name: string): number | string {
  const value = cache.get(name) ?? readCssVariable(name);
  cache.delete(name);
  cache.set(name, value);
  if (cache.size > CACHE_SIZE) cache.delete(cache.keys().next().value!);
  return value;
}

/** Forgets the values, which may be others after a change of the theme or of the colours. */
export function clearCssVariables(): void {
  cache.clear();
}
