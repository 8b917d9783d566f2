/*
 * Draws one row of the comparison: the converted pattern, its matches in the selected test string
 * and the text that the converted replacement gives. The row brings the conversion and its runs,
 * the source brings the test strings, and both are joined by the key of the test string. The
 * selection itself is held by the caller, so picking a tab goes out through onSelectKey and comes
 * back as selectedKey. The pattern can appear as soon as there is a conversion, while matches and
 * replaced text fill in as later rows arrive with more finished runs.
 */
import type { EditorView } from "@codemirror/view";
import type { PatternConversion } from "@sievelab/regex-converter";
import { createSubstitutionParserOptions } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { memo, useLayoutEffect, useMemo, useState } from "react";
import {
  emptyMatchGroupIndex,
  MatchGroupIndex,
  showMatches,
  TestStringEditor,
} from "../../../editor/matches/index.ts";
import { RegexInput } from "../../../editor/pattern/index.ts";
import { getRegexParserOptions, type MatchRunData } from "../../../engines/index.ts";
import { type RunStatus, TestStringTabs } from "../../../frame/index.ts";
import { MatchErrorBadge } from "../../../match-information/index.ts";
import { toRegexParseSummary } from "../../../store/index.ts";
import { SubstitutionResultView } from "../../../substitution/index.ts";
import { MetaList, MetaListItem, PanelHeading, Spinner } from "../../../ui/index.ts";
import type { ConverterSource } from "../converter-source.ts";
import styles from "./conversion-preview.module.css";
import type { ConverterRow, ConverterRun, RunOutcome } from "./run-converter-comparison.ts";

interface ConversionPreviewProps {
  id: string;
  /**
   * A new object arrives with each report of this flavour, so the memo of the component holds only
   * while other flavours report.
   */
  row: ConverterRow;
  source: ConverterSource;
  /** The test string in view. */
  selectedKey: string | undefined;
  /** Must be stable. */
  onSelectKey: (key: string) => void;
}

/** The converted pattern, and what it does with the test strings. */
export const ConversionPreview = memo(function ConversionPreview({
  id,
  row,
  source,
  selectedKey,
  onSelectKey,
}: ConversionPreviewProps) {
  const { conversion, error, status } = row;
  // Runs exist only for enabled test strings, so a key that is missing here belongs to one that is
  // switched off. Matching by position would go wrong as soon as a disabled test string stands
  // before an enabled one.
  const runs = useMemo(() => new Map(row.runs.map((run) => [run.key, run])), [row.runs]);
  // Stays undefined when there are no test strings. The tabs are then left out, while a converted
  // replacement is still shown, without a result.
  const testString = source.testStrings.find(({ key }) => key === selectedKey);
  const run = selectedKey === undefined ? undefined : runs.get(selectedKey);
  return (
    <section id={id} className={styles.preview} aria-label={t("Selected flavor preview")}>
      {!conversion && !error && (
        <p role="status" className={styles.waiting}>
          <Spinner size="small" aria-hidden />
          {t("Preparing conversion…")}
        </p>
      )}
      {conversion && <ConvertedPattern pattern={conversion.pattern} status={status} />}
      {conversion && testString && (
        <TestStringTabs
          testStrings={source.testStrings}
          selectedKey={testString.key}
          getStatus={(key) => getRunStatus(runs.get(key))}
          onSelect={onSelectKey}
          className={styles.panel}
          panelClassName={styles.text}
        >
          <MatchedText
            key={testString.key}
            testStringKey={testString.key}
            text={testString.value ?? ""}
            match={run?.match}
            pattern={conversion.pattern}
          />
        </TestStringTabs>
      )}
      {conversion?.replacement && (
        <ConvertedReplacement
          pattern={conversion.pattern}
          target={conversion.replacement.target}
          extractionMode={source.extractionMode}
          outcome={run?.replacement ?? null}
          isDisabled={testString?.disabled ?? false}
        />
      )}
    </section>
  );
});

/** What a tab says of its test string: how the last of its runs ended. */
function getRunStatus(run: ConverterRun | undefined): RunStatus {
  // A disabled test string has no run and so shows as blocked.
  if (!run) return "blocked";
  const { match, replacement } = run;
  // A match that failed, waits or was left out decides the tab alone, since a replacement runs
  // only after a successful match.
  if (match.status !== "success") return match.status;
  // Comes before the replacement: a search without matches reads as negative even if the
  // replacement ran and ended well.
  if (match.count === 0) return "negative";
  // With matches found, the replacement has the last word: 2 matches and a replacement that timed
  // out give "error". Null means there is nothing to replace, so the match alone makes it
  // "success".
  return replacement?.status ?? "success";
}

