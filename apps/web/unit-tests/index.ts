export { ExportResultsButton, unitTestExporterTool } from "./export/unit-test-exporter-tool.tsx";
export { UnitTestSummarySection, UnitTestsPanel } from "./lazy-panels.tsx";
export { evaluateUnitTest, type UnitTestVerdict } from "./running/evaluate-unit-test.ts";
export { runUnitTest, type TestedRegex } from "./running/run-unit-test.ts";
