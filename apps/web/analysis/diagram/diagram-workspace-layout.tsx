/*
 * Places the pattern and the diagram in one column and the explanation beside it, with a handle
 * that sets the explanation's width. That width is kept in the store as the one of the right
 * sidebar, and reaches the stylesheet as the property --sidebar-width. While the handle moves, the
 * property is written straight to the element; the store hears of it only when the move ends.
 */
import { t } from "@sievelab/translations";
import { type CSSProperties, type ReactNode, useId, useRef } from "react";
import { ResizableColumn, ResizablePanel } from "../../frame/index.ts";
import {
  rightSidebarWidthChanged,
  rightSidebarWidthReset,
  useAppDispatch,
  useAppSelector,
} from "../../store/index.ts";
import { PanelHeading, ResizeHandle } from "../../ui/index.ts";
import styles from "./workspace.module.css";

interface DiagramWorkspaceLayoutProps {
  editor: ReactNode;
  explanation: ReactNode;
  /** The diagram. */
  children: ReactNode;
}

/** The pattern above its diagram, and beside both the explanation, as wide as the page's own details. */
export function DiagramWorkspaceLayout({
  editor,
  explanation,
  children,
}: DiagramWorkspaceLayoutProps) {
  const headingId = useId();
  const dispatch = useAppDispatch();
  const width = useAppSelector(({ view }) => view.rightSidebar.width);
  const layout = useRef<HTMLDivElement>(null);
  const details = useRef<HTMLElement>(null);
  // Measured on the page, because the stored width may be null and lags behind the screen while
  // the handle moves.
  const getWidth = () => details.current!.getBoundingClientRect().width;
  // With null in the store the property stays unset and the stylesheet decides; a stored 320
  // becomes 320px.
  const style: CSSProperties & Record<"--sidebar-width", string | undefined> = {
    "--sidebar-width": width === null ? undefined : `${width}px`,
  };
  return (
    <div ref={layout} className={styles.workspace} style={style}>
      <ResizableColumn
        sizeKey="editor"
        fitFirstPanel
        panels={[
          { key: "regex", label: t("Regular Expression") },
          { key: "input", label: t("Diagram") },
        ]}
      >
        <ResizablePanel panelKey="regex">{editor}</ResizablePanel>
        <ResizablePanel panelKey="input">{children}</ResizablePanel>
      </ResizableColumn>
      <ResizeHandle
        className={styles.separator}
        ariaLabel={t("Resize diagram and explanation")}
        reverseDirection
        getBounds={() => ({ min: 0, max: layout.current!.clientWidth, value: getWidth() })}
        onValueChange={(value) =>
          layout.current!.style.setProperty("--sidebar-width", `${value}px`)
        }
        onResizeEnd={() => dispatch(rightSidebarWidthChanged(getWidth()))}
        onReset={() => {
          // React compares with the style it rendered last. If the store holds null already, the
          // reset changes nothing for it, and a width written during a move would stay on the
          // element.
          layout.current!.style.removeProperty("--sidebar-width");
          dispatch(rightSidebarWidthReset());
        }}
      />
      <section ref={details} className={styles.details} aria-labelledby={headingId}>
        <PanelHeading id={headingId} text={t("Explanation")} />
        <div className={styles.explanation}>{explanation}</div>
      </section>
    </div>
  );
}
