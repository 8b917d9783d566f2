import type { EngineErrorValue } from "@sievelab/worker-client";
import type { SubstWorkerResult } from "../engines/index.ts";

/** How a substitution stands. */
export type SubstitutionState =
  | { status: "idle" }
  | { status: "running" }
  | { status: "error"; error: EngineErrorValue }
  | ({ status: "success" } & Omit<SubstWorkerResult, "result">);
