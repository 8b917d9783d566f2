import { t } from "@sievelab/translations";
import { LazyPanel } from "../ui/index.ts";

const loadArea = async () => (await import("./list/unit-test-area.tsx")).UnitTestArea;
const loadSummary = async () => (await import("./summary/unit-test-summary.tsx")).UnitTestSummary;

/** The tests of the workspace, which run while they are in view. */
export function UnitTestsPanel() {
  return <LazyPanel load={loadArea} componentProps={{}} label={t("Unit Tests")} />;
}

/** What came of them, for the details panel. */
export function UnitTestSummarySection() {
  return <LazyPanel load={loadSummary} componentProps={{}} />;
}