function ConvertedPattern({
  pattern: { target },
  status,
}: {
  pattern: PatternConversion;
  status: ConverterRow["status"];
}) {
  const { regex, flavor, flags, delimiter = "" } = target;
  // Depends on the three plain values and not on the target object, so equal values keep the same
  // options object from one render to the next.
  const parserOptions = useMemo(
    () => getRegexParserOptions({ flavor, flags, delimiter }),
    [flavor, flags, delimiter],
  );
  return (
    <div className={styles.pattern}>
      <PanelHeading text={t("Regular expression")}>
        <MetaList>{status !== "done" && <PendingFact status={status} />}</MetaList>
      </PanelHeading>
      <RegexInput
        readOnly
        className={styles.input}
        ariaLabel={t("Converted pattern")}
        regex={regex}
        parserOptions={parserOptions}
      />
    </div>
  );
}

/**
 * The type leaves out "done", so callers have to rule that status out before they render this.
 */
function PendingFact({ status }: { status: "queued" | "running" }) {
  return <MetaListItem>{status === "queued" ? t("Queued") : t("Processing…")}</MetaListItem>;
}

/**
 * The editor is read-only, so input has nowhere to go. Being defined once, the handler is the same
 * function on every render.
 */
const ignore = () => {};

interface MatchedTextProps {
  testStringKey: string;
  text: string;
  /** Absent for a test string that is switched off. */
  match: RunOutcome<MatchRunData> | undefined;
  pattern: PatternConversion;
}

function MatchedText({ testStringKey, text, match, pattern }: MatchedTextProps) {
  // Null until the editor hands over its view through onCreate. Setting it renders again, which
  // lets the effect below show matches that were already there.
  const [view, setView] = useState<EditorView | null>(null);
  // Three cases: a finished match gives its own index, a queued or running one gives null, and the
  // rest (failed, blocked or switched off) give the shared empty index. Null thus keeps "not known
  // yet" apart from "nothing to show".
  const lookup = useMemo(() => {
    if (match?.status === "success") return new MatchGroupIndex(match.data.result);
    return match?.status === "queued" || match?.status === "running" ? null : emptyMatchGroupIndex;
  }, [match]);
  // After the text, which the editor gets in a layout effect too: a new one has other matches.
  useLayoutEffect(() => {
    if (view) showMatches(view, lookup);
  }, [view, lookup]);
  return (
    <TestStringEditor
      readOnly
      testStringKey={testStringKey}
      testString={text}
      subpatternByNumber={pattern.targetParse.state.tables.subpatternByNumber}
      onInput={ignore}
      view={view}
      onCreate={setView}
    />
  );
}

interface ConvertedReplacementProps {
  pattern: PatternConversion;
  target: string;
  extractionMode: boolean;
  /**
   * Null when there is no run for the selected test string, or when the source has no replacement.
   * Neither counts as a result or as an error below.
   */
  outcome: ConverterRun["replacement"];
  /** The test string is switched off. */
  isDisabled: boolean;
}

function ConvertedReplacement({
  pattern: { target: regexData, targetParse },
  target,
  extractionMode,
  outcome,
  isDisabled,
}: ConvertedReplacementProps) {
  // The replacement is parsed against the converted pattern, not the source, because its group
  // references have to fit that one. Every report of a comparison carries the same conversion
  // object, so these options last while runs come in.
  const parserOptions = useMemo(
    () => createSubstitutionParserOptions(toRegexParseSummary(targetParse, regexData)),
    [targetParse, regexData],
  );
  return (
    <SubstitutionResultView
      readOnly
      className={styles.panel}
      label={extractionMode ? t("Extraction") : t("Substitution")}
      extractionMode={extractionMode}
      defaultValue={target}
      parserOptions={parserOptions}
      text={outcome?.status === "success" ? outcome.data.result : ""}
      hasResult={outcome?.status === "success"}
      error={outcome?.status === "error"}
      metadata={
        isDisabled ? (
          <MetaListItem>{t("Disabled")}</MetaListItem>
        ) : outcome?.status === "error" ? (
          <MatchErrorBadge matchError={outcome.error} />
        ) : outcome?.status === "queued" || outcome?.status === "running" ? (
          <PendingFact status={outcome.status} />
        ) : null
      }
    />
  );
}
