import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";

/**
 * For tests in Node: the bytes that many runs leave behind, by what an engine holds after each of three
 * rounds. What is lost is lost in every round; what the test's own process took meanwhile is not.
 */
export function measureGrowth(
  run: (index: number) => void,
  { getSize = getHeapSize, runs = 500 }: { getSize?: () => number; runs?: number } = {},
): number {
  const runAll = () => {
    for (let index = 0; index < runs; index++) run(index);
    return getSize();
  };
  const [first, second, third] = [runAll(), runAll(), runAll()];
  return Math.min(second - first, third - second);
}

/** What JavaScript holds once all garbage is collected. */
function getHeapSize(): number {
  setFlagsFromString("--expose-gc");
  runInNewContext("gc")();
  const { heapUsed, external } = process.memoryUsage();
  return heapUsed + external;
}
