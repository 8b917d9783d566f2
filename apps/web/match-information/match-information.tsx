/*
 * Chooses one of four views from the state of the match run: an error, the matches, a quiet
 * placeholder, or the notice that nothing matched, with help. The order of the checks decides
 * which one wins. The parts for errors, matches and hidden differences are loaded late, after the
 * first view.
 */
import { t } from "@sievelab/translations";
import { firstView, useMatchRunState } from "../page/index.ts";
import { useAppSelector } from "../store/index.ts";
import { createLateComponent, EmptyState, loadAfter } from "../ui/index.ts";
import { MatchHelpLinks } from "./match-help-links.tsx";
import styles from "./match-information.module.css";

const MatchErrorMessage = createLateComponent(
  loadAfter(firstView, async () => (await import("./match-error-message.tsx")).MatchErrorMessage),
);
const HiddenDifferenceNotice = createLateComponent(
  loadAfter(
    firstView,
    async () => (await import("./hidden-difference-notice.tsx")).HiddenDifferenceNotice,
  ),
);
const MatchList = createLateComponent(
  loadAfter(firstView, async () => (await import("./match-list.tsx")).MatchList),
);

/** Lists what the pattern found in the selected test string, or says why there is nothing. */
export function MatchInformation() {
  const { status, result, error } = useMatchRunState();
  const hasRegex = useAppSelector(({ regexEditor }) => regexEditor.regex !== "");

  // Comes first, so an error is shown even when a result with matches is there as well.
  if (error !== null) {
    return (
      <div className={styles.error}>
        <MatchErrorMessage matchError={error} />
      </div>
    );
  }
  // The last matches stay while the next run is awaited.
  if (hasRegex && result && result.matchCount > 0) return <MatchList result={result} />;
  // Without the check of the status, a first run still under way would be announced as one without
  // matches. Past this point the regex is not empty and the run has succeeded.
  if (!hasRegex || status !== "success") {
    return (
      <EmptyState isQuiet>
        {t("Detailed match information will be displayed here automatically.")}
      </EmptyState>
    );
  }
  return (
    <EmptyState
      isQuiet
      actions={
        <MatchHelpLinks
          source="no-match"
          prompt={t("Make the current regex match this input.")}
          showDebugger
        />
      }
    >
      {t("No matches in this test string.")}
      <HiddenDifferenceNotice result={result} />
    </EmptyState>
  );
}
