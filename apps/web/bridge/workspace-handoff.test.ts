/*
 * Checks how the panel settings that the shell kept for a tab become the view of a page, both with
 * settings to restore and with none.
 */
import { expect, test, vi } from "vitest";
import { takeDesktopWorkspace } from "./workspace-handoff.ts";

async function readView(tab: object) {
  // What a test passes comes last, so it overrides these defaults.
  const handoff = { tab: { workspace: null, destination: null, isDirty: false, ...tab } };
  const takeWorkspace = async () => ({ ...handoff, fileImport: null, preferences: {} });
  vi.stubGlobal("window", { desktopRuntime: { takeWorkspace } });
  const { view } = await takeDesktopWorkspace();
  vi.unstubAllGlobals();
  return view;
}

test("a tab has its panels as they were left, and sections that are new behind them", async () => {
  const detailsOrder = ["quickref", "gone", "explanation", "match-info"];
  const visibleDetails = ["quickref", "gone"];
  // "gone" drops out of both lists, the three known sections keep their order and four others
  // follow. Only "quickref" is visible: new sections start hidden here. The width was not given
  // and comes out as 240.
  expect(await readView({ leftSidebarVisible: false, detailsOrder, visibleDetails })).toMatchObject(
    {
      leftSidebar: { visible: false, width: 240 },
      rightSidebar: {
        sectionOrder: [
          ...["quickref", "explanation", "match-info"],
          ...["diagram", "unit-test-summary", "pipeline-summary", "assistant"],
        ],
        visibleSections: ["quickref"],
      },
    },
  );
  expect(await readView({})).toMatchObject({
    leftSidebar: { visible: true },
    rightSidebar: { sectionOrder: { 0: "explanation" }, visibleSections: { length: 5 } },
  });
});
