import type { EditorMode } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import { EngineErrorCode, getFlavorInfo } from "../../engines/index.ts";
import type { ActiveRegexDetails } from "../active-regex/active-regex-details.ts";
import { useActiveRegexDetails } from "../active-regex/use-active-regex.ts";
import type { RootState } from "../root-state.ts";
import { useAppSelector } from "../store-hooks.ts";
import { selectUnitTestsFinished } from "../unit-tests/unit-tests-slice.ts";
import { type RouteHandle, useRouteMatchWithHandle } from "./route-handles.ts";

/** Where a tool is offered: in the editor's menu, or by a control inside a panel. */
type CapabilityEntryPoint = "sidebar" | "contextual";

/** Whether a tool is left out, shown with the reason why it cannot be used, or ready. */
export type CapabilityState =
  { status: "hidden" | "available"; message: "" } | { status: "disabled"; message: string };

/** What decides about the tools. */
export interface CapabilityContext {
  entryPoint: CapabilityEntryPoint;
  editorMode: EditorMode;
  /** Null while no pattern that can be edited is active. */
  details: ActiveRegexDetails | null;
  hasReplacement: boolean;
  hasUnitTests: boolean;
  unitTestsFinished: boolean;
}

type Requirement = (context: CapabilityContext) => TextKey | null;

const unfinishedParse: TextKey = "Wait for the regular expression to finish parsing";

const unitTest: Requirement = ({ hasUnitTests }) =>
  hasUnitTests ? null : "Add a unit test to use this feature.";

/** What keeps tools from working with a pattern; null when nothing does. */
export function getRegexRequiredMessage(details: ActiveRegexDetails | null): TextKey | null {
  if (!details) return "Select an editable regular expression before using this tool";
  if (details.regex === "") {
    return "Please insert a regular expression in order to use this feature";
  }
  if (!details.hasParsed) return unfinishedParse;
  return details.regexError === EngineErrorCode.PATTERN_ERROR
    ? "Please fix the errors in your pattern before using this feature"
    : null;
}

const validPattern: Requirement = ({ details }) => getRegexRequiredMessage(details);

const patternOrReplacement: Requirement = ({ details, hasReplacement }) => {
  if (!details?.regex && !hasReplacement) {
    return "Enter a regular expression or replacement text to use this feature";
  }
  return details && !details.hasParsed ? unfinishedParse : null;
};

const testInput: Requirement = ({ details, entryPoint, editorMode }) => {
  // There the text comes from the unit test for which the tool is opened.
  const bringsInput = entryPoint === "contextual" && editorMode === "unit-tests";
  return bringsInput || (details && details.input !== null)
    ? null
    : "There is no test input available for this regular expression";
};

const matches: Requirement = ({ details }) => {
  if (details?.isMatching) return "Matches are still being processed";
  return details?.matchCount ? null : "There is currently no data to export";
};

const finishedUnitTests: Requirement = ({ unitTestsFinished }) =>
  unitTestsFinished ? null : "Run all tests and wait for them to finish before exporting results.";

/** The editor's tools with what each needs. The first thing missing is the reason given. */
const requirements = {
  "copy-shareable-link": [],
  "redos-analysis": [validPattern],
  "code-generator": [validPattern],
  "unit-test-code-generator": [unitTest, validPattern],
  "regex-debugger": [validPattern, testInput],
  "regex-diagram": [],
  "export-matches": [validPattern, matches],
  "unit-test-result-export": [unitTest, finishedUnitTests],
  "regex-converter": [patternOrReplacement],
  "benchmark-regex": [validPattern, testInput],
  "format-regex": [validPattern],
} as const satisfies Record<string, readonly Requirement[]>;

/** A tool of the editor, by name. */
export type EditorCapability = keyof typeof requirements;

/** Decides about one tool; `hidden` are those that the route leaves out of its menu. */
export function getCapabilityState(
  capability: EditorCapability,
  hidden: readonly EditorCapability[],
  context: CapabilityContext,
): CapabilityState {
  const { entryPoint, editorMode, details } = context;
  if (
    (entryPoint === "sidebar" && hidden.includes(capability)) ||
    (editorMode === "text-pipeline" && !details) ||
    (capability === "regex-debugger" && details && !getFlavorInfo(details.flavor).canDebug)
  ) {
    return { status: "hidden", message: "" };
  }
  for (const findMissing of requirements[capability]) {
    const missing = findMissing(context);
    if (missing !== null) return { status: "disabled", message: t(missing) };
  }
  return { status: "available", message: "" };
}

/** An editor's route always says which mode it shows and which pattern it edits. */
type EditorRoute = RouteHandle & Required<Pick<RouteHandle, "editorMode" | "editorRegexSource">>;

/** What the present editor route says about itself; fails outside the editor. */
export function useEditorRoute(): EditorRoute {
  const handle = useRouteMatchWithHandle("editorMode")?.handle;
  if (!handle?.editorMode || !handle.editorRegexSource) {
    throw new Error("useEditorRoute must be used within an editor route");
  }
  const { editorMode, editorRegexSource } = handle;
  return { ...handle, editorMode, editorRegexSource };
}

/** Tells, live, whether a tool can be used. Only for components of an editor route. */
export function useEditorCapability(
  capability: EditorCapability,
  entryPoint: CapabilityEntryPoint = "sidebar",
): CapabilityState {
  const { editorMode, hiddenEditorCapabilities = [] } = useEditorRoute();
  const details = useActiveRegexDetails();
  const hasReplacement = useAppSelector((state) => selectHasReplacement(state, editorMode));
  const hasUnitTests = useAppSelector(({ unitTests }) => unitTests.tests.length > 0);
  const unitTestsFinished = useAppSelector(selectUnitTestsFinished);
  return getCapabilityState(capability, hiddenEditorCapabilities, {
    entryPoint,
    editorMode,
    details,
    hasReplacement,
    hasUnitTests,
    unitTestsFinished,
  });
}

function selectHasReplacement({ regexEditor }: RootState, editorMode: EditorMode): boolean {
  if (editorMode === "substitution") return regexEditor.substString !== "";
  return editorMode === "extraction" && regexEditor.extractionString !== "";
}
