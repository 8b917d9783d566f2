import { TOGGLE_SIDEBAR } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import { useLayoutEffect } from "react";
import { getDesktopEditor } from "../../bridge/index.ts";
import { useShortcuts } from "../../shortcuts/index.ts";
import { usePanelLayout } from "./panel-layout.ts";

/**
 * Makes the sides of the page open and close by keys, and by the buttons and menus of the window,
 * which learn here how they stand. Draws nothing.
 */
export function PanelControls() {
  const left = usePanelToggle("left");
  const right = usePanelToggle("right");
  const leftOpen = left?.isOpen ?? false;
  const rightOpen = right?.isOpen ?? null;
  const canToggleLeft = left?.disabled === false;
  const canToggleRight = right?.disabled === false;

  useLayoutEffect(() => {
    getDesktopEditor().setPanels({ leftOpen, rightOpen, canToggleLeft, canToggleRight });
  }, [leftOpen, rightOpen, canToggleLeft, canToggleRight]);
  useLayoutEffect(() => () => getDesktopEditor().setPanels(null), []);
  return null;
}

interface PanelToggle {
  isOpen: boolean;
  /** Something else stands before the page. */
  disabled: boolean;
}

const descriptions: Record<"left" | "right", TextKey> = {
  left: "Toggle navigation panel",
  right: "Toggle details panel",
};

/**
 * Binds the keys that open and close a side of the page, and tells how it stands. Null for docked
 * details: their sections open and close one by one.
 */
function usePanelToggle(side: "left" | "right"): PanelToggle | null {
  const layout = usePanelLayout();
  const { compact, dockedVisible, drawerOpen, toggle } = layout[side];
  const other = layout[side === "left" ? "right" : "left"];
  const takesPart = side === "left" || compact;
  const disabled = layout.fullscreenLayerOpen || other.drawerOpen;
  // The open details drawer hides the keys of the page, and binds this one itself.
  const isBoundByDrawer = side === "right" && drawerOpen;
  useShortcuts(
    () => [{ shortcut: TOGGLE_SIDEBAR[side], description: t(descriptions[side]), handler: toggle }],
    [side, toggle],
    { enabled: takesPart && !disabled && !isBoundByDrawer },
  );
  return takesPart ? { isOpen: dockedVisible || drawerOpen, disabled } : null;
}
