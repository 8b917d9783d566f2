/*
 * Draws the regex editor on a page whose store is filled from a pattern, its test strings and a
 * replacement, in substitution or extraction mode.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { getDefaultRegexConfig } from "../engines/index.ts";
import { drawPage } from "../frame/page-around.fixture.tsx";
import { createRegexEditorState, createTestString } from "../store/index.ts";
import { RegexEditor } from "../workbench/index.ts";

interface SubstitutionPageOptions {
  regex: string;
  texts: string[];
  /**
   * Goes into both `substString` and `extractionString`, so it shows in either mode.
   */
  replacement: string;
  mode?: "substitution" | "extraction";
  flavor?: RegexFlavor;
  flags?: string;
  maxExecutionTime?: number;
}

/** Shows the editor in a mode that makes another text of the test string. */
export function openSubstitutionPage({
  regex,
  texts,
  replacement,
  mode = "substitution",
  flavor = "pcre2",
  flags = "g",
  maxExecutionTime = 10_000,
}: SubstitutionPageOptions) {
  // Gives the root element the full height of the window; the document must already have a
  // `#root`, or this throws.
  document.getElementById("root")!.style.cssText = "display: flex; height: 100vh";
  return drawPage({
    element: <RegexEditor />,
    handle: { editorMode: mode, editorRegexSource: "regex-editor" },
    // Spreading the settings keeps all but the execution limit.
    change: ({ settings }) => ({
      settings: { ...settings, maxExecutionTime },
      regexEditor: createRegexEditorState({
        regex,
        configuration: { ...getDefaultRegexConfig(flavor), flags },
        testStrings: texts.map(createTestString),
        substString: replacement,
        extractionString: replacement,
      }),
    }),
  });
}
