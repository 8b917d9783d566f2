/*
 * Stacks the open details sections in a resizable column beside a rail that lists open and closed
 * ones alike. Order and visibility come from the panel layout, and both dragging and moving by one
 * place end in the same store action. The panel's width is a CSS variable: rendering sets it from
 * the store, while the resize handle writes it straight to the element during a drag and calls
 * saveWidths at the end.
 */
import { t } from "@sievelab/translations";
import { type CSSProperties, type ReactNode, useRef, useState } from "react";
import {
  type DetailsSection,
  rightSidebarSectionMoved,
  rightSidebarWidthReset,
  useAppDispatch,
  useAppSelector,
} from "../../store/index.ts";
import { Announcement, type ResizeBounds, ResizeHandle, SortableList } from "../../ui/index.ts";
import { usePanelLayout } from "../layout/panel-layout.ts";
import { ResizableColumn, ResizablePanel } from "../layout/resizable-column.tsx";
import styles from "./docked-details.module.css";
import { DockedSection } from "./docked-section.tsx";
import type { ShownSection } from "./section-contents.ts";
import { SectionRail } from "./section-rail.tsx";

/** All open sections one above the other, and a rail that opens and closes each. */
export function DockedDetails() {
  const dispatch = useAppDispatch();
  const { sections } = usePanelLayout().right;
  const rail = useRef<HTMLDivElement>(null);
  /** Where the arrow keys have put a section. */
  const [newPlace, setNewPlace] = useState("");
  // Counts closed sections too, as the rail shows them and they can be sorted there.
  const isReorderable = sections.length > 1;

  // Minimizing takes the section out of the column together with the control that had the focus,
  // so the focus moves to the section's button in the rail.
  function focusRailButton(section: DetailsSection): void {
    const button = rail.current?.querySelector<HTMLElement>(`[data-section="${section}"]`);
    button?.focus({ preventScroll: true });
  }

  // Steps among the open sections only, passing over closed ones between them. With A, B and C
  // open, moving B by 1 gives place 2, so C is the target and "3 / 3" is announced. Beyond either
  // end there is no target, and nothing is moved or announced.
  function moveSection(section: DetailsSection, distance: -1 | 1): void {
    const open = sections.filter(({ visible }) => visible);
    const place = open.findIndex(({ key }) => key === section) + distance;
    const target = open[place];
    if (!target) return;
    dispatch(rightSidebarSectionMoved({ section, target: target.key }));
    setNewPlace(`${place + 1} / ${open.length}`);
  }

  return (
    <SortableList
      axis={null}
      items={sections}
      onReorder={(_, moved, target) => {
        // The target is named by its key, not its index, so this list with closed sections and the
        // shorter one in moveSection can share the action.
        dispatch(rightSidebarSectionMoved({ section: moved.key, target: target.key }));
      }}
      renderOverlay={(section) => <DraggedSection {...section} />}
    >
      {(ordered) => {
        // Taken from the order the sortable list hands out, so that column and rail agree.
        const open = ordered.filter(({ visible }) => visible);
        return (
          <>
            <DetailsAside isCollapsed={open.length === 0}>
              <ResizableColumn
                sizeKey="details"
                className={styles.sections}
                panels={open.map(({ key, title }) => ({ key, label: t(title) }))}
              >
                {open.map((section) => (
                  <ResizablePanel key={section.key} panelKey={section.key}>
                    <DockedSection
                      section={section}
                      isReorderable={isReorderable}
                      onMinimize={focusRailButton}
                      onMove={moveSection}
                    />
                  </ResizablePanel>
                ))}
              </ResizableColumn>
            </DetailsAside>
            <Announcement value={newPlace} describe={String} />
            <SectionRail ref={rail} sections={ordered} isReorderable={isReorderable} />
          </>
        );
      }}
    </SortableList>
  );
}

/** What hangs at the pointer while a section is dragged. */
function DraggedSection({ icon: Icon, title }: ShownSection) {
  return (
    <div className={styles.dragged}>
      <Icon />
      {t(title)}
    </div>
  );
}

/** The panel itself, which without an open section is there without any width. */
function DetailsAside({ isCollapsed, children }: { isCollapsed: boolean; children: ReactNode }) {
  const { right } = usePanelLayout();
  // Null means that no width was set; the variable is then left out and the stylesheet decides.
  const width = useAppSelector(({ view }) => view.rightSidebar.width);
  // CSSProperties has no custom properties, so the variable is added to the type.
  const style: CSSProperties & Record<"--sidebar-width", string | undefined> = {
    "--sidebar-width": width === null ? undefined : `${width}px`,
  };
  // The element stays mounted without open sections, so `right.ref` keeps pointing at it; only its
  // contents go.
  return (
    <aside
      ref={right.ref}
      className={styles.aside}
      style={style}
      data-details-rail={isCollapsed ? "collapsed" : "expanded"}
      aria-label={t("Details panel")}
    >
      {!isCollapsed && (
        <>
          <AsideResizeHandle />
          {children}
        </>
      )}
    </aside>
  );
}

function AsideResizeHandle() {
  const dispatch = useAppDispatch();
  const { left, right, saveWidths } = usePanelLayout();

  function getBounds(): ResizeBounds {
    // A missing element counts as 0 wide.
    const measure = (element?: HTMLElement | null) => element?.getBoundingClientRect().width ?? 0;
    // The navigation panel gives way down to its least width.
    const navigationWidth = left.dockedVisible ? measure(left.ref.current) : 0;
    // The docked navigation's width counts as room to grow into: a parent 900 wide beside a
    // navigation of 300 gives a maximum of 1200.
    return {
      min: 0,
      max: measure(right.ref.current?.parentElement) + navigationWidth,
      value: measure(right.ref.current),
    };
  }

  // Writes to the elements directly, so dragging needs no render for each step. The navigation
  // panel is told how much to leave free: for a width of 200, a least width of 240 and a rail of
  // 40, that is 280 pixels.
  function resize(width: number): void {
    right.ref.current?.style.setProperty("--sidebar-width", `${width}px`);
    left.ref.current?.style.setProperty(
      "--details-reserved-width",
      `calc(max(${width}px, var(--panel-details-min-width)) + var(--panel-rail-width))`,
    );
  }

  return (
    <ResizeHandle
      reverseDirection
      ariaLabel={t("Resize details panel")}
      className={styles.handle}
      getBounds={getBounds}
      onValueChange={resize}
      onResizeEnd={saveWidths}
      onReset={() => {
        // Has to be removed by hand because the drag set it without React. If the stored width is
        // already null, the action changes no style that React would write, and the dragged width
        // would stay.
        right.ref.current?.style.removeProperty("--sidebar-width");
        dispatch(rightSidebarWidthReset());
      }}
    />
  );
}
