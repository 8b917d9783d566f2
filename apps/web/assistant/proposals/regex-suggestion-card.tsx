/*
 * Puts together what an answer proposes for a regex: the pattern, a substitution or extraction
 * template, the results of a check, and examples to take over. `RegexSuggestionCard` picks the
 * parts by the suggestion's `changes` and `verification`. The pattern and the template each have
 * their own actions and their own field in the assistant state that tells whether they are
 * applied, so either can be taken without the other. A warning is added once the editor has moved
 * on since the check.
 */
import { parseRegex, parseReplacement } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { useMemo } from "react";
import { getRegexParserOptions } from "../../engines/index.ts";
import { RegexDisplay, RegexTokenText } from "../../regex-display/index.ts";
import { useAppSelector } from "../../store/index.ts";
import { Callout } from "../../ui/index.ts";
import { isRegexCheckStale } from "../checks/check-snapshots.ts";
import type { RegexCandidate, RegexSuggestion } from "../state/assistant-records.ts";
import { useAssistant } from "../state/assistant-selectors.ts";
import { ApplyUndoButton } from "./apply-undo-button.tsx";
import { ProposedTestStrings, ProposedUnitTests } from "./proposed-examples.tsx";
import { RegexCheckResults } from "./regex-check-results.tsx";
import styles from "./regex-suggestion-card.module.css";
import { useRegexActions, useTemplateActions } from "./use-regex-actions.ts";

interface SuggestionProps {
  suggestion: RegexSuggestion;
}

/**
 * Shown for a checked pattern even if it changes nothing, so that the results have something to
 * refer to; the button to apply it is then left out.
 */
function ProposedRegex({ suggestion }: SuggestionProps) {
  const { regex, flags, delimiter, flavor } = suggestion.candidate;
  const { apply, undo } = useRegexActions(suggestion);
  const isApplied = useAssistant((assistant) => assistant.regex.appliedRegex !== null);
  return (
    <section aria-label={t("Proposed regex")}>
      <h3>{t("Regex")}</h3>
      <div className={styles.proposed}>
        <RegexDisplay {...{ regex, flags, delimiter, flavor }} />
        {suggestion.changes.regex && (
          <ApplyUndoButton
            isApplied={isApplied}
            applyLabel={t("Apply regex")}
            undoLabel={t("Undo regex change")}
            onApply={apply}
            onUndo={undo}
          />
        )}
      </div>
    </section>
  );
}

/**
 * Functions and not plain objects, so that `t` runs when a template is rendered and not once when
 * the module loads.
 */
const templateTexts = {
  substitution: () => ({
    section: t("Proposed substitution"),
    heading: t("Substitution"),
    applyLabel: t("Apply substitution"),
    undoLabel: t("Undo substitution change"),
  }),
  extraction: () => ({
    section: t("Proposed extraction"),
    heading: t("Extraction"),
    applyLabel: t("Apply extraction"),
    undoLabel: t("Undo extraction change"),
  }),
};

/** Reads a template by the groups of the proposed pattern. */
function tokenizeTemplate(candidate: RegexCandidate, template: string) {
  // The parser options come from the candidate as well, not from the editor, whose settings can
  // differ from the proposed ones.
  const pattern = parseRegex(candidate.regex, getRegexParserOptions(candidate));
  return parseReplacement(template, pattern).tokens;
}

function ProposedTemplate({ suggestion }: SuggestionProps) {
  const { candidate } = suggestion;
  // Everything but an extraction is treated as a substitution. The word then serves as the
  // candidate's field, the key into `templateTexts` and the argument for the actions, so the names
  // have to agree in all of these.
  const kind = candidate.operation === "extraction" ? "extraction" : "substitution";
  const template = candidate[kind];
  // Parses the pattern and the template, so the tokens are kept until one of them changes;
  // applying or undoing renders again without new parsing.
  const tokens = useMemo(() => tokenizeTemplate(candidate, template), [candidate, template]);
  const { apply, undo } = useTemplateActions(suggestion, kind);
  // One field serves both kinds of template, unlike the texts, which differ by `kind`.
  const isApplied = useAssistant((assistant) => assistant.regex.appliedReplacement !== null);
  // `labels` is what remains, the two tooltips, and is spread onto the button. A text added to
  // `templateTexts` would go there too unless it is taken out here. An empty template is a
  // proposal like any other and is shown as "(empty)".
  const { section, heading, ...labels } = templateTexts[kind]();
  return (
    <section aria-label={section}>
      <h3>{heading}</h3>
      <div className={styles.proposed}>
        <code className={styles.template}>
          {template === "" ? t("(empty)") : <RegexTokenText tokens={tokens} />}
        </code>
        <ApplyUndoButton {...labels} isApplied={isApplied} onApply={apply} onUndo={undo} />
      </div>
    </section>
  );
}

/** Everything that an answer proposes for the pattern, with what came of trying it. */
export function RegexSuggestionCard({ suggestion }: SuggestionProps) {
  // The pattern appears for a change or a check, the template for a change alone. The two lists of
  // examples are always rendered and hide themselves when they are empty.
  const { changes, verification } = suggestion;
  const isStale = useAppSelector(isRegexCheckStale);
  return (
    <>
      {(changes.regex || verification) && <ProposedRegex suggestion={suggestion} />}
      {changes.replacement && <ProposedTemplate suggestion={suggestion} />}
      {verification && <RegexCheckResults check={verification.result} />}
      {isStale && (
        <Callout tone="warning">
          {t("The editor changed since this check. Results reflect the earlier state.")}
        </Callout>
      )}
      <ProposedTestStrings suggestion={suggestion} />
      <ProposedUnitTests suggestion={suggestion} />
    </>
  );
}
