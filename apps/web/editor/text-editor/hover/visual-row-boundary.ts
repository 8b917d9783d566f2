type Direction = "lower" | "upper";

interface BoundarySearch<Value> {
  /** Both ends are included. */
  searchFrom: number;
  searchTo: number;
  boundary: "first" | "last";
  getValueAtPos: (pos: number) => Value | null;
  isVisible: (value: Value) => boolean;
  /** Where to go on from a position that has no value. */
  onMissingValue: (boundary: "first" | "last") => Direction;
}

/**
 * The first or last position of a range whose value is visible, found in a few measurements.
 * The visible positions must lie side by side, and one of them on the way of the search.
 */
export function findVisualRowBoundary<Value>({
  searchFrom,
  searchTo,
  boundary,
  getValueAtPos,
  isVisible,
  onMissingValue,
}: BoundarySearch<Value>): number | null {
  let low = searchFrom;
  let high = searchTo;
  let found: number | null = null;
  while (low <= high) {
    const middle = low + Math.floor((high - low) / 2);
    const value = getValueAtPos(middle);
    let direction: Direction;
    if (value === null) {
      direction = onMissingValue(boundary);
    } else if (isVisible(value)) {
      found = middle;
      direction = boundary === "first" ? "lower" : "upper";
    } else {
      direction = boundary === "first" ? "upper" : "lower";
    }
    if (direction === "lower") high = middle - 1;
    else low = middle + 1;
  }
  return found;
}
