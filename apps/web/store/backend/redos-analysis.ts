import type { RedosAnalysisRequest, RedosAnalysisResult } from "@sievelab/schemas";
import { api } from "./api.ts";

/** How long the user may go on typing before a pattern is sent, in milliseconds. */
const ANALYSIS_DELAY = 750;

/** Looks for patterns that could keep an engine busy. */
export const redosApi = api.injectEndpoints({
  endpoints: (build) => ({
    analyzeRegexRedos: build.query<RedosAnalysisResult, RedosAnalysisRequest>({
      async queryFn(body, { signal }, _, send) {
        await new Promise((resolve) => {
          setTimeout(resolve, ANALYSIS_DELAY);
          signal.addEventListener("abort", resolve);
        });
        if (signal.aborted) return { error: { status: "CUSTOM_ERROR", error: "Request aborted" } };
        const { data, error } = await send({ url: "/api/redos", method: "POST", body });
        return error ? { error } : { data: data as RedosAnalysisResult };
      },
      // A pattern that is no longer shown is not asked about any more.
      keepUnusedDataFor: 0,
    }),
  }),
});
