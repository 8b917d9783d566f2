/*
 * Lays out the window's top row: left panel toggle, back and forward, the tabs passed as children,
 * and the right panel toggle. It holds no state; what the buttons show comes from `active`, and
 * each click is reported through `onWorkspaceAction`. Tooltips of everything inside, tabs
 * included, get their renderer through a context.
 */
import type { ActiveTabStatus, WorkspaceAction } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { ArrowLeft, ArrowRight } from "lucide-react";
import type { ReactNode, Ref } from "react";
import { IconButton, type TooltipActions, TooltipPortalContext } from "../../ui/index.ts";
import { PanelToggleButton } from "./panel-toggle-button.tsx";
import styles from "./shell-header.module.css";
import { ToolbarTooltipWindow } from "./toolbar-tooltip-window.tsx";

interface ShellHeaderProps {
  /** How the page of the active tab stands. */
  active: ActiveTabStatus | null;
  onWorkspaceAction: (action: WorkspaceAction) => void;
  /**
   * Takes the whole row, with the tabs in it, out of reach of clicks and keyboard focus.
   */
  inert: boolean;
  /** The tab strip. */
  children: ReactNode;
  ref: Ref<HTMLElement>;
}

/**
 * Kept outside the component so that the context value stays the same function from one render to
 * the next.
 */
function renderTooltip(actions: TooltipActions) {
  return <ToolbarTooltipWindow actions={actions} />;
}

/** The row at the top of the window: the tabs between the controls of the active one. */
export function ShellHeader({ active, onWorkspaceAction, inert, children, ref }: ShellHeaderProps) {
  // Null hides the right toggle, whether there is no active status or the status itself has null;
  // false shows it as closed. The left toggle is always drawn, and without a status it is
  // disabled, as are back and forward, because `!undefined` is true.
  const rightOpen = active?.rightOpen ?? null;
  return (
    <TooltipPortalContext value={renderTooltip}>
      <header ref={ref} className={styles.header} inert={inert}>
        <PanelToggleButton
          side="left"
          isOpen={active?.leftOpen ?? false}
          disabled={!active?.canToggleLeft}
          onClick={() => onWorkspaceAction("toggle-left")}
        />
        <nav className={styles.history} aria-label={t("Workspace navigation")}>
          <IconButton
            variant="ghost"
            padding="medium"
            icon={ArrowLeft}
            tooltip={t("Back")}
            tooltipDirection="bottom"
            disabled={!active?.canGoBack}
            onClick={() => onWorkspaceAction("back")}
          />
          <IconButton
            variant="ghost"
            padding="medium"
            icon={ArrowRight}
            tooltip={t("Forward")}
            tooltipDirection="bottom"
            disabled={!active?.canGoForward}
            onClick={() => onWorkspaceAction("forward")}
          />
        </nav>
        {children}
        {rightOpen !== null && (
          <PanelToggleButton
            side="right"
            isOpen={rightOpen}
            disabled={!active?.canToggleRight}
            onClick={() => onWorkspaceAction("toggle-right")}
          />
        )}
      </header>
    </TooltipPortalContext>
  );
}
