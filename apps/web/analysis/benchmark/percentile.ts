/** The least value that is not below a share `q` of all; 0 when there are none. */
export function nearestRankPercentile(ascending: ArrayLike<number>, q: number): number {
  const rank = Math.ceil(ascending.length * q) - 1;
  return ascending[Math.min(Math.max(rank, 0), ascending.length - 1)] ?? 0;
}

export function sortNumbers(values: readonly number[]): Float64Array {
  return Float64Array.from(values).sort();
}
