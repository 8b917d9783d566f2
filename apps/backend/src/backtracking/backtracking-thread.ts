import { parentPort, workerData } from "node:worker_threads";
import { analyzePattern } from "./analyze-pattern.ts";

parentPort?.postMessage(analyzePattern(workerData));
