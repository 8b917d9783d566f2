import { parentPort, workerData } from "node:worker_threads";
import { openEngine } from "@sievelab/engines/pcre2";
import { judgeAnswer } from "./judge-answer.ts";
import { quizTasks } from "./tasks/index.ts";

// A built server has the engine beside itself.
const isBuilt = !import.meta.url.endsWith(".ts");
const engineFile = isBuilt ? new URL("./pcre2lib.wasm", import.meta.url) : undefined;

const { taskNumber, answer } = workerData;
const task = quizTasks[taskNumber - 1];
if (!task) throw new Error(`There is no task ${taskNumber}.`);
parentPort?.postMessage(judgeAnswer(await openEngine(engineFile), task, answer));
