/*
 * Drives the pipeline page in a browser and compares what a user sees with what the store holds.
 * `open` loads the fixture inside the page, fills it with an input and layers, and returns
 * locators along with functions that reach the store through a handle. The tests then type, use
 * menus and switch between tabs. As the pipeline runs in its own time, they wait for a status, a
 * text or an element before they go on.
 */
import type { PipelineLayer } from "@sievelab/schemas";
import { expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";
import type { Settings } from "../store/index.ts";

/**
 * Layers have no name here, so their tabs carry the label of the operation: "Trim lines" for
 * `trim`, "Substitution" for a replacement. The tests find tabs by these labels.
 */
const common = { name: null, disabled: false } as const;
const trim: PipelineLayer = {
  ...common,
  key: "trim",
  type: "text",
  operation: "trim-lines",
  settings: {},
};
/**
 * Gives a regex layer that replaces each match. Only the .NET flavour takes a quotation mark as
 * its delimiter here, the others a slash.
 */
const createReplacement = (
  key: string,
  regex: string,
  substitution: string,
  flavor: "pcre2" | "dotnet" | "javascript" = "pcre2",
): PipelineLayer => ({
  ...common,
  key,
  type: "regex",
  operation: "replace",
  settings: {},
  regex,
  substitution,
  flavor,
  flags: "g",
  delimiter: flavor === "dotnet" ? '"' : "/",
});

/**
 * The last layer given is the selected one when the page opens; without layers none is selected,
 * and the input is shown.
 */
async function open(input: string, ...layers: PipelineLayer[]) {
  const page = await openModulePage();
  // The fixture's functions stay in the browser, and the test holds only a handle to them. Input
  // and layers are copied into the page, so they must be plain data.
  const pipeline = await page.evaluateHandle(
    async ([input, layers]) => {
      const { openPipelinePage } = await import("/apps/web/pipeline/pipeline-page.fixture.tsx");
      return openPipelinePage(input, layers);
    },
    [input, layers] as const,
  );
  const summary = page.getByRole("region", { name: "Summary" });
  return {
    page,
    summary,
    getTab: (name: string) => page.getByRole("tab", { name, exact: true }),
    getText: (name: string) => page.getByRole("textbox", { name, exact: true }),
    waitForStatus: (text: string) => summary.getByRole("status").getByText(text).waitFor(),
    // `void` drops what the dispatch returns, so that nothing has to be carried back from the
    // browser.
    set: (settings: Partial<Settings>) =>
      pipeline.evaluate((pipeline, settings) => void pipeline.set(settings), settings),
    readLayers: () => pipeline.evaluate(({ readLayers }) => readLayers()),
    /** Opens the menu of a tab and goes through its entries. */
    async choose(tab: string, ...entries: string[]) {
      await page.getByRole("tab", { name: tab, exact: true }).click({ button: "right" });
      for (const entry of entries) {
        // The role is matched by its beginning, so that radio and checkbox entries of a menu are
        // found as well as plain ones. Each click may open the submenu in which the next entry is
        // looked for.
        await page.locator("[role^=menuitem]").getByText(entry, { exact: true }).click();
      }
    },
  };
}

// Each edit is followed at once by a step that could misplace it. The "+" is typed into the second
// replacement just before the first is opened, and the "1" into the first just before the
// operation of another layer changes.
test("what is typed last into a layer goes neither into the next one nor into another operation", async () => {
  const { page, getTab, getText, choose, readLayers, waitForStatus } = await open(
    "a b",
    createReplacement("first", "a", "x"),
    trim,
    createReplacement("second", "b", "y"),
  );
  await waitForStatus("Pipeline completed");
  await getText("Regular expression").press("End");
  await page.keyboard.type("+");
  // Both replacements have a tab called "Substitution"; the first one belongs to the layer with
  // the key "first".
  await getTab("Substitution").first().click();
  expect(await getText("Regular expression").innerText()).toBe("a");
  await getText("Replacement").press("End");
  await page.keyboard.type("1");
  await choose("Trim lines", "Operation", "Sort lines");
  await choose("Sort lines", "Sort direction", "Descending");
  // "b" has become "b+" and "x" has become "x1", each in its own layer. The layer between them has
  // only its new operation and direction, with no trace of the typing.
  expect(await readLayers()).toMatchObject([
    { regex: "a", substitution: "x1" },
    { operation: "sort-lines", settings: { direction: "descending" } },
    { regex: "b+", substitution: "y" },
  ]);
  expect(page.errors).toEqual([]);
});

// Both layers show their setting in the same kind of field, a combobox. A value left over from one
// layer could thus be written into the other when the tab changes.
test("a layer's setting stays as chosen after a look at a layer that has another", async () => {
  const { page, getTab, readLayers } = await open(
    "b\na",
    {
      ...common,
      key: "sort",
      type: "text",
      operation: "sort-lines",
      settings: { direction: "ascending" },
    },
    {
      ...common,
      key: "case",
      type: "text",
      operation: "case-transform",
      settings: { case: "uppercase" },
    },
  );
  // One locator serves both layers, as the field is called "Case" or "Sort direction" depending on
  // which is selected.
  const choice = page.getByRole("combobox", { name: /^(Case|Sort direction)$/ });
  await choice.click();
  await page.getByRole("option", { name: "Lowercase" }).click();
  await getTab("Sort lines").click();
  await choice.getByText("Ascending").waitFor();
  await getTab("Case transform").click();
  // This matches any label that ends in "case", so it waits only until the field belongs to the
  // case layer again. Which case was kept is checked in the store afterwards.
  await choice.getByText(/case$/).waitFor();
  expect(await readLayers()).toMatchObject([{}, { settings: { case: "lowercase" } }]);
});

// The pattern is there but the replacement is empty, which is the state in which the hint appears.
// Its backslashes are doubled only for the string: the page shows single ones.
test("an extraction without a template says how to begin", async () => {
  const { page } = await open("a1", {
    ...common,
    key: "extract",
    type: "regex",
    operation: "extract",
    settings: {},
    regex: "a",
    substitution: "",
    flavor: "python",
    flags: "g",
    delimiter: '"',
  });
  await page.getByText("For one match per line, enter \\g<0>\\n").waitFor();
});

test("a long pattern scrolls, and covers neither its replacement nor the texts", async () => {
  // Forty copies of 15 characters make 600, far more than fits in a line of a window 900 pixels
  // wide.
  const pattern = "(?<word>[a-z]+)".repeat(40);
  const { page, getText } = await open("a", createReplacement("long", pattern, "$1"));
  await page.setViewportSize({ width: 900, height: 640 });
  const getBox = async (text: string) => (await getText(text).boundingBox())!;
  const [replacement, input] = [await getBox("Replacement"), await getBox("Input")];
  expect(replacement.y + replacement.height).toBeLessThan(input.y);
  // The box of the whole editor is measured and not that of the textbox in it, which can be taller
  // than the part in view once the pattern scrolls.
  const field = page.locator(".cm-editor").filter({ has: getText("Regular expression") });
  const { y, height } = (await field.boundingBox())!;
  expect(y + height).toBeLessThan(replacement.y);

  // In a low window the panels scroll, and what stands beneath a text goes with it.
  await page.setViewportSize({ width: 900, height: 360 });
  // Compares the lower edge of the text with the upper edge of the bar beneath it. One pixel is
  // allowed for fractions: 200.6 over 200 is no overlap, 202 over 200 is one.
  const hasOverlap = await page.locator("[data-panel-key=input]").evaluate((panel) => {
    const [text, bar] = [".cm-scroller", ".cm-panels"].map((part) =>
      panel.querySelector(part)!.getBoundingClientRect(),
    );
    return text!.bottom > bar!.top + 1;
  });
  expect(hasOverlap).toBe(false);
});

// Going to another tab must not cost an editor its undo history. Both fields of the replacement
// and the input are edited first, then left and opened again, and only then is each edit taken
// back.
test("the input and a layer's texts can still be undone after a look at another one", async () => {
  const { page, getTab, getText } = await open("a\r\nb", trim, createReplacement("r", "a", "b"));
  for (const name of ["Regular expression", "Replacement"]) {
    await getText(name).press("End");
    // The whole word goes in as one input, so a single undo has to remove all of it.
    await page.keyboard.insertText("new");
  }
  await getTab("Input").click();
  await getText("Input").press("End");
  await page.keyboard.type("new");
  await getTab("Trim lines").click();
  await getText("Output").waitFor();
  await getTab("Input").click();
  // The undo key goes to whatever has the focus, so the test first waits until the input has it
  // again.
  await getText("Input").and(page.locator(":focus")).waitFor();
  await page.keyboard.press("Control+z");
  // The typed word is gone, and the line break of the input is still a CR with LF: the editor
  // draws the CR as a visible mark at the end of the first line.
  expect(await getText("Input").locator(".cm-line").allTextContents()).toEqual(["aCR↵", "b"]);
  await getTab("Substitution").click();
  for (const [name, text] of [
    ["Regular expression", "a"],
    ["Replacement", "b"],
  ] as const) {
    // The edits outlived the change of tabs, "anew" and "bnew", and one undo in each field leads
    // back to "a" and "b".
    expect(await getText(name).innerText()).toBe(`${text}new`);
    await getText(name).click();
    await page.keyboard.press("Control+z");
    expect(await getText(name).innerText()).toBe(text);
  }
  expect(page.errors).toEqual([]);
});

// Three replacements follow one another, so that each place tells which run it comes from: "d"
// ends up in the clipboard, "b" stays in the output when it goes stale, and "c" appears only after
// the next run.
test("a stale text can be read but not copied, until the pipeline has run again", async () => {
  const { page, getText, set, waitForStatus } = await open(
    " a ",
    trim,
    createReplacement("r", "a", "b"),
  );
  const copyOutput = page
    .getByRole("region", { name: "Output", exact: true })
    .getByRole("button", { name: "Copy to clipboard" });
  await copyOutput.waitFor();
  expect(await getText("Output").innerText()).toBe("b");
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  const readClipboard = () => page.evaluate(() => navigator.clipboard.readText());
  // While the last keys are still on their way, it is what they lead to.
  await getText("Replacement").fill("d");
  // There is no wait between typing and the click. The copy must therefore be the result of the
  // new replacement, "d", and not the "b" that was shown before.
  await copyOutput.click();
  await expect.poll(readClipboard).toBe("d");
  // The output goes back to "b" while the clipboard keeps "d". A later copy of the stale text
  // could thus not go unnoticed.
  await getText("Replacement").fill("b");
  await expect.poll(() => getText("Output").innerText()).toBe("b");

  // From here on an edit leaves the old output in place until someone starts the pipeline.
  await set({ autoRunTextPipeline: false });
  await getText("Replacement").fill("c");
  await copyOutput.waitFor({ state: "detached" });
  await waitForStatus("Ready to run");
  await page
    .getByRole("rowheader", { name: "2. Substitution" })
    .and(page.locator("[aria-description='Out of date']"))
    .waitFor();
  expect(await getText("Output").innerText()).toBe("b");
  // With the button gone, the keyboard is the other way to copy. It has to open a dialog and leave
  // the clipboard at "d".
  await getText("Output").press("Control+a");
  await getText("Output").press("Control+c");
  await page.getByRole("dialog").getByText("Out of date").waitFor();
  expect(await readClipboard()).toBe("d");
  await page.keyboard.press("Control+Enter");
  await copyOutput.waitFor();
  expect(await getText("Output").innerText()).toBe("c");
});

test("an error stops the pipeline at its layer, which says what is wrong", async () => {
  const { page, summary, getTab, getText, waitForStatus } = await open(
    "a",
    createReplacement("r", "(a+)+$", "$1"),
    trim,
  );
  await waitForStatus("Pipeline completed");
  await getTab("Substitution").click();
  // The pattern has one group, so "$2" refers to a group that does not exist.
  await getText("Replacement").fill("$2");
  await waitForStatus("1 layer needs attention");
  await summary.locator("[aria-description='Error in substitution']").waitFor();
  // The replacement is still wrong, but the missing pattern is what the layer now reports.
  await getText("Regular expression").fill("");
  await summary.locator("[aria-description='Missing regular expression']").waitFor();
  // Two nested groups make the unchanged "$2" valid, so the pipeline recovers through the pattern
  // alone.
  await getText("Regular expression").fill("((a))");
  await waitForStatus("Pipeline completed");
  expect(page.errors).toEqual([]);
});

test("a layer that took too long leads to the time limit", async () => {
  // The nested quantifiers can split 40 letters in 2 to the power of 39 ways, and the "b" at the
  // end makes every one fail. A backtracking engine does not finish this within any usual time
  // limit.
  const endless = createReplacement("r", "(a+)+$", "x", "javascript");
  const { page } = await open(`${"a".repeat(40)}b`, endless);
  await page.getByRole("button", { name: "Adjust timeout" }).waitFor();
});

test("a new layer after a ready-made one has the user's own flags", async () => {
  const { choose, readLayers } = await open("a");
  await choose("Input", "Add layer after", "Text", "Collapse spaces and tabs");
  await choose("Collapse spaces and tabs", "Add layer after", "Regex", "Regex extraction");
  // The ready-made layer brings its own "gx". The layer added after it must not take these over:
  // it starts with "gm" and an empty pattern.
  await expect.poll(readLayers).toMatchObject([{ flags: "gx" }, { flags: "gm", regex: "" }]);
});

test("new layers take their place and the pattern's language from the one before", async () => {
  const { page, getTab, choose, readLayers } = await open(
    "a",
    createReplacement("r", "a", "b", "dotnet"),
  );
  // The button adds a layer at the end, behind the replacement, while the menu of the input adds
  // one in front of all the others.
  await page.getByRole("button", { name: "Add layer" }).click();
  await page.getByRole("menuitem", { name: "Regex" }).click();
  await page.getByRole("menuitem", { name: "Filter lines" }).click();
  await choose("Input", "Add layer after", "Text", "Limit lines");
  const lineCount = page.getByRole("textbox", { name: "Line count" });
  // Kept from before any typing, to compare with the layer once the digit has come and gone.
  const [added] = await readLayers();
  // A digit that was taken back is not meant.
  await lineCount.fill("7");
  await lineCount.fill("");
  expect((await readLayers())[0]).toEqual(added);
  // The comma only groups digits and the fraction is rounded: 1,202.6 is stored as 1203.
  await lineCount.fill("1,202.6");
  await expect
    .poll(readLayers)
    .toMatchObject([
      { operation: "limit-lines", settings: { from: "first", count: 1203 } },
      { key: "r" },
      { operation: "filter-lines", flavor: "dotnet", regex: "" },
    ]);

  // A pattern is not thrown away without a question.
  await choose("Filter lines", "Delete");
  // The filter's pattern is still empty, so it goes at once. The replacement has one, and its
  // deletion has to be confirmed in the next steps.
  await getTab("Filter lines").waitFor({ state: "detached" });
  await choose("Substitution", "Delete");
  await page.getByRole("button", { name: "Delete layer" }).click();
  // Only the layer that limits lines is left, which gives the clearing below something to remove.
  await expect.poll(async () => (await readLayers()).length).toBe(1);

  await page.getByRole("button", { name: "Pipeline actions" }).click();
  await page.getByRole("menuitem", { name: "Clear pipeline" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Clear pipeline" }).click();
  await page.getByText("to add a pipeline layer.").waitFor();
  expect(await page.getByRole("textbox", { name: "Input" }).innerText()).toContain(
    "Paste text here",
  );
  expect(page.errors).toEqual([]);
});
