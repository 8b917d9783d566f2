import { t } from "@sievelab/translations";
import type { TestStringRun } from "../editor/matches/index.ts";
import { isKeyboardHeld } from "../shortcuts/index.ts";
import { useAppSelector, useReplacementInputParser } from "../store/index.ts";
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
  const { state, output } = useSubstitution({ run, replacement, extractionMode });
  return (
    <SubstitutionResultView
      {...input}
      autoFocus={isKeyboardHeld()}
      label={extractionMode ? t("Extraction") : t("Substitution")}
      defaultValue={extractionMode ? extractionString : substString}
      extractionMode={extractionMode}
      output={output}
      metadata={<SubstitutionStatus state={state} />}
      error={state.status === "error"}
    />
  );
}
