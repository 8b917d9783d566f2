/** A stretch of values along one side of a plot. */
export interface PlotAxis {
  from: number;
  to: number;
  label: string;
  format: (value: number) => string;
  /** Its values are counted: nothing stands between two whole numbers. */
  isWhole?: boolean;
  /** The values to write beside it; round ones when left out. */
  ticks?: readonly number[];
}

/** Where a value lies between the axis' ends, in percent. */
export function toPercent(value: number, { from, to }: PlotAxis): number {
  return (100 * (value - from)) / (to - from);
}

/** The values to write beside an axis: its own, or round ones, at most as many as there is room for. */
export function getTicks(
  { from, to, isWhole, ticks }: Pick<PlotAxis, "from" | "to" | "isWhole" | "ticks">,
  most = 7,
): readonly number[] {
  if (ticks) return ticks;
  const least = Math.max((to - from) / most, isWhole ? 1 : 0);
  const power = 10 ** Math.floor(Math.log10(least));
  const step = power * ([1, 2, 5, 10].find((factor) => factor * power >= least) ?? 10);
  const first = Math.ceil(from / step);
  const count = Math.floor(to / step) - first + 1;
  return Array.from({ length: count }, (_, index) => (first + index) * step);
}
