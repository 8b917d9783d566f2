/*
 * Drives the benchmark dialog in a real browser, from the warm-up to the results, a cancelled run
 * and runs that fail. Each test opens the analysis page through the fixture and then acts on it in
 * two ways: through the handle `tool`, which opens the dialog or changes the pattern, and through
 * the roles and texts that a user meets.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

/**
 * Taken from the fixture's own signature. The import exists in types only, so the fixture is not
 * loaded on this side.
 */
type Options = Parameters<typeof import("../analysis-page.fixture.tsx")["openAnalysisPage"]>[1];

async function openPage(options: Options) {
  const page = await openModulePage();
  // A handle keeps the returned object in the page, where its functions can be called later. A
  // plain `evaluate` would have to serialize them.
  const tool = await page.evaluateHandle(async (options) => {
    const { openAnalysisPage } = await import("/apps/web/analysis/analysis-page.fixture.tsx");
    return openAnalysisPage("benchmark", options);
  }, options);
  return { page, tool };
}

test("the pattern is measured over every enabled test string, and again when it changes", async () => {
  // The null stands for a test string that is not enabled, hence the 2 of 3 below.
  const { page, tool } = await openPage({ regex: "a+", testStrings: ["aaa", null, "b"] });
  await tool.evaluate(({ open }) => open());
  const dialog = page.getByRole("dialog", { name: "Benchmark Regex" });
  const stage = dialog.getByRole("status").first();
  await expect.poll(() => stage.innerText()).toBe("Warming up...");
  await dialog.getByText("across all 2 enabled test strings").waitFor();
  expect(await stage.innerText()).toBe("Benchmark results");
  const figures = dialog.getByRole("complementary", { name: "Benchmark results" });
  expect(await figures.locator("dt").allInnerTexts()).toEqual([
    "Median latency",
    "95th percentile",
    "Estimated engine throughput",
    "Measured samples",
    "Jitter",
  ]);
  const timeline = dialog.getByRole("group", { name: "Execution timeline" });
  await timeline.press("ArrowRight");
  const firstSample = timeline.getByRole("status").getByText("Sample 1", { exact: true });
  await firstSample.waitFor();
  // What is told of a sample can be read in a narrow window, too.
  await page.setViewportSize({ width: 640, height: 720 });
  const plot = (await timeline.boundingBox())!;
  // Moves on to a later sample, whose card must still end within the plot's right edge.
  await timeline.hover({ position: { x: plot.width * 0.45, y: 20 } });
  await firstSample.waitFor({ state: "detached" });
  const card = (await timeline.getByRole("status").locator("> *").boundingBox())!;
  expect(card.x + card.width).toBeLessThanOrEqual(plot.x + plot.width);

  await tool.evaluate(({ setRegex }) => setRegex("a+b"));
  // The warm-up has to be seen first, or the figures of the previous pattern could satisfy the
  // next wait.
  await stage.getByText("Warming up...").waitFor();
  await figures.waitFor();
  await dialog.getByRole("button", { name: "Run again" }).click();
  await dialog.getByRole("button", { name: "Cancel benchmark" }).click();
  await dialog.waitFor({ state: "detached" });
  expect(page.errors).toEqual([]);
});

test("a unit test is measured alone, and only when the tool is opened for it", async () => {
  const { page, tool } = await openPage({ regex: "a", testStrings: [null], unitTests: ["b", "a"] });
  // The position counts from 0, the dialog's name from 1.
  await tool.evaluate(({ openForTest }) => openForTest(1));
  await page
    .getByRole("dialog", { name: "Benchmark Test 2" })
    .getByText("Median latency")
    .waitFor();
  await page.keyboard.press("Escape");
  // Opened without a position, the tool falls back to the editor's test strings. The only one is
  // disabled, so there is no input, although the unit tests have texts.
  await tool.evaluate(({ open }) => open());
  const dialog = page.getByRole("dialog", { name: "Benchmark Regex" });
  await dialog.getByText("Enable a test string to run the benchmark.").waitFor();
});

// The first pattern backtracks exponentially over 60 letters, because the final "b" keeps `$` from
// matching, and so runs into the time limit. The second has a lookbehind without a fixed width,
// which Python's engine refuses.
test.each([
  ["(a+)+$", "exceeded the maximum execution time"],
  ["(?<=a+)b", "caused an error during the matching process"],
])("%s is given up with the reason", async (regex, reason) => {
  const { page, tool } = await openPage({
    regex,
    testStrings: [`${"a".repeat(60)}b`],
    flavor: "python",
  });
  await tool.evaluate(({ open }) => open());
  await page.getByRole("alert").getByText(reason).waitFor();
});
