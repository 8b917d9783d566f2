/*
 * Tests the debugger's dialog in a real browser: moving through a trace by key and pointer,
 * recording more of it, the layout in small windows and long languages, and what is shown for unit
 * tests and refused patterns. `openPage` prepares the page and the locators, but the dialog opens
 * only once a test calls `open` or `openForTest`. As recording and painting take time, most checks
 * wait for a text or poll a value before the next action builds on it.
 */
import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

type Options = Parameters<typeof import("../analysis-page.fixture.tsx")["openAnalysisPage"]>[1];

/**
 * The locators are looked up at each use, so they can be made before the dialog exists and hold
 * when it is opened again.
 */
async function openPage(options: Options) {
  const page = await openModulePage();
  const tool = await page.evaluateHandle(async (options) => {
    const { openAnalysisPage } = await import("/apps/web/analysis/analysis-page.fixture.tsx");
    return openAnalysisPage("debugger", options);
  }, options);
  const dialog = page.getByRole("dialog", { name: "Regex Debugger" });
  const button = (name: string) => dialog.getByRole("button", { name, exact: true });
  return {
    page,
    tool,
    dialog,
    button,
    graph: dialog.getByRole("group", { name: "Regex execution graph" }),
    inspector: dialog.getByRole("complementary", { name: "Input and captures" }),
    press: (name: string) => button(name).click(),
    // A button can be disabled by the attribute or by `aria-disabled` alone, so both are asked.
    isEnabled: async (name: string) =>
      (await button(name).getAttribute("aria-disabled")) !== "true" &&
      (await button(name).isEnabled()),
  };
}

/**
 * The text has no "b", so the engine tries the many ways of dividing 23 letters among the
 * repetitions. That fills the first 10,000 events within a single attempt.
 */
const nested = { regex: "(a+)+b", flags: "", testStrings: [`${"a".repeat(23)}c`] };

test("the keys lead through a trace that the inspector explains", async () => {
  const { page, tool, dialog, inspector } = await openPage(nested);
  await tool.evaluate(({ open }) => open());
  await dialog.getByText("Recorded 10,000 events and 1 attempt").waitFor();
  await inspector.getByText("Select an operation to inspect its input.").waitFor();

  // Each step starts from the operation that the one before has selected, so their order matters.
  // The inner `a+` takes all 23 letters, a further round finds none, and `b` fails at the "c".
  // Then `a+` gives back one letter, and a new round of the group takes it.
  const steps: [key: string, outcome: string, selected: string][] = [
    ["Shift+ArrowRight", "Consumed 23 characters", "a+"],
    ["Shift+ArrowRight", "Did not match", "a+"],
    ["Control+ArrowRight", "Consumed 23 characters", "(a+)+"],
    ["ArrowRight", "Did not match", "b"],
    ["Shift+ArrowRight", "Gave back 1 character", "a+"],
    ["ArrowUp", "No text consumed", "(a+)+"],
    ["ArrowDown", "Gave back 1 character", "a+"],
    ["Shift+ArrowRight", "Consumed 1 character", "a+"],
  ];
  for (const [key, outcome, selected] of steps) {
    await page.keyboard.press(key);
    await inspector.getByRole("status").getByText(outcome, { exact: true }).waitFor();
    // The key is on both sides only so that a failure tells which step it was.
    expect([key, await dialog.locator("mark").innerText()]).toEqual([key, selected]);
  }
  const details = inspector.getByRole("table", { name: "Operation details" });
  // After one letter was given back, the second round starts at 22 and takes the last "a".
  expect(await details.getByRole("row").nth(1).innerText()).toBe("Input position\t22 → 23");
  await inspector.getByRole("img", { name: "Next input position: 23" }).waitFor();
  const captures = inspector.getByRole("table", { name: "Captures" }).getByRole("cell");
  // The second round of the group has not ended yet, so the capture still holds the 22 letters of
  // the first.
  expect(await captures.allTextContents()).toEqual(["a".repeat(22)]);
  expect(page.errors).toEqual([]);
});

test("more is recorded on request, until another pattern has its own first trace", async () => {
  const { tool, dialog, press } = await openPage(nested);
  await tool.evaluate(({ open }) => open());
  await press("Record more");
  await dialog.getByText("Recorded 20,000 events and 1 attempt").waitFor();
  // The count falls from 20,000 back to 10,000, which shows that the longer limit does not carry
  // over to a new pattern.
  await tool.evaluate(({ setRegex }) => setRegex("(a+)+?b"));
  await dialog.getByText("Recorded 10,000 events").waitFor();
  await dialog.getByText("Incomplete trace").waitFor();
  // This pattern matches the whole text at the first attempt, so its trace is short and complete.
  await tool.evaluate(({ setRegex }) => setRegex("a+c"));
  await dialog.getByText("and 1 attempt").waitFor();
  expect(await dialog.getByText("Incomplete trace").count()).toBe(0);
});

