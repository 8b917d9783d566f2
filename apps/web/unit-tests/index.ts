export { ExportResultsButton, unitTestExporterTool } from "./export/unit-test-exporter-tool.tsx";
export { UnitTestSummarySection, UnitTestsPanel } from "./lazy-panels.tsx";
export { runUnitTest } from "./running/run-unit-test.ts";
