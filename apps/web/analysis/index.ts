export { benchmarkTool } from "./benchmark/benchmark-tool.ts";
export { debuggerTool } from "./debugger/debugger-tool.ts";
export { RegexDiagramSection, regexDiagramTool } from "./diagram/regex-diagram-section.tsx";
