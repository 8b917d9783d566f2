import { type RefObject, useLayoutEffect, useState } from "react";

/** Tabs are drawn in groups of this many: those in view and one more on either side. */
const GROUP_SIZE = 10;

interface DrawnTabs {
  from: number;
  to: number;
}

/** The tabs around those that a row shows; all of them have the same width when there are many. */
function findTabsInView(row: HTMLElement, tabCount: number): DrawnTabs {
  const tabWidth = row.scrollWidth / tabCount;
  const first = Math.floor(row.scrollLeft / tabWidth / GROUP_SIZE);
  const last = Math.floor((row.scrollLeft + row.clientWidth) / tabWidth / GROUP_SIZE);
  return { from: Math.max(0, first - 1) * GROUP_SIZE, to: (last + 2) * GROUP_SIZE };
}

/**
 * Says which tabs of a row have to be drawn. Each costs about a millisecond, and a test string for
 * each file of a folder would stop the page.
 */
export function useDrawnTabs(row: RefObject<HTMLElement | null>, tabCount: number): DrawnTabs {
  const [drawn, setDrawn] = useState<DrawnTabs>({ from: 0, to: 3 * GROUP_SIZE });
  const hasMany = tabCount > 3 * GROUP_SIZE;
  useLayoutEffect(() => {
    const { current } = row;
    if (!current || !hasMany) return;
    const update = () => {
      const next = findTabsInView(current, tabCount);
      setDrawn((last) => (last.from === next.from && last.to === next.to ? last : next));
    };
    update();
    const observer = new ResizeObserver(update);
    observer.observe(current);
    current.addEventListener("scroll", update, { passive: true });
    return () => {
      observer.disconnect();
      current.removeEventListener("scroll", update);
    };
  }, [row, tabCount, hasMany]);
  return hasMany ? drawn : { from: 0, to: tabCount };
}
