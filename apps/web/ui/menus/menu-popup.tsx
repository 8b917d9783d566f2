/*
 * Renders the floating surface of a menu and the pieces that divide its entries. Neither popup
 * holds open state: each takes it from the menu root around it, so it must be placed inside one.
 * Both draw through a portal, out of reach of a scrolling or clipping parent.
 */
import { ContextMenu } from "@base-ui/react/context-menu";
import { Menu } from "@base-ui/react/menu";
import type { KeyboardEventHandler, ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./menu.module.css";

export interface MenuPopupProps {
  /**
   * With side "right" and align "start", as a submenu uses them, the popup's top lines up with the
   * top of its entry.
   */
  align?: "start" | "center" | "end";
  side?: "top" | "right" | "bottom" | "left";
  children: ReactNode;
  className?: string;
  onKeyDown?: KeyboardEventHandler<HTMLDivElement>;
}

/** The entries of a menu, beside the trigger that opened it. */
export function MenuPopup({
  align = "center",
  side = "bottom",
  children,
  className,
  onKeyDown,
}: MenuPopupProps) {
  // Without room below, the popup flips above the trigger; along the trigger's edge it shifts
  // instead. The perpendicular axis is tried only when neither side fits.
  return (
    <Menu.Portal>
      <Menu.Positioner
        className={styles.positioner}
        side={side}
        align={align}
        sideOffset={4}
        collisionPadding={12}
        collisionAvoidance={{ side: "flip", align: "shift", fallbackAxisSide: "end" }}
      >
        <Menu.Popup className={joinClasses(styles.popup, className)} onKeyDown={onKeyDown}>
          {children}
        </Menu.Popup>
      </Menu.Positioner>
    </Menu.Portal>
  );
}

/** The entries of a context menu, at the pointer. */
export function ContextMenuPopup({ children, label }: { children: ReactNode; label: string }) {
  return (
    <ContextMenu.Portal>
      <ContextMenu.Positioner className={styles.positioner} collisionPadding={12}>
        <ContextMenu.Popup className={styles.popup} aria-label={label}>
          {children}
        </ContextMenu.Popup>
      </ContextMenu.Positioner>
    </ContextMenu.Portal>
  );
}

/** Entries under a heading of their own. */
export function MenuGroup({ children, label }: { children: ReactNode; label: string }) {
  // The label must stay within the group, which takes its accessible name from it.
  return (
    <Menu.Group>
      <Menu.GroupLabel className={styles.heading}>{label}</Menu.GroupLabel>
      {children}
    </Menu.Group>
  );
}

/** A line between groups of entries. */
export function MenuSeparator() {
  return <Menu.Separator className={styles.separator} />;
}
