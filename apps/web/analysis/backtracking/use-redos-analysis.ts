import { skipToken } from "@reduxjs/toolkit/query/react";
import { useEffect } from "react";
import { EngineErrorCode } from "../../engines/index.ts";
import {
  getErrorStatus,
  redosApi,
  useActiveRegexDetails,
  useAppSelector,
} from "../../store/index.ts";

/** How long to leave a server alone that cannot be reached, in milliseconds. */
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

  // The pattern need not change for the user to learn that the server is back.
  const isUnreachable = isError && getErrorStatus(error) === 503;
  useEffect(() => {
    if (!isUnreachable) return;
    const timer = setTimeout(refetch, RETRY_PAUSE);
    return () => clearTimeout(timer);
  }, [isUnreachable, refetch]);

  return { result: currentData, isLoading: isFetching, isError };
}
