import { flavorSchema, type RedosAnalysisResult } from "@sievelab/schemas";
import * as v from "valibot";
import { type Backend, readBody } from "../requests.ts";
import { runInThread } from "../threads/run-in-thread.ts";

const requestSchema = v.object({
  pattern: v.pipe(v.string(), v.maxLength(100_000)),
  parserOptions: v.object({
    flavor: flavorSchema,
    flags: v.pipe(v.string(), v.maxLength(50)),
    delimiter: v.pipe(v.string(), v.maxLength(2)),
  }),
  redosOptions: v.object({ minimumSeverity: v.picklist(["low", "medium", "high"]) }),
});

const extension = import.meta.url.endsWith(".ts") ? "ts" : "js";
const program = new URL(`./backtracking-thread.${extension}`, import.meta.url);

/** Tells whoever asks whether a crafted text could keep a pattern's engine busy. */
export function addBacktracking(backend: Backend): void {
  backend.post("/api/redos", async (context) => {
    const request = await readBody(requestSchema, context);
    const limits = { timeLimit: 5000, memoryLimit: 256 };
    const result = await runInThread<RedosAnalysisResult>(program, request, limits);
    return context.json(typeof result === "string" ? unfinished : result);
  });
}

const unfinished: RedosAnalysisResult = {
  status: "incomplete",
  reason: null,
  findings: [],
  warnings: [{ reason: "budget-exhausted" }],
};
