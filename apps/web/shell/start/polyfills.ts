/**
 * Adds, as soon as it is loaded, those of the array and string methods below that the browser
 * lacks, and leaves existing ones alone. They are defined as non-enumerable, so that for-in loops
 * over arrays do not come across them.
 */
function define(prototype: object, members: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(members)) {
    if (!(name in prototype)) {
      Object.defineProperty(prototype, name, { value, writable: true, configurable: true });
    }
  }
}

function at(this: ArrayLike<unknown>, index: number): unknown {
  // NaN counts as 0. With three items, -1 becomes position 2, and -4 becomes -1, where nothing is
  // found.
  const position = Math.trunc(index) || 0;
  return this[position < 0 ? this.length + position : position];
}

define(Array.prototype, {
  at,
  findLastIndex(
    this: unknown[],
    matches: (item: unknown, index: number, items: unknown[]) => unknown,
    thisValue?: unknown,
  ): number {
    let index = this.length - 1;
    while (index >= 0 && !matches.call(thisValue, this[index], index, this)) index--;
    return index;
  },
  toSorted(this: unknown[], compare?: (a: unknown, b: unknown) => number): unknown[] {
    return [...this].sort(compare);
  },
});

define(String.prototype, {
  at,
  isWellFormed(this: string): boolean {
    // With the u flag a proper pair reads as one code point, so only a lone surrogate matches.
    return !/\p{Surrogate}/u.test(this);
  },
});
