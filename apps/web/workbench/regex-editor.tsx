import { t } from "@sievelab/translations";
import { TestStringsPanel } from "../editor/matches/index.ts";
import { ResizableColumn, ResizablePanel } from "../frame/index.ts";
import { useAppSelector, useEditorRoute, useRegexInputParser } from "../store/index.ts";
import { UnitTestsPanel } from "../unit-tests/index.ts";
import { useEditorPageTitle } from "./editor-page-meta.ts";
import { RegexPanel } from "./regex-panel.tsx";

/** The page of the four regex modes. */
export function RegexEditor() {
  const { editorMode, editorRegexSource } = useEditorRoute();
  if (editorRegexSource !== "regex-editor" || editorMode === "text-pipeline") {
    throw new Error("RegexEditor must be rendered within a regex editor route");
  }
  useEditorPageTitle(editorMode);
  const hasUnitTests = editorMode === "unit-tests";
  const { result, ...input } = useRegexInputParser(
    useAppSelector(({ regexEditor }) => regexEditor),
  );
  return (
    <ResizableColumn
      sizeKey="editor"
      fitFirstPanel
      panels={[
        { key: "regex", label: t("Regular Expression") },
        { key: "input", label: hasUnitTests ? t("Unit Tests") : t("Test Strings") },
      ]}
    >
      <ResizablePanel panelKey="regex">
        <RegexPanel {...input} showMatches={!hasUnitTests} />
      </ResizablePanel>
      <ResizablePanel panelKey="input">
        {hasUnitTests ? (
          <UnitTestsPanel />
        ) : (
          <TestStringsPanel regexData={result} readOnly={false} />
        )}
      </ResizablePanel>
    </ResizableColumn>
  );
}
