import { type RefObject, useLayoutEffect, useState } from "react";
import { type FlamegraphTheme, getFlamegraphTheme } from "./flamegraph-theme.ts";

export interface ChartMeasures {
  theme: FlamegraphTheme;
  /** Of the rows in sight, in pixels. */
  width: number;
  height: number;
}

/** Measures the chart's element, and again when its size or the look of the page changes. */
export function useChartMeasures(rows: RefObject<HTMLElement | null>): ChartMeasures | null {
  const [measures, setMeasures] = useState<ChartMeasures | null>(null);
  useLayoutEffect(() => {
    const element = rows.current!;
    const measure = () => {
      const { clientWidth: width, clientHeight: height } = element;
      setMeasures(width === 0 ? null : { theme: getFlamegraphTheme(element), width, height });
    };
    const sizes = new ResizeObserver(measure);
    sizes.observe(element);
    // Theme, colours and text size are attributes of the root.
    const looks = new MutationObserver(measure);
    looks.observe(document.documentElement, { attributes: true });
    return () => {
      sizes.disconnect();
      looks.disconnect();
    };
  }, [rows]);
  return measures;
}
