import { t } from "@sievelab/translations";
import { hasTestStringContent } from "../regex-editor/regex-editor-state.ts";
import type { RootState } from "../root-state.ts";

/** So many names leave room for the rest of a dialog; the number counts all. */
const MOST_NAMES = 12;

/**
 * Says what others will read beside the pattern or the layers when they can read the workspace: texts that
 * are switched off are saved, too. Null when there is nothing.
 */
export function describeSharedContent(
  state: RootState,
  format: (count: number) => string,
): string | null {
  const content = listContent(state, format);
  return content && t("Whoever can read it also gets: {1}", content);
}

function listContent(
  { workspace, regexEditor, unitTests, textPipeline }: RootState,
  format: (count: number) => string,
): string | null {
  if (workspace.editorMode === "text-pipeline") {
    return textPipeline.initialInput ? t("the text before its changes") : null;
  }
  const { testStrings } = regexEditor;
  const names = testStrings.flatMap(({ name }) => name || []);
  if (names.length > MOST_NAMES) names.splice(MOST_NAMES, Number.POSITIVE_INFINITY, "…");
  const texts = t("Test strings ({1})", format(testStrings.length));
  const parts = [
    hasTestStringContent(testStrings) && [texts, names.join(", ")].filter(Boolean).join(": "),
    unitTests.tests.length > 0 && t("Unit tests ({1})", format(unitTests.tests.length)),
  ];
  return parts.filter(Boolean).join(" · ") || null;
}
