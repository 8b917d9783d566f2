/** In UTF-16 code units: `insert` takes the place of [from, to). */
export interface TextChange {
  from: number;
  to: number;
  insert: string;
}

/** Finds the one change that leads from a text to another. */
export function findTextChange(before: string, after: string): TextChange {
  const shorter = Math.min(before.length, after.length);
  const from = countAlike(
    shorter,
    (start, end) => before.slice(start, end) === after.slice(start, end),
  );
  const alikeAtEnd = countAlike(
    shorter - from,
    (start, end) =>
      before.slice(before.length - end, before.length - start) ===
      after.slice(after.length - end, after.length - start),
  );
  return {
    from,
    to: before.length - alikeAtEnd,
    insert: after.slice(from, after.length - alikeAtEnd),
  };
}

/** How many of the first characters are alike. The runtime is much quicker with pieces of texts. */
function countAlike(limit: number, areAlike: (start: number, end: number) => boolean): number {
  let count = 0;
  for (let step = limit; step > 0; ) {
    if (count + step <= limit && areAlike(count, count + step)) count += step;
    else step >>>= 1;
  }
  return count;
}
