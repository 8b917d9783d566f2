// Apart from the library's other index: the chart kit is large, and few features draw charts.

export { ChartGrid, ChartTooltip, ChartXAxis, ChartYAxis } from "./chart-axes.tsx";
export { ChartFrame, ChartLegendItem } from "./chart-legend.tsx";
export { ChartPanel, StatTile } from "./chart-panel.tsx";
