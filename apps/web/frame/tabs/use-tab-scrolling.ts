import { type RefObject, useLayoutEffect, useRef } from "react";

interface ShownTabs {
  selectedKey: string | null;
  selectedIndex: number;
  tabCount: number;
  isSorting: boolean;
}

/** Marks at which ends the row hides tabs; a pixel may be lost to rounding. */
function markHiddenEnds(row: HTMLElement): void {
  const hiddenAtEnd = row.scrollWidth - row.clientWidth - row.scrollLeft;
  row.dataset.scrollLeft = String(row.scrollLeft > 1);
  row.dataset.scrollRight = String(hiddenAtEnd > 1);
}

/** With all that belongs to it, whose width does not change when its button shows. */
function findSelectedTab(row: HTMLElement): Element | null {
  return row.querySelector(':scope > :has([aria-selected="true"])');
}

function showSelectedTab(row: HTMLElement): void {
  const tab = findSelectedTab(row);
  if (!tab) return;
  // Scrolled by hand: the browser's own way would move everything around the row too.
  const { left, right } = row.getBoundingClientRect();
  const bounds = tab.getBoundingClientRect();
  if (bounds.left < left) row.scrollLeft -= left - bounds.left;
  else if (bounds.right > right) row.scrollLeft += bounds.right - right;
}

/** Keeps the selected tab in view, except while tabs are dragged. The result is for the row. */
export function useTabScrolling({
  selectedKey,
  selectedIndex,
  tabCount,
  isSorting,
}: ShownTabs): RefObject<HTMLDivElement | null> {
  const ref = useRef<HTMLDivElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another selection or place counts too
  useLayoutEffect(() => {
    const row = ref.current;
    if (!row) return;
    const update = () => {
      if (!isSorting) showSelectedTab(row);
      markHiddenEnds(row);
    };
    const markEnds = () => markHiddenEnds(row);
    update();
    const observer = new ResizeObserver(update);
    observer.observe(row);
    // All tabs are equally wide, but only the selected one is there wherever the row is scrolled to.
    const selected = findSelectedTab(row);
    if (selected) observer.observe(selected);
    row.addEventListener("scroll", markEnds, { passive: true });
    return () => {
      observer.disconnect();
      row.removeEventListener("scroll", markEnds);
    };
  }, [selectedKey, selectedIndex, tabCount, isSorting]);

  return ref;
}
