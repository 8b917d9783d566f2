/*
 * Explains a result in a popover: a summary first, then a card for each finding, a note for each
 * warning, and a way to the settings, which closes the popover. The wording comes from tables
 * keyed by kind, level and reason, while the affected tokens are cut out of the pattern. So the
 * pattern passed in must be the very text that the result was made for, or the offsets point at
 * the wrong characters.
 */
import { Popover } from "@base-ui/react/popover";
import type { RedosAnalysisResult, RedosFinding } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import { Settings } from "lucide-react";
import { type ComponentProps, useState } from "react";
import { settingsDialogHandle } from "../../connections/index.ts";
import { trackEvent } from "../../page/index.ts";
import { Divider, InfoPopover, NavButton, TranslatedText } from "../../ui/index.ts";
import styles from "./redos-findings-popover.module.css";
import { getMarkedPatternBottom } from "./redos-marks.ts";
import {
  redosComplexityLabels,
  redosFindingGuides,
  redosLevelLabels,
  redosWarningTexts,
} from "./redos-texts.ts";

interface RedosFindingsPopoverProps
  extends Pick<
    ComponentProps<typeof InfoPopover>,
    "trigger" | "tooltip" | "nativeButton" | "align" | "side"
  > {
  /** The text that was analysed. */
  pattern: string;
  result: RedosAnalysisResult;
}

/** Explains each finding, with what to do about it. */
export function RedosFindingsPopover({
  pattern,
  result,
  align = "center",
  side = "bottom",
  ...trigger
}: RedosFindingsPopoverProps) {
  // Measured anew at each opening, as the pattern may have moved or grown since the last one.
  const [top, setTop] = useState(0);
  return (
    <InfoPopover
      title={t("ReDoS Analysis")}
      className={styles.popover}
      align={align}
      side={side}
      top={top}
      onOpenChange={(isOpen) => {
        // In a window 800 pixels high, a pattern ending at 120 gives a top of 128, while one
        // ending at 500 gives 400, half of the window. With nothing underlined the bottom counts
        // as 0, so the top is 8.
        if (!isOpen) return;
        // It speaks of the pattern, which stays in sight unless that takes half of the window.
        setTop(Math.min(getMarkedPatternBottom() + 8, innerHeight / 2));
        trackEvent("tool.opened", { tool: "redos-analysis" });
      }}
      {...trigger}
    >
      <p>{describeRedosResult(result)}</p>
      {result.findings.length > 0 && <p>{t("The matches it finds are right all the same.")}</p>}
      {result.findings.map((finding) => (
        <RedosFindingCard key={JSON.stringify(finding)} pattern={pattern} finding={finding} />
      ))}
      {result.warnings.map(({ reason }) => {
        // The table is indexed by the reason, which also serves as the React key, so a reason
        // should occur once in a result.
        const { name, explanation } = redosWarningTexts[reason];
        return (
          <p key={reason} className={styles.warning}>
            <strong>{t("Incomplete analysis: {1}", t(name))}</strong>
            {t(explanation)}
          </p>
        );
      })}
      <Divider />
      <Popover.Close
        render={<NavButton icon={<Settings />} />}
        onClick={() => settingsDialogHandle.openWithPayload("analyzeRedos")}
      >
        {t("Edit ReDoS Settings")}
      </Popover.Close>
    </InfoPopover>
  );
}

function describeRedosResult({ findings, warnings }: RedosAnalysisResult): string {
  // Findings decide the text even when there are warnings as well; those still get their own notes
  // further down.
  if (findings.length > 0) {
    return t(
      "Potential ReDoS detected — a crafted input could make this pattern extremely slow to match, or hang. The affected tokens are underlined in the pattern.",
    );
  }
  return warnings.length > 0
    ? t("No ReDoS pattern detected, but analysis warnings were reported.")
    : t("No ReDoS pattern detected. The analyzer considers this pattern safe.");
}

function RedosFindingCard({ pattern, finding }: { pattern: string; finding: RedosFinding }) {
  const { kind, confidence, complexity, severity, highlights } = finding;
  // The advice depends on the kind of finding alone. The example is a pair, the risky form first
  // and its rewrite second, and is not taken from the user's pattern.
  const { description, example, fix, caution } = redosFindingGuides[kind];
  const [risky, safer] = example;
  // Copied before sorting, because sort works in place and the highlights belong to the result.
  // They are ordered by start, then by end, so ranges 4–6, 0–5 and 0–2 come out as 0–2, 0–5, 4–6.
  // A range that is empty or lies past the end of the pattern yields no text and is dropped.
  const tokens = [...highlights]
    .sort((a, b) => a.start - b.start || a.end - b.end)
    .map(({ start, end }) => ({ start, end, text: pattern.slice(start, end) }))
    .filter(({ text }) => text !== "");
  // The severity goes into a data attribute, for the stylesheet to pick up. The paragraph of
  // tokens is left out when no range gave any text.
  return (
    <section className={styles.card} data-severity={severity}>
      <div className={styles.facts}>
        <Fact text="Confidence: {1}" value={redosLevelLabels[confidence]} />
        <Fact text="Complexity: {1}" value={redosComplexityLabels[complexity]} />
        <Fact text="Severity: {1}" value={redosLevelLabels[severity]} />
      </div>
      <p>{t(description)}</p>
      {tokens.length > 0 && (
        <p className={styles.tokens}>
          {t("Affected tokens:")}
          {tokens.map(({ start, end, text }) => (
            <code key={`${start}-${end}`}>{text}</code>
          ))}
        </p>
      )}
      <p className={styles.tokens}>
        {t("Example rewrite:")}
        <code>{risky}</code>→<code>{safer}</code>
      </p>
      <p>
        <strong>{t("Fix:")}</strong> {t(fix)} {caution && t(caution)}
      </p>
    </section>
  );
}

/**
 * The text must hold the placeholder {1}, where the translated value is put in bold.
 */
function Fact({ text, value }: { text: TextKey; value: TextKey }) {
  return <TranslatedText text={text} ph1={<strong>{t(value)}</strong>} />;
}
