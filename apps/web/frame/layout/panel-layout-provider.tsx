/*
 * Works out how the two sides of the page stand and hands the result to everything within through
 * a context. The width of the window, the embedding flag and the sections first decide which sides
 * are compact, and each side is then built from that answer. Whether the docked navigation shows
 * is kept in the store, while the open state of both drawers is local and lost on unmount. The
 * navigation side must be built first, because the details side takes its `closeDrawer` to keep
 * the two drawers from standing open together.
 */
import { type ReactNode, type RefObject, useMemo, useRef, useState } from "react";
import { type Location, useLocation } from "react-router";
import { trackEvent, useViewportWidth } from "../../page/index.ts";
import {
  type DetailsSection,
  leftSidebarVisibilityChanged,
  leftSidebarWidthChanged,
  rightSidebarSectionClosed,
  rightSidebarSectionOpened,
  rightSidebarWidthChanged,
  useAppDispatch,
  useAppSelector,
  useRouteHandleValue,
} from "../../store/index.ts";
import {
  type DetailsSectionContents,
  type ShownSections,
  useShownSections,
} from "../details/section-contents.ts";
import { getCompactSides } from "./compact-sides.ts";
import {
  type DetailsSide,
  type PanelLayout,
  PanelLayoutContext,
  type PanelSide,
} from "./panel-layout.ts";

/**
 * Combines the stored visibility, which counts while docked, with a local drawer state, which
 * counts while compact. Using the drawer leaves the stored choice alone, so the docked panel comes
 * back as it was once there is room.
 */
function useNavigationSide(compact: boolean): PanelSide {
  const dispatch = useAppDispatch();
  const location = useLocation();
  const visible = useAppSelector(({ view }) => view.leftSidebar.visible);
  const ref = useRef<HTMLElement>(null);
  // Where the user opened the drawer: it belongs to that place, so every way out of it closes it.
  const [openedAt, setOpenedAt] = useState<Location | null>(null);
  // Compares by identity: the router makes a new location object for each navigation, even to the
  // same address, so the drawer closes there too.
  const drawerOpen = compact && openedAt === location;
  // Setting state while rendering makes React render again at once. The guard ends that after one
  // round, and a drawer closed by a wider window doesn't return when the window shrinks again.
  if (openedAt && !drawerOpen) setOpenedAt(null);

  return useMemo(
    () => ({
      ref,
      compact,
      dockedVisible: !compact && visible,
      drawerOpen,
      onDrawerOpenChange: (isOpen) => setOpenedAt(isOpen ? location : null),
      closeDrawer: () => setOpenedAt(null),
      toggle() {
        if (compact) setOpenedAt(drawerOpen ? null : location);
        else dispatch(leftSidebarVisibilityChanged(!visible));
      },
    }),
    [compact, visible, drawerOpen, location, dispatch],
  );
}

function useDetailsSide(
  shown: ShownSections,
  compact: boolean,
  closeNavigation: () => void,
): DetailsSide {
  const dispatch = useAppDispatch();
  const isPipeline = useRouteHandleValue("editorMode") === "text-pipeline";
  const ref = useRef<HTMLElement>(null);
  const [drawerOpen, setDrawerOpen] = useState(false);
  // Without this, a drawer left open would reappear when the window gets narrow again.
  if (drawerOpen && !compact) setDrawerOpen(false);

  return useMemo(() => {
    const { sections, activeSection } = shown;
    function openSection(section: DetailsSection, source = "sidebar"): void {
      dispatch(rightSidebarSectionOpened({ section, compact }));
      // Does nothing visible when the navigation is docked, since its drawer state is null then.
      closeNavigation();
      if (section === "assistant") {
        const workspace = isPipeline ? "pipeline" : "regex";
        trackEvent("assistant.opened", { feature: "ai-assistant", workspace, source });
      }
      if (compact) setDrawerOpen(true);
    }
    // A drawer shows one section, so closing any but the active one changes nothing there. Closing
    // the active one leaves the store untouched, and the next toggle opens it again.
    function closeSection(section: DetailsSection): void {
      if (!compact) dispatch(rightSidebarSectionClosed(section));
      else if (section === activeSection?.key) setDrawerOpen(false);
    }
    // Opening goes through `openSection`, so the store, the other drawer and the usage figures are
    // served as for a click on a section. With no active section, a request to open ends in a
    // closed drawer.
    function onDrawerOpenChange(isOpen: boolean): void {
      if (isOpen && activeSection) openSection(activeSection.key);
      else setDrawerOpen(false);
    }
    function isShown(section: DetailsSection): boolean {
      if (compact) return drawerOpen && section === activeSection?.key;
      return sections.some(({ key, visible }) => visible && key === section);
    }
    return {
      ...shown,
      ref,
      compact,
      dockedVisible: sections.length > 0 && !compact,
      drawerOpen,
      onDrawerOpenChange,
      closeDrawer: () => setDrawerOpen(false),
      toggle: () => onDrawerOpenChange(!drawerOpen),
      openSection,
      closeSection,
      // Passes no source, so an assistant opened this way counts under the default "sidebar".
      toggleSection: (section) => (isShown(section) ? closeSection : openSection)(section),
    };
  }, [shown, compact, drawerOpen, isPipeline, closeNavigation, dispatch]);
}

/** Fixes the width that a panel has at the moment, in CSS pixels. */
function fixWidth({ current }: RefObject<HTMLElement | null>): number | null {
  if (!current) return null;
  const { width } = current.getBoundingClientRect();
  current.style.setProperty("--sidebar-width", `${width}px`);
  return width;
}

interface PanelLayoutProviderProps {
  sectionContents: DetailsSectionContents;
  fullscreenLayerOpen: boolean;
  children: ReactNode;
}

/** Lays out the sides of the page for everything within, by the width of the window. */
export function PanelLayoutProvider({
  sectionContents,
  fullscreenLayerOpen,
  children,
}: PanelLayoutProviderProps) {
  const dispatch = useAppDispatch();
  const shown = useShownSections(sectionContents);
  const hasVisibleSections = shown.sections.some(({ visible }) => visible);
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);
  const viewportWidth = useViewportWidth();
  const compact = getCompactSides({
    viewportWidth,
    isEmbedded,
    hasSections: shown.sections.length > 0,
    hasVisibleSections,
  });
  const left = useNavigationSide(compact.left);
  const right = useDetailsSide(shown, compact.right, left.closeDrawer);

  const layout = useMemo(
    (): PanelLayout => ({
      left,
      right,
      fullscreenLayerOpen,
      saveWidths() {
        // Both widths are measured before the first dispatch, so neither reflects a change that
        // the other one causes.
        const leftWidth = left.dockedVisible ? fixWidth(left.ref) : null;
        // On the right, `dockedVisible` says merely that sections exist, even if all are closed;
        // the second test skips the width in that case.
        const rightWidth = right.dockedVisible && hasVisibleSections ? fixWidth(right.ref) : null;
        if (leftWidth !== null) dispatch(leftSidebarWidthChanged(leftWidth));
        if (rightWidth !== null) dispatch(rightSidebarWidthChanged(rightWidth));
        left.ref.current?.style.removeProperty("--details-reserved-width");
      },
    }),
    [left, right, fullscreenLayerOpen, hasVisibleSections, dispatch],
  );
  return <PanelLayoutContext value={layout}>{children}</PanelLayoutContext>;
}
