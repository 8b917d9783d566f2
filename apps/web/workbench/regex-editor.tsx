import { t } from "@sievelab/translations";
import { TestStringsPanel } from "../editor/matches/index.ts";
import { ResizableColumn, ResizablePanel } from "../frame/index.ts";
import { useAppSelector, useEditorRoute, useRegexInputParser } from "../store/index.ts";
import { useEditorPageTitle } from "./editor-page-meta.ts";
import { RegexPanel } from "./regex-panel.tsx";

/** The page of the four regex modes. */
export function RegexEditor() {
  const { editorMode, editorRegexSource } = useEditorRoute();
  if (editorRegexSource !== "regex-editor" || editorMode === "text-pipeline") {
    throw new Error("RegexEditor must be rendered within a regex editor route");
  }
  useEditorPageTitle(editorMode);
  const { result, ...input } = useRegexInputParser(
    useAppSelector(({ regexEditor }) => regexEditor),
  );
  return (
    <ResizableColumn
      sizeKey="editor"
      fitFirstPanel
      panels={[
        { key: "regex", label: t("Regular Expression") },
        { key: "input", label: t("Test Strings") },
      ]}
    >
      <ResizablePanel panelKey="regex">
        <RegexPanel {...input} showMatches={editorMode !== "unit-tests"} />
      </ResizablePanel>
      <ResizablePanel panelKey="input">
        <TestStringsPanel regexData={result} readOnly={false} />
      </ResizablePanel>
    </ResizableColumn>
  );
}
