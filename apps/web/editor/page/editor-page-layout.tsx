import { Outlet } from "react-router";
import { useAppSelector } from "../../state/index.ts";
import styles from "./editor-page.module.css";

/** The frame of every editor. Another workspace gets a page of its own, so that none of the old one's work reaches it. */
export function EditorPageLayout() {
  const routeLoadId = useAppSelector(({ regexEditor }) => regexEditor.routeLoadId);
  return (
    <main key={routeLoadId} className={styles.page}>
      <Outlet />
    </main>
  );
}