test("the pointer zooms, selects and moves the window over the trace", async () => {
  const { page, tool, dialog, graph, inspector, press, isEnabled } = await openPage({
    regex: "(\\w+)-(\\d)",
    testStrings: ["gull-3 tern-1"],
    flags: "g",
  });
  await tool.evaluate(({ open }) => open());
  await dialog.getByText(/^Recorded/).waitFor();
  expect([await isEnabled("Zoom out"), await isEnabled("Reset zoom")]).toEqual([false, false]);
  // The chart has two pictures: the strip over the whole trace, and below it the rows of
  // operations.
  const [strip, rows] = [graph.locator("canvas").first(), graph.locator("canvas").last()];

  // The first row holds the attempts; what is selected is cleared by another click. The element that
  // scrolls lies over the picture.
  const attempt = { position: { x: 30, y: 15 }, force: true };
  await rows.click(attempt);
  await inspector.getByText("Match found").waitFor();
  await rows.click(attempt);
  await inspector.getByText("Select an operation").waitFor();
  await rows.dblclick(attempt);
  await expect.poll(() => isEnabled("Zoom out")).toBe(true);

  await press("Next match");
  await inspector.getByText(/^Consumed/).waitFor();
  const { width } = (await strip.boundingBox())!;
  // A click near the strip's right end takes the window to the end of the trace, and the selection
  // goes with it.
  await strip.click({ position: { x: 0.98 * width, y: 20 } });
  const details = inspector.getByRole("table", { name: "Operation details" });
  // The tab before the 1 and the end after it make this match the value 1 alone, not 11 or 21.
  await expect.poll(() => details.getByRole("row").first().innerText()).not.toMatch(/\t1$/);

  await press("Reset zoom");
  // Resetting the zoom clears the selection, too.
  await inspector.getByText("Select an operation").waitFor();
  await expect.poll(() => isEnabled("Zoom out")).toBe(false);
  // The wheel acts where the pointer is, so it has to be over the rows first.
  await rows.hover({ force: true });
  await page.mouse.wheel(0, -300);
  await expect.poll(() => isEnabled("Zoom out")).toBe(true);
  expect(page.errors).toEqual([]);
});

test("the chart keeps its height in a low window, and the controls their line in every language", async () => {
  const { page, tool, dialog, graph } = await openPage(nested);
  await page.setViewportSize({ width: 640, height: 400 });
  await tool.evaluate(({ open }) => open());
  const legend = dialog.getByRole("list", { name: "Graph legend" });
  await legend.waitFor();
  const [chart, below] = [(await graph.boundingBox())!, (await legend.boundingBox())!];
  expect(chart.height).toBeGreaterThan(200);
  expect(below.y).toBeGreaterThan(chart.y + chart.height);
  // The click succeeds only if the legend can be scrolled into view and nothing covers it.
  await legend.click();
  await page.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });

  // It has the longest words.
  const russian = JSON.parse(readFileSync("packages/translations/catalogs/ru.json", "utf8"));
  // The catalog is read on this side and handed over as an argument, since the function runs in
  // the page and can't see the variables here.
  await page.evaluate(async (catalog) => {
    const { updateTranslations } = await import("/packages/translations/src/index.ts");
    updateTranslations(catalog);
  }, russian);
  await page.setViewportSize({ width: 1280, height: 800 });
  await tool.evaluate(({ open }) => open());
  // The catalog is keyed by the English text, which gives the translated name to look for.
  const getTop = async (name: string) =>
    (await page.getByRole("button", { name: russian[name], exact: true }).boundingBox())!.y;
  // The dialog still moves while it opens.
  const getDistance = async () => (await getTop("Zoom in")) - (await getTop("Next trace event"));
  // A distance of 0 means that the first and the second group of controls have not wrapped onto
  // separate lines.
  await expect.poll(getDistance).toBe(0);
});

test("the excerpt shows what a lookbehind checks, and from where", async () => {
  const { page, tool, press, inspector } = await openPage({
    regex: "(?<=a|bc)d",
    flags: "",
    testStrings: ["xbcd"],
  });
  await tool.evaluate(({ open }) => open());
  await press("Next match");
  // Finds the excerpt by its mark at position 3, just before the "d". Both selections below have
  // that position, so one locator serves for both.
  const excerpt = inspector.locator("code", {
    has: page.getByRole("img", { name: "Next input position: 3" }),
  });
  expect(await excerpt.innerText()).toBe("…cd");
  await page.keyboard.press("ArrowUp");
  // For the lookbehind itself the excerpt reaches back over the text it checks, so the part that
  // was cut to "…" is now shown.
  await expect.poll(() => excerpt.innerText()).toBe("xbcd");
  await inspector.getByText("No text consumed").waitFor();
});

test("a unit test brings its own text", async () => {
  const { tool, dialog } = await openPage({ regex: "a", unitTests: ["bbb", "a"] });
  await tool.evaluate(({ openForTest }) => openForTest(0));
  // Three letters give four attempts, as the engine also tries the position after the last one.
  await dialog.getByText("and 4 attempts").waitFor();
});

test("a pattern that the engine refuses is told", async () => {
  // PCRE2 does not accept a lookbehind of unlimited length, so the pattern fails before there is
  // any trace.
  const { tool, dialog } = await openPage({ regex: "(?<=a+)b" });
  await tool.evaluate(({ open }) => open());
  await dialog.getByText("The debugger could not record this pattern:").waitFor();
});
