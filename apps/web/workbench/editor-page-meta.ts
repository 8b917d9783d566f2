import type { EditorMode } from "@sievelab/shared";
import { getFlavorInfo } from "../engines/index.ts";
import { defaultPageDescription, defaultPageTitle } from "../page/index.ts";
import { useAppSelector, useDocumentTitle, type WorkspaceState } from "../store/index.ts";

interface ModeTexts {
  title: string;
  description: string;
  /** Of a saved workspace without a title of its own. */
  getSavedTitle: (flavor: string) => string;
  getSavedDescription: (flavor: string) => string;
}

/** How the document names each mode; like all titles, never translated. */
const modeTexts: Record<EditorMode, ModeTexts> = {
  match: {
    title: defaultPageTitle,
    description: defaultPageDescription,
    getSavedTitle: (flavor) => `${flavor} Match Workspace`,
    getSavedDescription: (flavor) => `A saved ${flavor} pattern.`,
  },
  substitution: {
    title: "Regex Substitution",
    description: "Replace text with a pattern and see the result while you type.",
    getSavedTitle: (flavor) => `${flavor} Substitution Workspace`,
    getSavedDescription: (flavor) => `A saved ${flavor} replacement.`,
  },
  extraction: {
    title: "Regex Extraction",
    description: "Extract matches and groups with a template of your own.",
    getSavedTitle: (flavor) => `${flavor} Extraction Workspace`,
    getSavedDescription: (flavor) => `A saved ${flavor} extraction.`,
  },
  "unit-tests": {
    title: "Regex Unit Tests",
    description: "Check a pattern against texts that must and must not match.",
    getSavedTitle: (flavor) => `${flavor} Unit Test Workspace`,
    getSavedDescription: (flavor) => `Saved unit tests for a ${flavor} pattern.`,
  },
  "text-pipeline": {
    title: "Text Pipeline",
    description: "Chain regex and text steps and look at the output of each one.",
    getSavedTitle: () => "Text Pipeline",
    getSavedDescription: () => "A saved text pipeline with its steps and results.",
  },
};

/** How much of a workspace's own title goes into that of the page, in UTF-16 code units. */
const MAX_TITLE_LENGTH = 120;

/** The title and description of the page that shows a workspace in a mode; null while another one is. */
export function describeEditorPage(
  { permalinkDetails, libraryDetails, persistedEditorMode }: WorkspaceState,
  routeMode: EditorMode,
  flavor: string,
): { title: string; description: string } | null {
  if ((persistedEditorMode === "text-pipeline") !== (routeMode === "text-pipeline")) return null;
  const ownTitle = permalinkDetails.title ?? libraryDetails.title;
  if (permalinkDetails.fragment === null || permalinkDetails.version === null) {
    const { title, description } = modeTexts[routeMode];
    return { title: ownTitle ?? title, description };
  }
  const { getSavedTitle, getSavedDescription } = modeTexts[persistedEditorMode];
  const { label } = getFlavorInfo(flavor);
  return {
    title: ownTitle?.slice(0, MAX_TITLE_LENGTH) ?? getSavedTitle(label),
    description: getSavedDescription(label),
  };
}

/** Names the document after the open workspace. */
export function useEditorPageTitle(routeMode: EditorMode): void {
  const workspace = useAppSelector((state) => state.workspace);
  const flavor = useAppSelector(({ regexEditor }) => regexEditor.flavor);
  const meta = describeEditorPage(workspace, routeMode, flavor);
  useDocumentTitle({ ...meta, enabled: meta !== null });
}
