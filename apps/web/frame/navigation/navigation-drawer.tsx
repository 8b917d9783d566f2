/*
 * Lays the navigation over the page in a drawer at the left, with a backdrop. The drawer keeps no
 * open state of its own: it reads the flag from the panel layout and reports each wish to open or
 * close back there. The rail stands beside the panel that is passed in as children.
 */
import { Drawer } from "@base-ui/react/drawer";
import { t } from "@sievelab/translations";
import type { ReactNode } from "react";
import { Backdrop } from "../../ui/index.ts";
import styles from "../drawer.module.css";
import { usePanelLayout } from "../layout/panel-layout.ts";
import { NavigationRail } from "./navigation-rail.tsx";

/** Holds the navigation panel and the rail over the page until the user goes somewhere. */
export function NavigationDrawer({ children }: { children: ReactNode }) {
  const { left } = usePanelLayout();
  return (
    <Drawer.Root
      open={left.drawerOpen}
      onOpenChange={left.onDrawerOpenChange}
      swipeDirection="left"
    >
      <Drawer.Portal>
        <Backdrop />
        <Drawer.Viewport className={styles.viewport}>
          <Drawer.Popup
            className={styles.popup}
            data-side="left"
            aria-label={t("Navigation panel")}
          >
            <NavigationRail />
            {children}
            <Drawer.Close tabIndex={-1} className={styles.hidden}>
              {t("Close Sidebar")}
            </Drawer.Close>
          </Drawer.Popup>
        </Drawer.Viewport>
      </Drawer.Portal>
    </Drawer.Root>
  );
}
