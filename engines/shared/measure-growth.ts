import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";

/**
 * For tests in Node: the bytes that many runs leave behind, by what an engine holds after a first round of
 * them and after a second one.
 */
export function measureGrowth(
  run: (index: number) => void,
  { getSize = getHeapSize, runs = 500 }: { getSize?: () => number; runs?: number } = {},
): number {
  const runAll = () => {
    for (let index = 0; index < runs; index++) run(index);
    return getSize();
  };
  const before = runAll();
  return runAll() - before;
}

/** What JavaScript holds once all garbage is collected. */
function getHeapSize(): number {
  setFlagsFromString("--expose-gc");
  runInNewContext("gc")();
  const { heapUsed, external } = process.memoryUsage();
  return heapUsed + external;
}
