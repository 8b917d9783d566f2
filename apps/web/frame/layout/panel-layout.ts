import { createContext, type RefObject, useContext } from "react";
import type { DetailsSection } from "../../store/index.ts";
import type { ShownSections } from "../details/section-contents.ts";

/** One side of the page: a panel docked beside the content, or a drawer over it where room is short. */
export interface PanelSide {
  /** For the outermost element of the panel, which is measured and gets its width. */
  ref: RefObject<HTMLElement | null>;
  /** The panel is a drawer. */
  compact: boolean;
  dockedVisible: boolean;
  drawerOpen: boolean;
  /** For the drawer, which also closes by itself. */
  onDrawerOpenChange: (isOpen: boolean) => void;
  closeDrawer: () => void;
  toggle: () => void;
}

/** The side with the details, which consist of sections. */
export interface DetailsSide extends PanelSide, ShownSections {
  /** `source` says for the usage figures where the user asked for it. */
  openSection: (section: DetailsSection, source?: string) => void;
  closeSection: (section: DetailsSection) => void;
  toggleSection: (section: DetailsSection) => void;
}

export interface PanelLayout {
  left: PanelSide;
  right: DetailsSide;
  /** A route shows a layer of its own over the whole page. */
  fullscreenLayerOpen: boolean;
  /** Keeps the widths that the docked panels have now: dragging one can change the other. */
  saveWidths: () => void;
}

export const PanelLayoutContext = createContext<PanelLayout | null>(null);

/** How the two sides of the page are laid out, and what opens and closes them. */
export function usePanelLayout(): PanelLayout {
  const layout = useContext(PanelLayoutContext);
  if (!layout) throw new Error("usePanelLayout must be used within PanelLayoutProvider");
  return layout;
}
