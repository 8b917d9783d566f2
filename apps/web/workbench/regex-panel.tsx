/*
 * Draws the pattern input under a heading that gathers the match status, the regex info and the
 * ReDoS indicator. The pattern's data comes from the store, and the input passes its parses on
 * through onParse. It also hands up its editor view once created, which the indicator needs.
 */
import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { memo, useState } from "react";
import { RedosAnalysisIndicator } from "../analysis/index.ts";
import { MatchAnnouncement, MatchStatusBar } from "../editor/matches/index.ts";
import { ActiveRegexInput, CurrentRegexInfoBadge } from "../editor/pattern/index.ts";
import { useMatchRunState } from "../page/index.ts";
import { useKeyboardAtStart } from "../shortcuts/index.ts";
import { type RegexParseSummary, shallowEqual, useAppSelector } from "../store/index.ts";
import { MetaList, PanelHeading } from "../ui/index.ts";
import styles from "./regex-panel.module.css";

interface RegexPanelProps {
  /** Hears of every parse of the pattern. Must be stable. */
  onParse?: (result: RegexParseSummary) => void;
  /** Tells what came of the pattern; unit tests have results of their own. */
  showMatches: boolean;
}

/** The pattern with its heading and the facts about it. */
export const RegexPanel = memo(function RegexPanel({ onParse, showMatches }: RegexPanelProps) {
  // The selector builds a new object on each call. Without the shallow comparison each change in
  // the store would draw the panel again, not just one of these four values.
  const data = useAppSelector(
    ({ regexEditor: { regex, flavor, flags, delimiter } }) => ({ regex, flavor, flags, delimiter }),
    shallowEqual,
  );
  // Null until the input has created its editor, so the indicator is first drawn without a view.
  // Setting it draws the panel again with one.
  const [view, setView] = useState<EditorView | null>(null);
  useKeyboardAtStart();
  // Marks the heading only when matches are shown and the pattern is not empty, so an empty input
  // is not shown as an error.
  const hasFailed = useMatchRunState().status === "error";
  return (
    <section className={styles.panel} aria-labelledby="regex-heading">
      <PanelHeading id="regex-heading" text={t("Regular Expression")}>
        <MetaList wrap={false} error={showMatches && data.regex !== "" && hasFailed}>
          {showMatches && <MatchStatusBar />}
          <CurrentRegexInfoBadge />
          <RedosAnalysisIndicator view={view} />
        </MetaList>
      </PanelHeading>
      {showMatches && <MatchAnnouncement />}
      <ActiveRegexInput
        className={styles.input}
        data={data}
        onParse={onParse}
        documentKey="pattern"
        onCreate={setView}
        opensSubstitution
      />
    </section>
  );
});
