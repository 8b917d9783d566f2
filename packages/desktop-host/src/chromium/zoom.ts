/** The steps of the menus' zoom commands. */
const factors = [0.5, 0.67, 0.75, 0.8, 0.9, 1, 1.1, 1.25, 1.5, 1.75, 2, 2.5, 3];

export function getNextZoom(factor: number, direction: "in" | "out"): number {
  const next =
    direction === "in"
      ? factors.find((step) => step > factor)
      : factors.findLast((step) => step < factor);
  return next ?? factor;
}
