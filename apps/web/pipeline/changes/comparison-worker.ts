/*
 * Runs compareTexts on the two texts of a request and hands the result back as payload.
 */
import { serveRuns } from "@sievelab/worker-client";
import { compareTexts } from "./compare-texts.ts";

export interface ComparisonRequest {
  input: string;
  output: string;
}

serveRuns(({ input, output }: ComparisonRequest) => ({ payload: compareTexts(input, output) }));
