/*
 * Places a page's navigation either docked in the layout or inside a late-loaded drawer, as the
 * panel layout says. The width comes from the store and reaches the aside as a CSS variable.
 * During a drag the handle writes that variable straight to the element, and saveWidths is called
 * only when the drag ends.
 */
import { t } from "@sievelab/translations";
import type { CSSProperties, ReactNode } from "react";
import { getCssVariable } from "../../page/index.ts";
import { leftSidebarWidthChanged, useAppDispatch, useAppSelector } from "../../store/index.ts";
import { createLateComponent, ResizeHandle } from "../../ui/index.ts";
import { PanelBoundary } from "../layout/panel-boundary.tsx";
import { usePanelLayout } from "../layout/panel-layout.ts";
import styles from "./navigation-panel.module.css";
import { OfflineNotice } from "./offline-notice.tsx";

// A window with room for the panel never needs the drawer.
const NavigationDrawer = createLateComponent(
  async () => (await import("./navigation-drawer.tsx")).NavigationDrawer,
);

/** The navigation of a page: docked beside its content, or in a drawer where room is short. */
export function NavigationPanel({ children }: { children: ReactNode }) {
  const { left } = usePanelLayout();
  const width = useAppSelector(({ view }) => view.leftSidebar.width);
  const style: CSSProperties & Record<"--sidebar-width", string> = {
    "--sidebar-width": `${width}px`,
  };
  // Only the docked form disappears here; in the compact layout the panel is still built, and the
  // drawer's own open flag decides whether it shows.
  if (!left.compact && !left.dockedVisible) return null;
  const panel = (
    <aside
      ref={left.ref}
      className={styles.panel}
      style={style}
      data-drawer={left.compact || undefined}
      aria-label={t("Navigation panel")}
    >
      <div className={styles.body}>
        <PanelBoundary>{children}</PanelBoundary>
        <OfflineNotice />
      </div>
      {!left.compact && <PanelResizeHandle />}
    </aside>
  );
  return left.compact ? <NavigationDrawer>{panel}</NavigationDrawer> : panel;
}

function PanelResizeHandle() {
  const dispatch = useAppDispatch();
  const { left, right, saveWidths } = usePanelLayout();

  function resize(width: number): void {
    const details = right.ref.current;
    // Details without a width of their own have a share of the room, which is about to change.
    if (
      details?.dataset.detailsRail === "expanded" &&
      details.style.getPropertyValue("--sidebar-width") === ""
    ) {
      // Pins the details at their present width before the left panel changes, as a later
      // measurement would already include the change. Once pinned, the variable is no longer
      // empty, so the next steps of the drag skip this.
      details.style.setProperty("--sidebar-width", `${details.getBoundingClientRect().width}px`);
    }
    left.ref.current?.style.setProperty("--sidebar-width", `${width}px`);
  }

  return (
    <ResizeHandle
      ariaLabel={t("Resize navigation panel")}
      className={styles.handle}
      getBounds={() => ({
        min: 0,
        max: left.ref.current?.parentElement?.getBoundingClientRect().width ?? 0,
        value: left.ref.current?.getBoundingClientRect().width ?? 0,
      })}
      onValueChange={resize}
      onResizeEnd={saveWidths}
      onReset={() => {
        // Clears the dragged width from the element even when the store already holds the default;
        // the dispatch then changes nothing, and React would leave the style alone.
        left.ref.current?.style.removeProperty("--sidebar-width");
        dispatch(leftSidebarWidthChanged(Number(getCssVariable("--panel-navigation-width"))));
      }}
    />
  );
}
