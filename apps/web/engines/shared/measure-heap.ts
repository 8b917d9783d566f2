import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";

/** For tests in Node: the bytes that JavaScript holds once all garbage is collected. */
export function measureHeap(): number {
  setFlagsFromString("--expose-gc");
  runInNewContext("gc")();
  const { heapUsed, external } = process.memoryUsage();
  return heapUsed + external;
}
