import styles from "./loading-overlay.module.css";
import { Spinner } from "./spinner.tsx";

/** Lies over what is being loaded anew; its container must be positioned. */
export function LoadingOverlay({ isVisible }: { isVisible: boolean }) {
  if (!isVisible) return null;
  return (
    <div className={styles.overlay}>
      <Spinner size="small" />
    </div>
  );
}
