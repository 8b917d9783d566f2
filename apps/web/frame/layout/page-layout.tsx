import type { ReactNode } from "react";
import { NavigationRail } from "../navigation/navigation-rail.tsx";
import styles from "./page-layout.module.css";
import { usePanelLayout } from "./panel-layout.ts";

interface PageLayoutProps {
  /** The navigation panel of the page, if it has one. */
  sidebar?: ReactNode;
  /** The page itself; a details panel stands right in here too. */
  children: ReactNode;
}

/** The frame of every page: the rail with the way to the others, the navigation panel, the content. */
export function PageLayout({ sidebar, children }: PageLayoutProps) {
  const { left } = usePanelLayout();
  return (
    <div className={styles.page}>
      {!left.compact && <NavigationRail />}
      <div className={styles.surface}>
        {sidebar}
        <div className={styles.content}>{children}</div>
      </div>
    </div>
  );
}
