import { useLayoutEffect } from "react";
import { getDesktopEditor } from "../../bridge/index.ts";
import { usePanelToggle } from "./use-panel-toggle.ts";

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
