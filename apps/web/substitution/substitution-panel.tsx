/*
 * Shows a replacement or an extraction template together with what it makes of the selected test
 * string. A store hook supplies the parsed template, which goes with the match run into
 * `useSubstitution`; the state that comes back decides the metadata, the error mark and whether
 * the result can be copied. Both modes share this path and differ in the string they read and in
 * their wording.
 */
import { t } from "@sievelab/translations";
import type { TestStringRun } from "../editor/matches/index.ts";
import {
  describeFirstError,
  MatchErrorBadge,
  ReplacementErrorBadge,
} from "../match-information/index.ts";
import { useDurationFormatter, useNumberFormat } from "../page/index.ts";
import { isKeyboardHeld } from "../shortcuts/index.ts";
import { useAppSelector, useReplacementInputParser } from "../store/index.ts";
import { Announcement, MetaListItem } from "../ui/index.ts";
import { ExtractionHint } from "./extraction-hint.tsx";
import { SubstitutionResultView } from "./substitution-result-view.tsx";
import { type SubstitutionState, useSubstitution } from "./use-substitution.ts";

interface SubstitutionPanelProps {
  run: TestStringRun;
  extractionMode: boolean;
}

/** Replaces in the selected test string, or takes out of it, while the user types. */
export function SubstitutionPanel({ run, extractionMode }: SubstitutionPanelProps) {
  const { substString, extractionString } = useAppSelector(({ regexEditor }) => regexEditor);
  // The remaining props go to the view; those from `useSubstitution` are spread after them and win
  // where names clash.
  const { result: replacement, ...input } = useReplacementInputParser(
    run.regexData,
    extractionMode,
  );
  const defaultValue = extractionMode ? extractionString : substString;
  const { state, ...result } = useSubstitution({ run, replacement, extractionMode });
  const label = extractionMode ? t("Extraction") : t("Substitution");
  // The pattern's own error stands above it.
  const isAtFault = state.status === "error" && run.match.error === null;

  /** What is right needs no word: it gives as many texts as there are matches. */
  function describeReplacement(parsed: typeof replacement): string {
    // A missing parse result gives the empty string too.
    return parsed?.patternError ? `${label}: ${describeFirstError(parsed.tokens)}` : "";
  }

  // An error in the replacement gets its own badge if the pattern itself has none; otherwise
  // `SubstitutionStatus` shows the error of the state. The hint is offered for an empty extraction
  // template, not for an empty replacement.
  return (
    <>
      <SubstitutionResultView
        {...input}
        {...result}
        autoFocus={isKeyboardHeld()}
        documentKey={extractionMode ? "extraction" : "replacement"}
        label={label}
        defaultValue={defaultValue}
        extractionMode={extractionMode}
        hasResult={state.status === "running" || state.status === "success"}
        resultPlaceholder={
          extractionMode && defaultValue === "" && <ExtractionHint flavor={run.regexData.flavor} />
        }
        metadata={
          isAtFault && replacement?.patternError ? (
            <ReplacementErrorBadge tokens={replacement.tokens} />
          ) : (
            <SubstitutionStatus state={state} />
          )
        }
        error={state.status === "error"}
      />
      <Announcement value={replacement} describe={describeReplacement} />
    </>
  );
}

/** What came of a substitution, as items of a list of facts. */
function SubstitutionStatus({ state }: { state: SubstitutionState }) {
  // Both hooks stand before the early returns, as React needs the same hooks in the same order on
  // every render.
  const format = useNumberFormat();
  const formatDuration = useDurationFormatter();
  if (state.status === "idle") return null;
  if (state.status === "running") return <MetaListItem>{t("Processing...")}</MetaListItem>;
  if (state.status === "error") return <MatchErrorBadge matchError={state.error} />;
  // A count of 0 reads "No replacements", 1 takes the singular, and 2 the plural with the
  // formatted number.
  const { replacements, time } = state;
  return (
    <>
      <MetaListItem truncate emphasis="strong">
        {replacements === 0
          ? t("No replacements")
          : t(replacements === 1 ? "{1} replacement" : "{1} replacements", format(replacements))}
      </MetaListItem>
      <MetaListItem truncate>{formatDuration(time)}</MetaListItem>
    </>
  );
}
