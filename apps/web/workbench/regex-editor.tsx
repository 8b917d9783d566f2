import { t } from "@sievelab/translations";
import { useDeferredValue, useMemo, useState } from "react";
import { type TestStringRun, TestStringsPanel } from "../editor/matches/index.ts";
import { ResizableColumn, ResizablePanel } from "../frame/index.ts";
import { createPageValue, type PageValue, usePageValue } from "../page/index.ts";
import { useAppSelector, useEditorRoute, useRegexInputParser } from "../store/index.ts";
import { SubstitutionPanel } from "../substitution/index.ts";
import { UnitTestsPanel } from "../unit-tests/index.ts";
import styles from "./regex-editor.module.css";
import { RegexPanel } from "./regex-panel.tsx";

/** The page of the four regex modes. */
export function RegexEditor() {
  const { editorMode, editorRegexSource } = useEditorRoute();
  if (editorRegexSource !== "regex-editor" || editorMode === "text-pipeline") {
    throw new Error("RegexEditor must be rendered within a regex editor route");
  }
  const hasUnitTests = editorMode === "unit-tests";
  const { result, ...input } = useRegexInputParser(
    useAppSelector(({ regexEditor }) => regexEditor),
  );
  const [run] = useState(() => createPageValue<TestStringRun | null>(null));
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
        <RegexPanel {...input} showMatches={!hasUnitTests} />
      </ResizablePanel>
      <ResizablePanel panelKey="input">
        {hasUnitTests ? (
          <UnitTestsPanel />
        ) : (
          <TestStringsPanel regexData={result} readOnly={false} onRunChange={run.set} />
        )}
      </ResizablePanel>
      {hasOutput && (
        <ResizablePanel panelKey="output">
          <OutputPanel key={editorMode} run={run} extractionMode={editorMode === "extraction"} />
        </ResizablePanel>
      )}
    </ResizableColumn>
  );
}

/**
 * Apart from the page, which is not drawn again with every key press. The panel itself follows once
 * the letter and its matches are painted: its result comes later still.
 */
function OutputPanel({
  run,
  extractionMode,
}: {
  run: PageValue<TestStringRun | null>;
  extractionMode: boolean;
}) {
  const current = useDeferredValue(usePageValue(run));
  return useMemo(
    () => current && <SubstitutionPanel run={current} extractionMode={extractionMode} />,
    [current, extractionMode],
  );
}
