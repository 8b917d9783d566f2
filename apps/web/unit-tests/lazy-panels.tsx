import { createLazyPanel } from "../ui/index.ts";

/** The tests of the workspace, which run while they are in view. */
export const UnitTestsPanel = createLazyPanel(
  async () => (await import("./list/unit-test-area.tsx")).UnitTestArea,
  { label: "Unit Tests" },
);

/** What came of them, for the details panel. */
export const UnitTestSummarySection = createLazyPanel(
  async () => (await import("./summary/unit-test-summary.tsx")).UnitTestSummary,
);
