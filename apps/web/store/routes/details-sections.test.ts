/*
 * Builds states by running actions through the app's reducer, then checks what the selector makes
 * of them for a place and mode: the sections offered, the open ones and the active one. The other
 * tests look at the reducer alone, at how dragging reorders the sections and how opening and
 * closing change the view. The expected values rest on the view slice's initial order and open
 * sections, so a change to those defaults changes them too.
 */
import type { EditorMode } from "@sievelab/shared";
import { expect, test } from "vitest";
import { layerAdded, layerOperationDefaults } from "../pipeline/index.ts";
import { appReducer, type RootState } from "../root-state.ts";
import {
  type DetailsSection,
  rightSidebarSectionClosed,
  rightSidebarSectionMoved,
  rightSidebarSectionOpened,
} from "../view-slice.ts";
import { type DetailsPlace, selectDetailsSections } from "./details-sections.ts";

const initial = appReducer(undefined, { type: "start" });
const common = { name: null, disabled: false };
const pattern = { regex: "", flags: "", delimiter: "/", flavor: "pcre2" } as const;
/**
 * The selector asks for the type of the selected layer, so the case with this state gets the
 * pattern's sections only if adding a layer also selects it.
 */
const withRegexLayer = appReducer(
  initial,
  layerAdded({
    layer: { ...common, ...pattern, ...layerOperationDefaults.regex[0]! },
    afterLayerKey: null,
  }),
);
/**
 * Serves the cases in which match-info is not offered, unit-tests mode and the quiz, so the
 * preferred section is expected as the active one.
 */
const matchInfoInView = appReducer(
  initial,
  rightSidebarSectionOpened({ section: "match-info", compact: true }),
);

// An open section is marked with "*".
test.each<[RootState, DetailsPlace, EditorMode | null, string, DetailsSection | null]>([
  [
    initial,
    "editor",
    "match",
    "explanation* diagram match-info* quickref* assistant",
    "explanation",
  ],
  [initial, "editor", null, "explanation* diagram match-info* quickref* assistant", "explanation"],
  [
    matchInfoInView,
    "editor",
    "unit-tests",
    "explanation* diagram unit-test-summary* quickref* assistant",
    "unit-test-summary",
  ],
  [initial, "editor", "text-pipeline", "pipeline-summary* assistant", "pipeline-summary"],
  [
    withRegexLayer,
    "editor",
    "text-pipeline",
    "explanation* diagram pipeline-summary* quickref* assistant",
    "explanation",
  ],
  [matchInfoInView, "quiz", null, "explanation* quickref*", "explanation"],
  [initial, false, null, "", null],
])("case %$: sections of a place and mode", (state, place, mode, expected, active) => {
  const { sections, visibleSections, activeSection } = selectDetailsSections(state, place, mode);
  const open = sections.filter(({ visible }) => visible).map(({ key }) => key);
  expect(sections.map(({ key, visible }) => key + (visible ? "*" : "")).join(" ")).toBe(expected);
  expect(visibleSections).toEqual(open);
  expect(activeSection).toBe(active);
});

// The dragged section ends at the index its target had. Dragged up, quickref goes from 5 to 0 and
// stands before explanation; dragged down, explanation goes from 0 to 5 and stands after quickref.
test.each<[DetailsSection, DetailsSection, string]>([
  [
    "quickref",
    "explanation",
    "quickref explanation diagram match-info unit-test-summary pipeline-summary assistant",
  ],
  [
    "explanation",
    "quickref",
    "diagram match-info unit-test-summary pipeline-summary quickref explanation assistant",
  ],
])("%s dragged onto %s takes its place", (section, target, expected) => {
  const { view } = appReducer(initial, rightSidebarSectionMoved({ section, target }));
  expect(view.rightSidebar.sectionOrder.join(" ")).toBe(expected);
});

test("a section opens once, at the end", () => {
  const open = rightSidebarSectionOpened({ section: "diagram", compact: false });
  const state = appReducer(initial, open);
  expect(state.view.rightSidebar.visibleSections.at(-1)).toBe("diagram");
  // Opening it again must return the very same state object, not just an equal one.
  expect(appReducer(state, open)).toBe(state);
  const closed = appReducer(state, rightSidebarSectionClosed("diagram"));
  // Closing undoes the opening in the whole view state, not only in the list of open sections.
  expect(closed.view).toEqual(initial.view);
});
