/*
 * Lays out the pattern, the test strings or unit tests, and in some modes an output, as resizable
 * panels. The mode comes from the route and decides which panels there are. One MatchRun connects
 * them: the pattern panel reports its parses to it, the test strings work with it, and the output
 * shows the run selected in it.
 */
import { t } from "@sievelab/translations";
import { useState } from "react";
import { MatchRun, TestStringsPanel } from "../editor/matches/index.ts";
import { ResizableColumn, ResizablePanel } from "../frame/index.ts";
import { usePageValue } from "../page/index.ts";
import { useEditorRoute } from "../store/index.ts";
import { SubstitutionPanel } from "../substitution/index.ts";
import { UnitTestsPanel } from "../unit-tests/index.ts";
import styles from "./regex-editor.module.css";
import { RegexPanel } from "./regex-panel.tsx";

/** The page of the four regex modes. */
export function RegexEditor() {
  const { editorMode, editorRegexSource } = useEditorRoute();
  // Also narrows the type, so the code below deals with regex modes only.
  if (editorRegexSource !== "regex-editor" || editorMode === "text-pipeline") {
    throw new Error("RegexEditor must be rendered within a regex editor route");
  }
  const hasUnitTests = editorMode === "unit-tests";
  // The initializer runs on the first render only, so the run outlives a change of mode while the
  // page stays mounted. It also keeps the callback for RegexPanel the same between renders.
  const [run] = useState(() => new MatchRun());
  // Governs both the list of panels and the panel itself, which have to agree.
  const hasOutput = editorMode === "substitution" || editorMode === "extraction";
  return (
    <ResizableColumn
      className={styles.column}
      sizeKey="editor"
      fitFirstPanel
      panels={[
        { key: "regex", label: t("Regular Expression") },
        { key: "input", label: hasUnitTests ? t("Unit Tests") : t("Test Strings") },
        ...(hasOutput ? [{ key: "output", label: t("Output") }] : []),
      ]}
    >
      <ResizablePanel panelKey="regex">
        <RegexPanel onParse={run.setPattern} showMatches={!hasUnitTests} />
      </ResizablePanel>
      <ResizablePanel panelKey="input">
        {hasUnitTests ? <UnitTestsPanel /> : <TestStringsPanel run={run} readOnly={false} />}
      </ResizablePanel>
      {hasOutput && (
        <ResizablePanel panelKey="output">
          <OutputPanel key={editorMode} run={run} extractionMode={editorMode === "extraction"} />
        </ResizablePanel>
      )}
    </ResizableColumn>
  );
}

/** Apart from the page, which is not drawn again with every run. */
function OutputPanel({ run, extractionMode }: { run: MatchRun; extractionMode: boolean }) {
  // With nothing selected the panel stays empty.
  const selected = usePageValue(run.selected);
  return selected && <SubstitutionPanel run={selected} extractionMode={extractionMode} />;
}
