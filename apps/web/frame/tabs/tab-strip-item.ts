import type { ComponentType, ReactNode } from "react";
import type { IconComponent } from "../../ui/index.ts";
import type { RunStatus } from "./run-status-icon.tsx";

/** One tab of a strip. What it leaves out its menu does not offer. */
export interface TabStripItem {
  /** Unique in the strip. */
  key: string;
  name: string;
  /** The name that the user gave it; null while it has a default one. */
  customName: string | null;
  /** Stands in the tab in place of the name. */
  label?: string;
  /** Stands in place of the sign of the status, and takes its colour. */
  icon?: IconComponent;
  status: RunStatus;
  /** Names the tab in place of its name, for those who cannot read it whole. */
  overflowTooltip?: string;
  /** Keeps its place and cannot be deleted. */
  isPinned?: boolean;
  /** False forbids it in a strip that can be edited. */
  canRename?: boolean;
  requiresDeleteConfirmation?: boolean;
  onFind?: () => void;
  onLoadFiles?: () => void;
  onDisabledChange?: (isDisabled: boolean) => void;
  /** Entries at the top of its menu, while the strip can be edited. */
  menuItems?: ReactNode;
  /** Draws entries in place of the one that deletes the tab. */
  CloseMenuItems?: ComponentType<{ tabKey: string }>;
}
