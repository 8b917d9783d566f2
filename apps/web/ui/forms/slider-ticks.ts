interface TickScale {
  min: number;
  max: number;
  step: number;
}

function countDecimals(value: number): number {
  return String(value).split(".")[1]?.length ?? 0;
}

/** Spreads ticks evenly over a slider, as exact as its own values can be. */
export function spreadTicks({ min, max, step }: TickScale, count = 0): number[] {
  if (count < 2) return [];
  const decimals = Math.max(...[min, max, step].map(countDecimals));
  const ticks = Array.from({ length: count }, (_, index) =>
    Number((min + (index / (count - 1)) * (max - min)).toFixed(decimals)),
  );
  return [...new Set(ticks)];
}
