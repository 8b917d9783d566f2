import { t } from "@sievelab/translations";
import { type CSSProperties, createContext, type ReactNode, useContext, useMemo } from "react";
import { type PanelGroup, useAppSelector } from "../../store/index.ts";
import { joinClasses, ResizeHandle } from "../../ui/index.ts";
import { PanelBoundary } from "./panel-boundary.tsx";
import { getPanelTracks } from "./panel-tracks.ts";
import styles from "./resizable-column.module.css";
import { type ColumnResizing, useColumnResizing } from "./use-column-resizing.ts";

interface ColumnPanel {
  key: string;
  /** Names the gutters beside the panel. */
  label: string;
}

interface Column {
  panels: readonly ColumnPanel[];
  resizing: ColumnResizing;
}

const ColumnContext = createContext<Column | null>(null);

interface ResizableColumnProps {
  /** Where the sizes of the panels are kept. */
  sizeKey: PanelGroup;
  /** In the order shown. */
  panels: readonly ColumnPanel[];
  /** The first panel is as high as its content, and the others share the rest. */
  fitFirstPanel?: boolean;
  className?: string;
  /** A `ResizablePanel` for each panel. */
  children: ReactNode;
}

/** Panels one above the other, with gutters between them that can be dragged. */
export function ResizableColumn({
  sizeKey,
  panels,
  fitFirstPanel = false,
  className,
  children,
}: ResizableColumnProps) {
  const resizing = useColumnResizing(sizeKey, fitFirstPanel);
  const sizes = useAppSelector(({ view }) => view.panelSizes[sizeKey]);
  const keys = panels.map(({ key }) => key);
  const firstSize = fitFirstPanel ? sizes[keys[0] ?? ""] : undefined;
  const style: CSSProperties & Record<`--${string}`, string | number | undefined> = {
    "--panel-count": panels.length,
    "--panel-rows": getPanelTracks(keys, sizes, fitFirstPanel),
    "--content-track": firstSize === undefined ? undefined : "var(--sized-content-track)",
    "--content-size": firstSize === undefined ? undefined : `${100 * firstSize}%`,
  };
  const context = useMemo(() => ({ panels, resizing }), [panels, resizing]);
  return (
    <ColumnContext value={context}>
      <div
        ref={resizing.column}
        className={joinClasses(styles.column, className)}
        style={style}
        data-fit-first={fitFirstPanel || undefined}
      >
        {children}
      </div>
    </ColumnContext>
  );
}

/** A panel of a column, with the gutter that parts it from the one before. */
export function ResizablePanel({ panelKey, children }: { panelKey: string; children: ReactNode }) {
  const column = useContext(ColumnContext);
  if (!column) throw new Error("ResizablePanel requires a ResizableColumn");
  const { panels, resizing } = column;
  const gutter = panels.findIndex(({ key }) => key === panelKey) - 1;
  const [before, after] = [panels[gutter], panels[gutter + 1]];
  return (
    <>
      {before && after && (
        <div className={styles.gutter}>
          <ResizeHandle
            orientation="horizontal"
            ariaLabel={t("Resize {1} and {2}", before.label, after.label)}
            className={styles.handle}
            getBounds={() => resizing.getBounds(gutter)}
            onValueChange={(height) => resizing.resize(gutter, height)}
            onResizeEnd={resizing.endResize}
            onReset={() => resizing.reset(gutter)}
          />
        </div>
      )}
      <div className={styles.panel} data-panel-key={panelKey}>
        <PanelBoundary>{children}</PanelBoundary>
      </div>
    </>
  );
}
