import { skipToken } from "@reduxjs/toolkit/query/react";
import { useEffect } from "react";
import { EngineErrorCode } from "../../engines/index.ts";
import {
  getErrorStatus,
  redosApi,
  useActiveRegexDetails,
  useAppSelector,
} from "../../store/index.ts";

/** How long to leave a server alone that is out of order, in milliseconds. */
const RETRY_PAUSE = 10_000;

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
  const isOutage = isError && getErrorStatus(error) >= 500;
  useEffect(() => {
    if (!isOutage) return;
    const timer = setTimeout(refetch, RETRY_PAUSE);
    return () => clearTimeout(timer);
  }, [isOutage, refetch]);

  return { result: currentData, isLoading: isFetching, isError };
}
