import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { memo, useState } from "react";
import { RedosAnalysisIndicator } from "../analysis/index.ts";
import { MatchStatusBar } from "../editor/matches/index.ts";
import {
  CurrentRegexInfoBadge,
  RegexInput,
  treeviewHoverPlugin,
  useRegexPasteHandler,
} from "../editor/pattern/index.ts";
import { useMatchRunState } from "../page/index.ts";
import { useKeyboardAtStart } from "../shortcuts/index.ts";
import { useActiveRegexEditor, useAppSelector, type useRegexInputParser } from "../store/index.ts";
import { MetaList, PanelHeading } from "../ui/index.ts";
import styles from "./regex-panel.module.css";

interface RegexPanelProps
  extends Pick<ReturnType<typeof useRegexInputParser>, "parserOptions" | "onChange"> {
  /** Tells what came of the pattern; unit tests have results of their own. */
  showMatches: boolean;
}

/** The pattern with its heading and the facts about it. */
export const RegexPanel = memo(function RegexPanel({
  parserOptions,
  onChange,
  showMatches,
}: RegexPanelProps) {
  const regex = useAppSelector(({ regexEditor }) => regexEditor.regex);
  const { update } = useActiveRegexEditor();
  const handlePaste = useRegexPasteHandler();
  const [view, setView] = useState<EditorView | null>(null);
  useKeyboardAtStart();
  const hasFailed = useMatchRunState().status === "error";
  return (
    <section className={styles.panel} aria-labelledby="regex-heading">
      <PanelHeading id="regex-heading" text={t("Regular Expression")}>
        <MetaList wrap={false} error={showMatches && regex !== "" && hasFailed}>
          {showMatches && <MatchStatusBar />}
          <CurrentRegexInfoBadge />
          <RedosAnalysisIndicator view={view} />
        </MetaList>
      </PanelHeading>
      <RegexInput
        className={styles.input}
        regex={regex}
        parserOptions={parserOptions}
        extensions={treeviewHoverPlugin}
        onCreate={setView}
        onRegexChange={onChange}
        onRegexPaste={handlePaste}
        onDelimiterChange={(delimiter) => update({ delimiter })}
        onFlagsChange={(flags) => update({ flags })}
      />
    </section>
  );
});
