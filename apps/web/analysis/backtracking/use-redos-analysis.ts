import { skipToken } from "@reduxjs/toolkit/query/react";
import { EngineErrorCode } from "../../engines/index.ts";
import {
  getErrorStatus,
  redosApi,
  useActiveRegexDetails,
  useAppSelector,
} from "../../store/index.ts";
import { useRetry } from "../../ui/index.ts";

/** The analysis of the active pattern, asked for anew after each change. Whoever uses it shares it. */
export function useRedosAnalysis() {
  const details = useActiveRegexDetails();
  const { regex: pattern = "", flavor, flags = "", delimiter = "" } = details ?? {};
  const { analyzeRedos, redosAnalysisMinimumSeverity: minimumSeverity } = useAppSelector(
    ({ settings }) => settings,
  );
  const isReady = details?.hasParsed && details.regexError !== EngineErrorCode.PATTERN_ERROR;
  const { currentData, isFetching, isError, error, refetch } = redosApi.useAnalyzeRegexRedosQuery(
    analyzeRedos && isReady && flavor && pattern !== ""
      ? {
          pattern,
          parserOptions: { flavor, flags, delimiter },
          redosOptions: { minimumSeverity },
        }
      : skipToken,
  );

  // The pattern need not change for the user to learn that the server is back, or its database.
  useRetry(isError && getErrorStatus(error) >= 500, refetch);

  return { result: currentData, isLoading: isFetching, isError };
}
