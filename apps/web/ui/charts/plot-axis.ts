/** A stretch of values along one side of a plot. */
export interface PlotAxis {
  from: number;
  to: number;
  label: string;
  format: (value: number) => string;
  /** Its values are counted: nothing stands between two whole numbers. */
  isWhole?: boolean;
}

/** Where a value lies between the axis' ends, in percent. */
export function toPercent(value: number, { from, to }: PlotAxis): number {
  return (100 * (value - from)) / (to - from);
}

/** Round values within an axis, at most as many as there is room for. */
export function getTicks(
  { from, to, isWhole }: Pick<PlotAxis, "from" | "to" | "isWhole">,
  most = 7,
): number[] {
  const least = Math.max((to - from) / most, isWhole ? 1 : 0);
  const power = 10 ** Math.floor(Math.log10(least));
  const step = power * ([1, 2, 5, 10].find((factor) => factor * power >= least) ?? 10);
  const first = Math.ceil(from / step);
  const count = Math.floor(to / step) - first + 1;
  return Array.from({ length: count }, (_, index) => (first + index) * step);
}
