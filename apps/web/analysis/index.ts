export { benchmarkTool } from "./benchmark/benchmark-tool.ts";
