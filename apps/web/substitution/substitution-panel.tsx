import { t } from "@sievelab/translations";
import type { TestStringRun } from "../editor/matches/index.ts";
import { describeFirstError } from "../match-information/index.ts";
import { isKeyboardHeld } from "../shortcuts/index.ts";
import { useAppSelector, useReplacementInputParser } from "../store/index.ts";
import { Announcement } from "../ui/index.ts";
import { ExtractionHint } from "./extraction-hint.tsx";
import { SubstitutionResultView } from "./substitution-result-view.tsx";
import { SubstitutionStatus } from "./substitution-status.tsx";
import { useSubstitution } from "./use-substitution.ts";

interface SubstitutionPanelProps {
  run: TestStringRun;
  extractionMode: boolean;
}

/** Replaces in the selected test string, or takes out of it, while the user types. */
export function SubstitutionPanel({ run, extractionMode }: SubstitutionPanelProps) {
  const { substString, extractionString } = useAppSelector(({ regexEditor }) => regexEditor);
  const { result: replacement, ...input } = useReplacementInputParser(
    run.regexData,
    extractionMode,
  );
  const defaultValue = extractionMode ? extractionString : substString;
  const { state, output } = useSubstitution({ run, replacement, extractionMode });
  const label = extractionMode ? t("Extraction") : t("Substitution");

  /** What is right needs no word: it gives as many texts as there are matches. */
  function describeReplacement(parsed: typeof replacement): string {
    return parsed?.patternError ? `${label}: ${describeFirstError(parsed.tokens)}` : "";
  }

  return (
    <>
      <SubstitutionResultView
        {...input}
        autoFocus={isKeyboardHeld()}
        label={label}
        defaultValue={defaultValue}
        extractionMode={extractionMode}
        output={output}
        resultPlaceholder={
          extractionMode && defaultValue === "" && <ExtractionHint flavor={run.regexData.flavor} />
        }
        metadata={<SubstitutionStatus state={state} />}
        error={state.status === "error"}
      />
      <Announcement value={replacement} describe={describeReplacement} />
    </>
  );
}
