export { RedosAnalysisIndicator } from "./backtracking/redos-analysis-indicator.tsx";
export { RedosAnalysisToolbarItem } from "./backtracking/redos-analysis-toolbar-item.tsx";
export { benchmarkTool } from "./benchmark/benchmark-tool.ts";
export { debuggerTool } from "./debugger/debugger-tool.ts";
export { RegexDiagramSection, regexDiagramTool } from "./diagram/regex-diagram-section.tsx";
