/*
 * Draws the button for a side panel, with icon and texts looked up by side. It keeps no state: the
 * parent says whether the panel is open and acts on the click.
 */
import { TOGGLE_SIDEBAR } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import { PanelLeft, PanelRight } from "lucide-react";
import { IconButton, type IconComponent } from "../../ui/index.ts";

interface PanelToggleButtonProps {
  side: "left" | "right";
  isOpen: boolean;
  disabled: boolean;
  onClick: () => void;
}

interface SideTexts {
  icon: IconComponent;
  openText: TextKey;
  closedText: TextKey;
}

/**
 * The texts say what a click will do, not how the panel stands: `openText` belongs to an open
 * panel and so reads "Collapse". How it stands is told by `aria-pressed`.
 */
const sides: Record<"left" | "right", SideTexts> = {
  left: {
    icon: PanelLeft,
    openText: "Collapse navigation panel",
    closedText: "Open navigation panel",
  },
  right: {
    icon: PanelRight,
    openText: "Collapse details panel",
    closedText: "Open details panel",
  },
};

/** Opens and closes a side panel of the page in the active tab. */
export function PanelToggleButton({ side, isOpen, disabled, onClick }: PanelToggleButtonProps) {
  const { icon, openText, closedText } = sides[side];
  return (
    <IconButton
      variant="ghost"
      padding="medium"
      icon={icon}
      aria-pressed={isOpen}
      tooltip={t(isOpen ? openText : closedText)}
      tooltipDirection="bottom"
      shortcut={TOGGLE_SIDEBAR[side]}
      disabled={disabled}
      onClick={onClick}
    />
  );
}
