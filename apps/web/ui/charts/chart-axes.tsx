/*
 * Wraps the axes, grid and tooltip of Recharts in one shared look, drawn from the page's CSS
 * variables. The caller's props are spread last, so a passed prop replaces its default whole: a
 * `tick` of the caller's loses the dimmed fill and small size unless it repeats them.
 */
import type { ComponentProps } from "react";
import { CartesianGrid, Tooltip, XAxis, YAxis } from "recharts";

const line = { stroke: "var(--color-line)", strokeWidth: 1 };

const axis = {
  axisLine: line,
  tickLine: line,
  tick: { fill: "var(--color-text-dimmed)", fontSize: "var(--font-size-small)" },
};

export function ChartXAxis(props: ComponentProps<typeof XAxis>) {
  return <XAxis {...axis} tickCount={8} height={48} {...props} />;
}

export function ChartYAxis(props: ComponentProps<typeof YAxis>) {
  return <YAxis {...axis} width={92} {...props} />;
}

export function ChartGrid(props: ComponentProps<typeof CartesianGrid>) {
  return <CartesianGrid {...line} strokeDasharray="3 3" {...props} />;
}

/** Shows what is under the pointer; `content` draws it, usually as a `ChartPanel`. */
export function ChartTooltip(props: ComponentProps<typeof Tooltip>) {
  return <Tooltip cursor={{ ...line, strokeDasharray: "4 4" }} {...props} />;
}
