/** The nearest number within the bounds; `min` where they leave no room. */
export function clamp(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(max, value));
}

/** Rounds to a whole number, halves up; what is below 0 becomes 0. */
export function roundNonNegative(value: number): number {
  return Math.max(0, Math.round(value));
}

/** Reads a whole number out of an address; the fallback too is kept within the bounds. */
export function parseIntegerParam(
  value: string | null | undefined,
  { fallback, min = -Infinity, max = Infinity }: { fallback: number; min?: number; max?: number },
): number {
  const number = Number(value ?? fallback);
  return clamp(Number.isInteger(number) ? number : fallback, min, max);
}
