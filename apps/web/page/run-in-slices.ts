/** How long the page may be kept waiting, in milliseconds. */
const SLICE = 6;

/** Does work whose steps are short, and lets the page go on whenever it has taken a while. */
export async function runInSlices<Result>(steps: Generator<void, Result>): Promise<Result> {
  while (true) {
    const sliceEnd = performance.now() + SLICE;
    do {
      const step = steps.next();
      if (step.done) return step.value;
    } while (performance.now() < sliceEnd);
    await new Promise((resolve) => setTimeout(resolve));
  }
}

export function runAtOnce<Result>(steps: Generator<void, Result>): Result {
  while (true) {
    const step = steps.next();
    if (step.done) return step.value;
  }
}
