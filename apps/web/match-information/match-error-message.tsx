/*
 * Turns the error value of a failed run into a message and offers of what to do next. The checks
 * go from the special to the general: an engine that did not start, a timeout, a backtracking
 * limit, errors that the engine's message explains, and last whatever is left, which is also
 * reported. A timeout and a backtracking limit share one notice, which words the first as a guess.
 */
import { hasRealHost } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import type { EngineErrorValue } from "@sievelab/worker-client";
import { memo, useEffect } from "react";
import { SettingsDialogTrigger } from "../connections/index.ts";
import {
  EngineErrorCode,
  getEngineErrorMessage,
  isOutOfMemoryError,
  isRegexTooLargeError,
} from "../engines/index.ts";
import { ISSUE_TRACKER_URL, reportEngineFailure } from "../page/index.ts";
import { selectSelectedTestString, useAppSelector, useEditorCapability } from "../store/index.ts";
import { Button, Link, TranslatedText } from "../ui/index.ts";
import { isBacktrackingLimit } from "./match-errors.ts";
import { MatchHelpLinks } from "./match-help-links.tsx";

/** Errors of which the engine's own message says all there is to say. */
const explainedErrors = new Set<EngineErrorValue>([
  EngineErrorCode.PATTERN_ERROR,
  EngineErrorCode.MATCH_RESULT_MEMORY_ERROR,
  EngineErrorCode.PCRE2_ERROR_BADUTFOFFSET,
  EngineErrorCode.PCRE_ERROR_BADUTF8_OFFSET,
  EngineErrorCode.PCRE2_ERROR_RECURSELOOP,
  EngineErrorCode.PCRE_ERROR_RECURSELOOP,
  EngineErrorCode.PCRE2_ERROR_DEPTHLIMIT,
  EngineErrorCode.PCRE_ERROR_RECURSIONLIMIT,
  EngineErrorCode.POSIX_ERROR_COMPLEXITY,
  EngineErrorCode.JAVA_STACK_ERROR,
]);

/** Says in plain words why a run failed, and what can be done about it. */
export const MatchErrorMessage = memo(function MatchErrorMessage({
  matchError,
}: {
  matchError: EngineErrorValue;
}) {
  // A failed start says nothing about the pattern, so this returns before the help links, whose
  // prompt would ask for a fix of the regex.
  if (matchError === EngineErrorCode.FAILED_TO_INITIALIZE_ENGINE) {
    return (
      <ReportableError
        text="Unable to initialize the regex engine! Please try again in a moment. If the issue persists, please {1} with details."
        textWithoutLink="Unable to initialize the regex engine! Please try again in a moment."
      />
    );
  }
  // A timeout proves only that the time ran out, so the notice is told to assume. On the next line
  // the engine counted its own attempts, and the cause is stated as a fact.
  if (matchError === EngineErrorCode.TIMEOUT_ERROR) return <BacktrackingNotice isAssumed />;
  if (isBacktrackingLimit(matchError)) return <BacktrackingNotice />;
  // An error that passes none of these three tests goes to UnknownError, which shows the bare
  // value.
  const isExplained =
    explainedErrors.has(matchError) ||
    isRegexTooLargeError(matchError) ||
    isOutOfMemoryError(matchError);
  return (
    <>
      {isExplained ? (
        <p>{getEngineErrorMessage(matchError)}</p>
      ) : (
        <UnknownError matchError={matchError} />
      )}
      <MatchHelpLinks
        source="match-error"
        prompt={t("Fix this error in the current regex: {1}", getEngineErrorMessage(matchError))}
      />
    </>
  );
});

/** In UTF-16 code units; through a longer text also a plain word may take its time. */
const LONG_TEXT = 1_000_000;

/**
 * The text is named as a possible cause only when it is long; a limit that the engine itself
 * reached uses neither wording.
 */
const timeoutTexts: Record<"long" | "short", TextKey> = {
  long: "This regex took too long to finish. The text may be long for the time limit, or the regex may have catastrophic backtracking.",
  short: "This regex took too long to finish. It may have catastrophic backtracking.",
};
const backtrackingText: TextKey = "Catastrophic backtracking stopped this regex.";

/** `isAssumed` when only the time that it took speaks for it. */
function BacktrackingNotice({ isAssumed = false }: { isAssumed?: boolean }) {
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);
  // Gives a boolean rather than the text, so the result changes only when the length crosses the
  // limit. A missing value counts as length 0, and exactly 1,000,000 units are already long.
  const isTextLong = useAppSelector(
    (state) => (selectSelectedTestString(state).value?.length ?? 0) >= LONG_TEXT,
  );
  // Every status but `hidden` shows the hint, whereas the debugger button in MatchHelpLinks asks
  // for `available`.
  const hasAnalysis = useEditorCapability("redos-analysis", "contextual").status !== "hidden";
  return (
    <>
      <p>{t(isAssumed ? timeoutTexts[isTextLong ? "long" : "short"] : backtrackingText)}</p>
      <MatchHelpLinks
        source="backtracking"
        prompt={t("Reduce backtracking so this regex finishes on the attached input.")}
        showDebugger
      />
      {isAssumed && !isEmbedded && (
        <SettingsDialogTrigger
          payload="maxExecutionTime"
          render={<Button variant="text" text={t("Adjust timeout")} />}
        />
      )}
      {hasAnalysis && (
        <p>
          {t(
            "Review the ReDoS findings to determine whether your expression is vulnerable or simply inefficient.",
          )}
        </p>
      )}
    </>
  );
}

function UnknownError({ matchError }: { matchError: EngineErrorValue }) {
  // Reporting must not happen while rendering. With the error as the dependency, a new render with
  // the same value does not report it again, but another value does.
  useEffect(() => {
    console.error("Match error reported by engine:", matchError);
    reportEngineFailure("match", matchError);
  }, [matchError]);
  return (
    <>
      <ReportableError
        text="Your expression caused an unhandled error. Please {1} with the expression that caused this error."
        textWithoutLink="Your expression caused an unhandled error."
      />
      <strong>{matchError}</strong>
    </>
  );
}

/** An error that the makers would like to hear of, once there is a place to tell them. */
function ReportableError({ text, textWithoutLink }: { text: TextKey; textWithoutLink: TextKey }) {
  // The main text holds {1} for the link, so leaving out the link alone would tear a gap into the
  // sentence; hence the second text.
  if (!hasRealHost(ISSUE_TRACKER_URL)) return <p>{t(textWithoutLink)}</p>;
  const link = (
    <Link absolute to={ISSUE_TRACKER_URL} withExternalIcon>
      {t("open an issue")}
    </Link>
  );
  return <TranslatedText tag="p" text={text} ph1={link} />;
}
