/*
 * Works out which sections the right sidebar offers, in what order, which are open and which is
 * active. The route's place and editor mode, and in a pipeline the type of the selected layer,
 * pick a set of allowed sections with a preferred one. The order, open sections and active
 * subsection held in the view state are then narrowed to that set. The narrowing leaves the view
 * state as it is, so a section that one mode leaves out returns in another with its place and
 * openness kept.
 */
import type { EditorMode } from "@sievelab/shared";
import { createSelector } from "../create-selector.ts";
import type { RootState } from "../root-state.ts";
import { useAppSelector } from "../store-hooks.ts";
import type { DetailsSection } from "../view-slice.ts";
import { useRouteHandleValue } from "./route-handles.ts";

/** Which right sidebar a route has; false for none. */
export type DetailsPlace = "editor" | "quiz" | false;

/** What the right sidebar offers in a place. */
interface DetailsSectionSelection {
  sections: { key: DetailsSection; visible: boolean }[];
  visibleSections: DetailsSection[];
  /** The section in view where only one has room. */
  activeSection: DetailsSection | null;
}

interface OfferedSections {
  /**
   * The order matters only for sections that the view state's order lacks.
   */
  allowed: readonly DetailsSection[];
  preferred: DetailsSection;
}

const regexSections: OfferedSections = {
  allowed: ["explanation", "diagram", "match-info", "quickref", "assistant"],
  preferred: "explanation",
};

const sectionsByMode: Record<EditorMode, OfferedSections> = {
  match: regexSections,
  substitution: regexSections,
  extraction: regexSections,
  "unit-tests": {
    allowed: ["explanation", "diagram", "unit-test-summary", "quickref", "assistant"],
    preferred: "unit-test-summary",
  },
  "text-pipeline": {
    allowed: ["explanation", "diagram", "pipeline-summary", "quickref", "assistant"],
    preferred: "pipeline-summary",
  },
};

/**
 * For a pipeline in which no layer, or one without a pattern, is selected.
 */
const textLayerSections: OfferedSections = {
  allowed: ["pipeline-summary", "assistant"],
  preferred: "pipeline-summary",
};

function getOfferedSections(
  place: DetailsPlace,
  mode: EditorMode | null,
  isRegexLayerSelected: boolean,
): OfferedSections {
  // With nothing allowed, the preferred section is never found among the keys, so the active
  // section comes out as null.
  if (place === false) return { allowed: [], preferred: "explanation" };
  if (place === "quiz") return { allowed: ["explanation", "quickref"], preferred: "explanation" };
  if (mode === "text-pipeline" && !isRegexLayerSelected) return textLayerSections;
  // A route without a mode gets the sections of match mode.
  return sectionsByMode[mode ?? "match"];
}

/** Chooses the sections for a route and its editor mode. */
export const selectDetailsSections = createSelector(
  [
    (state: RootState) => state.view.rightSidebar.sectionOrder,
    (state: RootState) => state.view.rightSidebar.visibleSections,
    (state: RootState) => state.view.rightSidebar.activeSubsection,
    ({ textPipeline: { layers, selectedLayerKey } }: RootState) =>
      layers.find(({ key }) => key === selectedLayerKey)?.type === "regex",
    (_: RootState, place: DetailsPlace) => place,
    (_: RootState, __: DetailsPlace, mode: EditorMode | null) => mode,
  ],
  (
    order,
    visible,
    activeSubsection,
    isRegexLayerSelected,
    place,
    mode,
  ): DetailsSectionSelection => {
    const { allowed, preferred } = getOfferedSections(place, mode, isRegexLayerSelected);
    // The stored order comes first, and allowed sections it lacks follow at the end; the set drops
    // repeats. With the order quickref, diagram in the quiz, the union is quickref, diagram,
    // explanation, and the filter leaves quickref, explanation.
    const keys = [...new Set([...order, ...allowed])].filter((key) => allowed.includes(key));
    // The active section is the stored one if it is offered here, else the preferred one, else the
    // first key. It is not checked for being open.
    return {
      sections: keys.map((key) => ({ key, visible: visible.includes(key) })),
      visibleSections: keys.filter((key) => visible.includes(key)),
      activeSection:
        [activeSubsection, preferred].find((key) => keys.includes(key)) ?? keys[0] ?? null,
    };
  },
);

/** The sections of the present route, live. */
export function useDetailsSections(): DetailsSectionSelection {
  const place = useRouteHandleValue("rightSidebar") ?? false;
  const mode = useRouteHandleValue("editorMode");
  return useAppSelector((state) => selectDetailsSections(state, place, mode));
}
