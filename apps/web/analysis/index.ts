export { benchmarkTool } from "./benchmark/benchmark-tool.ts";
export { RegexDiagramSection, regexDiagramTool } from "./diagram/regex-diagram-section.tsx";
