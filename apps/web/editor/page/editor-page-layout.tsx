import { t } from "@sievelab/translations";
import { Outlet } from "react-router";
import { MatchInformation } from "../../explanation/index.ts";
import { useAppSelector } from "../../state/index.ts";
import styles from "./editor-page.module.css";

/** The frame of every editor. Another workspace gets a new page, which no work for the old one reaches. */
export function EditorPageLayout() {
  const routeLoadId = useAppSelector(({ regexEditor }) => regexEditor.routeLoadId);
  return (
    <div className={styles.content}>
      <main key={routeLoadId} className={styles.editor}>
        <Outlet />
      </main>
      <aside className={styles.details}>
        <h2 className={styles.heading}>{t("Match Information")}</h2>
        <MatchInformation />
      </aside>
    </div>
  );
}
