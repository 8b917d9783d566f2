/*
 * Shows a notice with a tooltip while the browser reports no connection. The two window events
 * only tell React to look again; the answer itself is read from navigator.onLine.
 */
import { t } from "@sievelab/translations";
import { WifiOff } from "lucide-react";
import { useSyncExternalStore } from "react";
import { Tooltip } from "../../ui/index.ts";
import styles from "./navigation-panel.module.css";

/**
 * Stands outside the component so that it stays the same function; a new one at each render would
 * make React subscribe again.
 */
function subscribe(onChange: () => void): () => void {
  const events = ["online", "offline"];
  for (const name of events) window.addEventListener(name, onChange);
  return () => {
    for (const name of events) window.removeEventListener(name, onChange);
  };
}

/** Says that the computer has no connection, for as long as it has none. */
export function OfflineNotice() {
  const isOnline = useSyncExternalStore(subscribe, () => navigator.onLine);
  if (isOnline) return null;
  return (
    <Tooltip
      multiline
      text={t(
        "You do not appear to have a working internet connection, some features may no longer work.",
      )}
    >
      <p role="status" className={styles.offline}>
        <WifiOff />
        {t("No Internet Connection")}
      </p>
    </Tooltip>
  );
}
