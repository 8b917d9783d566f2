// Apart from the library's other index: few features draw charts.

export { ChartFrame, ChartLegendItem } from "./chart-legend.tsx";
export { ChartPanel, StatTile } from "./chart-panel.tsx";
export { type PlotPoint, toLinePath, toSmoothPath } from "./curves.ts";
export { Plot, PlotBar, PlotCurves } from "./plot.tsx";
export { getTicks, type PlotAxis, toPercent } from "./plot-axis.ts";
