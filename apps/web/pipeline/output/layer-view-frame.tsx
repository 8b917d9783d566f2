import { t } from "@sievelab/translations";
import { type ReactNode, useEffect, useState } from "react";
import { CopyButton, type CopyText, PanelHeading, Spinner } from "../../ui/index.ts";
import styles from "./layer-view-frame.module.css";

interface LayerViewFrameProps {
  label: string;
  /** Stand behind the label. */
  controls?: ReactNode;
  /** Null when there is nothing that may be copied. */
  getCopyText?: (() => CopyText) | null;
  isLoading: boolean;
  loadingText?: string;
  /** Stands in place of the content. */
  message?: string | null;
  children: ReactNode;
}

/** The frame of every text of a layer. */
export function LayerViewFrame({
  label,
  controls,
  getCopyText = null,
  isLoading,
  loadingText = t("Loading layer data…"),
  message = null,
  children,
}: LayerViewFrameProps) {
  const showsLoading = useCalmLoading(isLoading);
  const isCovered = showsLoading || message !== null;
  return (
    <section className={styles.panel} aria-label={label}>
      <PanelHeading text={label}>
        {controls}
        {getCopyText && (
          <CopyButton className={styles.copy} getCopyText={getCopyText} disabled={isLoading} />
        )}
      </PanelHeading>
      <div className={styles.content} aria-busy={isCovered}>
        <div className={styles.text} inert={isCovered}>
          {children}
        </div>
        {isCovered && (
          <div role="status" className={styles.cover}>
            {message ?? (
              <>
                <Spinner size="tiny" aria-hidden />
                {loadingText}
              </>
            )}
          </div>
        )}
      </div>
    </section>
  );
}

/** In milliseconds. */
const DELAY = 100;
const SHORTEST = 500;

/** Tells of loading only if it takes a while, and then long enough to be read. */
function useCalmLoading(isLoading: boolean): boolean {
  const [shownSince, setShownSince] = useState<number | null>(null);
  const isShown = shownSince !== null;
  useEffect(() => {
    if (isLoading === isShown) return;
    const wait = shownSince === null ? DELAY : shownSince + SHORTEST - performance.now();
    const timer = setTimeout(() => setShownSince(isLoading ? performance.now() : null), wait);
    return () => clearTimeout(timer);
  }, [isLoading, isShown, shownSince]);
  return isShown;
}
