/** What looks like chance, and is the same again for the same seed. */
export interface Chance {
  /** A whole number from 0 up to the limit, without it. */
  below(limit: number): number;
  pick<Value>(values: readonly Value[]): Value;
}

export function createChance(seed: number): Chance {
  let state = seed * 2654435761;
  const below = (limit: number) => {
    state = (Math.imul(state ^ (state >>> 15), 2246822519) + 0x9e3779b9) | 0;
    return ((state ^ (state >>> 13)) >>> 0) % limit;
  };
  return { below, pick: (values) => values[below(values.length)]! };
}
