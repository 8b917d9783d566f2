import { parentPort, workerData } from "node:worker_threads";

const work: Record<string, () => unknown> = {
  answer: () => "done",
  time: () => {
    for (;;);
  },
  memory: () => {
    const lists: number[][] = [];
    for (;;) lists.push(Array.from({ length: 100_000 }, (_, index) => index));
  },
  fault: () => {
    throw new Error("broken");
  },
};
parentPort?.postMessage(work[workerData]?.());
