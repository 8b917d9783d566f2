/*
 * Adds the route that analyzes a pattern. A request is checked against the schema, then goes to a
 * pool of threads, so that a long analysis doesn't hold up the server's other answers.
 */
import {
  flavorSchema,
  type RedosAnalysisRequest,
  type RedosAnalysisResult,
} from "@sievelab/schemas";
import * as v from "valibot";
import { type Backend, getAsker, readBody } from "../requests.ts";
import { findProgram, ThreadPool } from "../threads/thread-pool.ts";

const requestSchema = v.object({
  pattern: v.pipe(v.string(), v.maxLength(100_000)),
  parserOptions: v.object({
    flavor: flavorSchema,
    flags: v.pipe(v.string(), v.maxLength(50)),
    delimiter: v.pipe(v.string(), v.maxLength(10)),
  }),
  redosOptions: v.object({ minimumSeverity: v.picklist(["low", "medium", "high"]) }),
});

/**
 * Made once when the module loads and shared by all requests.
 */
const pool = new ThreadPool<RedosAnalysisRequest, RedosAnalysisResult>(
  findProgram(new URL("backtracking-thread.ts", import.meta.url)),
  { timeLimit: 5000, memoryLimit: 256 },
);

/** Tells whoever asks whether a crafted text could keep a pattern's engine busy. */
export function addBacktracking(backend: Backend): void {
  backend.post("/api/redos", async (context) => {
    const request = await readBody(requestSchema, context);
    const result = await pool.ask(request, getAsker(context));
    // A text in place of a result means that the pool has none to give; the caller then gets the
    // same warning as for a search that ran out of steps.
    return context.json(typeof result === "string" ? unfinished : result);
  });
}

const unfinished: RedosAnalysisResult = {
  status: "incomplete",
  reason: null,
  findings: [],
  warnings: [{ reason: "budget-exhausted" }],
};
