import { getFlavorInfo } from "../engines/index.ts";
import { defaultPageDescription, defaultPageTitle } from "../page/index.ts";
import {
  type RouteHandle,
  useAppSelector,
  useDocumentTitle,
  type WorkspaceState,
} from "../store/index.ts";

type RegexEditorMode = Exclude<NonNullable<RouteHandle["editorMode"]>, "text-pipeline">;

interface ModeTexts {
  title: string;
  description: string;
  /** Follows the flavour in the title of a saved workspace without a title of its own. */
  savedTitle: string;
  /** The flavour stands between the two in the description of a saved workspace. */
  savedDescription: [before: string, after: string];
}

/** How the document names each mode; like all titles, never translated. */
const modeTexts: Record<RegexEditorMode, ModeTexts> = {
  match: {
    title: defaultPageTitle,
    description: defaultPageDescription,
    savedTitle: "Match Workspace",
    savedDescription: ["A saved ", " pattern."],
  },
  substitution: {
    title: "Regex Substitution",
    description: "Replace text with a pattern and see the result while you type.",
    savedTitle: "Substitution Workspace",
    savedDescription: ["A saved ", " replacement."],
  },
  extraction: {
    title: "Regex Extraction",
    description: "Extract matches and groups with a template of your own.",
    savedTitle: "Extraction Workspace",
    savedDescription: ["A saved ", " extraction."],
  },
  "unit-tests": {
    title: "Regex Unit Tests",
    description: "Check a pattern against texts that must and must not match.",
    savedTitle: "Unit Test Workspace",
    savedDescription: ["Saved unit tests for a ", " pattern."],
  },
};

/** How much of a workspace's own title goes into that of the page, in UTF-16 code units. */
const MAX_TITLE_LENGTH = 120;

/** The title and description of the page that shows a workspace in a mode. */
export function describeEditorPage(
  { permalinkDetails, libraryDetails, persistedEditorMode }: WorkspaceState,
  routeMode: RegexEditorMode,
  flavor: string,
): { title: string; description: string } | null {
  if (persistedEditorMode === "text-pipeline") return null;
  const ownTitle = permalinkDetails.title ?? libraryDetails.title;
  if (permalinkDetails.fragment === null || permalinkDetails.version === null) {
    const { title, description } = modeTexts[routeMode];
    return { title: ownTitle ?? title, description };
  }
  const { savedTitle, savedDescription } = modeTexts[persistedEditorMode];
  const { label } = getFlavorInfo(flavor);
  return {
    title: ownTitle?.slice(0, MAX_TITLE_LENGTH) ?? `${label} ${savedTitle}`,
    description: savedDescription.join(label),
  };
}

/** Names the document after the open workspace. */
export function useEditorPageTitle(routeMode: RegexEditorMode): void {
  const workspace = useAppSelector((state) => state.workspace);
  const flavor = useAppSelector(({ regexEditor }) => regexEditor.flavor);
  const meta = describeEditorPage(workspace, routeMode, flavor);
  useDocumentTitle({ ...meta, enabled: meta !== null });
}
