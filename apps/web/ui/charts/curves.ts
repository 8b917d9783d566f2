/** A place in a plot, in percent of its width from the start and of its height from the top. */
export type PlotPoint = readonly [x: number, y: number];

const write = ([x, y]: PlotPoint) => `${x.toFixed(2)} ${y.toFixed(2)}`;

/** Draws straight lines from point to point. */
export function toLinePath(points: readonly PlotPoint[]): string {
  return points.map((point, index) => `${index === 0 ? "M" : "L"}${write(point)}`).join("");
}

/**
 * Draws a smooth curve along the points: a cubic B-spline, which begins at the first, ends at the last and
 * only comes near the others.
 */
export function toSmoothPath(points: readonly PlotPoint[]): string {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last) return "";
  const corners = [first, first, ...points, last, last];
  const mix = (at: number, ...weights: number[]): PlotPoint => {
    const sum = (axis: 0 | 1) =>
      weights.reduce((total, weight, offset) => total + weight * corners[at + offset]![axis], 0) /
      6;
    return [sum(0), sum(1)];
  };
  const pieces = corners
    .slice(3)
    .map((_, at) => [mix(at, 0, 4, 2), mix(at, 0, 2, 4), mix(at, 0, 1, 4, 1)].map(write).join(" "));
  return `M${write(first)}${pieces.map((piece) => `C${piece}`).join("")}`;
}
