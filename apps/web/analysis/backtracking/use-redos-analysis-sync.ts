import { useEffect } from "react";
import { EngineErrorCode } from "../../engines/index.ts";
import {
  useActiveRegexDetails,
  useAppSelector,
  useRedosAnalysisMutation,
} from "../../store/index.ts";

/** Has the active pattern analysed anew after each change. For the one component that shows its input. */
export function useRedosAnalysisSync(): void {
  const details = useActiveRegexDetails();
  const { regex: pattern = "", flavor, flags = "", delimiter = "" } = details ?? {};
  const isReady = details?.hasParsed && details.regexError !== EngineErrorCode.PATTERN_ERROR;
  const minimumSeverity = useAppSelector(({ settings }) => settings.redosAnalysisMinimumSeverity);
  const [analyze] = useRedosAnalysisMutation();

  useEffect(() => {
    if (!isReady || !flavor || pattern === "") return;
    const request = analyze({
      body: {
        pattern,
        parserOptions: { flavor, flags, delimiter },
        redosOptions: { minimumSeverity },
      },
    });
    return () => {
      // First, so that nobody sees it fail.
      request.reset();
      request.abort();
    };
  }, [analyze, isReady, pattern, flavor, flags, delimiter, minimumSeverity]);
}
