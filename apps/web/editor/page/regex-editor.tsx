/*
 * Parses the pattern of the store in one place and gives the outcome to both panels, so that the
 * pattern and the test strings work from the same parse.
 */
import { useAppSelector, useEditorRoute, useRegexInputParser } from "../../state/index.ts";
import { TestStringsPanel } from "../matches/index.ts";
import styles from "./editor-page.module.css";
import { useEditorPageTitle } from "./editor-page-meta.ts";
import { RegexPanel } from "./regex-panel.tsx";

/** The page of the four regex modes. */
export function RegexEditor() {
  const { editorMode, editorRegexSource } = useEditorRoute();
  // Throws instead of returning early, so the hooks after it are never skipped in a render that
  // completes.
  if (editorRegexSource !== "regex-editor" || editorMode === "text-pipeline") {
    throw new Error("RegexEditor must be rendered within a regex editor route");
  }
  useEditorPageTitle(editorMode);
  const input = useRegexInputParser(useAppSelector(({ regexEditor }) => regexEditor));
  return (
    <div className={styles.column}>
      <RegexPanel input={input} showMatches={editorMode !== "unit-tests"} />
      <TestStringsPanel regexData={input.result} readOnly={false} />
    </div>
  );
}
