import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import { getCssVariable } from "../page/index.ts";

/** The sections of the right sidebar, in their default order. */
const DETAILS_SECTIONS = [
  "explanation",
  "diagram",
  "match-info",
  "unit-test-summary",
  "pipeline-summary",
  "quickref",
  "assistant",
] as const;

export type DetailsSection = (typeof DETAILS_SECTIONS)[number];

/** The groups of panels whose dividers can be dragged. */
export type PanelGroup = "editor" | "details";

/** How the page is laid out. It stays when another workspace is loaded. */
export interface ViewState {
  leftSidebar: {
    visible: boolean;
    /** In CSS pixels. */
    width: number;
  };
  rightSidebar: {
    /** The section in view where only one has room. */
    activeSubsection: DetailsSection;
    sectionOrder: DetailsSection[];
    visibleSections: DetailsSection[];
    /** In CSS pixels; null for the width that the style sheets give. */
    width: number | null;
  };
  /** Sizes of the panels relative to each other; a panel without one counts as 1. */
  panelSizes: Record<PanelGroup, Record<string, number>>;
}

/** In CSS pixels. Outside a page there are no style sheets to ask. */
function readNavigationWidth(): number {
  const width = globalThis.document && getCssVariable("--panel-navigation-width");
  return typeof width === "number" ? width : 240;
}

/** How high the assistant opens, in heights of another section. */
const ASSISTANT_SIZE = 3;

/** The layout of a page that nobody has arranged. */
export function createInitialViewState(): ViewState {
  return {
    leftSidebar: { visible: true, width: readNavigationWidth() },
    rightSidebar: {
      activeSubsection: "explanation",
      sectionOrder: [...DETAILS_SECTIONS],
      visibleSections: [
        "explanation",
        "match-info",
        "unit-test-summary",
        "pipeline-summary",
        "quickref",
      ],
      width: null,
    },
    panelSizes: { editor: {}, details: {} },
  };
}

const viewSlice = createSlice({
  name: "view",
  initialState: createInitialViewState,
  reducers: {
    leftSidebarVisibilityChanged({ leftSidebar }, { payload }: PayloadAction<boolean>) {
      leftSidebar.visible = payload;
    },
    leftSidebarWidthChanged({ leftSidebar }, { payload }: PayloadAction<number>) {
      leftSidebar.width = payload;
    },
    rightSidebarWidthChanged({ rightSidebar }, { payload }: PayloadAction<number>) {
      rightSidebar.width = payload;
    },
    rightSidebarWidthReset({ rightSidebar }) {
      rightSidebar.width = null;
    },

    /** Moves a section to the place of another one. */
    rightSidebarSectionMoved(
      { rightSidebar: { sectionOrder } },
      {
        payload: { section, target },
      }: PayloadAction<{ section: DetailsSection; target: DetailsSection }>,
    ) {
      const from = sectionOrder.indexOf(section);
      const to = sectionOrder.indexOf(target);
      if (from === -1 || to === -1 || from === to) return;
      sectionOrder.splice(from, 1);
      sectionOrder.splice(to, 0, section);
    },

    rightSidebarSectionClosed(
      { rightSidebar: { visibleSections } },
      { payload: section }: PayloadAction<DetailsSection>,
    ) {
      const index = visibleSections.indexOf(section);
      if (index !== -1) visibleSections.splice(index, 1);
    },

    /** Opens a section; `compact` where only one has room, which leaves the open ones alone. */
    rightSidebarSectionOpened(
      { rightSidebar, panelSizes },
      { payload }: PayloadAction<{ section: DetailsSection; compact: boolean }>,
    ) {
      const { section, compact } = payload;
      if (compact) rightSidebar.activeSubsection = section;
      else if (!rightSidebar.visibleSections.includes(section)) {
        rightSidebar.visibleSections.push(section);
        // A conversation beside others of the same height would show two lines of an answer.
        if (section === "assistant") panelSizes.details.assistant ??= ASSISTANT_SIZE;
      }
    },

    panelSizesChanged(
      { panelSizes },
      { payload }: PayloadAction<{ key: PanelGroup; proportions: Record<string, number> }>,
    ) {
      panelSizes[payload.key] = payload.proportions;
    },
  },
});

export const viewReducer = viewSlice.reducer;

export const {
  leftSidebarVisibilityChanged,
  leftSidebarWidthChanged,
  rightSidebarWidthChanged,
  rightSidebarWidthReset,
  rightSidebarSectionMoved,
  rightSidebarSectionClosed,
  rightSidebarSectionOpened,
  panelSizesChanged,
} = viewSlice.actions;
