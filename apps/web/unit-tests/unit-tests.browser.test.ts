/*
 * Drives the unit test panel and its summary in a real browser, by keyboard, mouse and accessible
 * names. Each test calls open, which loads the fixture inside the page and returns locators and
 * helpers bound to that page. Results arrive some time after an action, so the tests wait or poll
 * for them; a plain expect stands where the state must already hold.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

async function open(regex: string, tests: [name: string, text: string][]) {
  const page = await openModulePage();
  // The fixture returns an object with methods, which cannot be copied out of the browser. A
  // handle leaves it there, and the helpers below run their functions against it.
  const unitTests = await page.evaluateHandle(
    async ([regex, tests]) => {
      // This function runs in the browser and sees no variables of the test, so the regex and the
      // tests are passed in as its argument. The path is resolved by the server of the page.
      const { openUnitTestsPage } = await import(
        "/apps/web/unit-tests/unit-tests-page.fixture.tsx"
      );
      return openUnitTestsPage(regex, tests);
    },
    [regex, tests] as const,
  );
  const list = page.getByRole("region", { name: "Unit Tests" });
  const summary = page.getByRole("region", { name: "Unit Test Summary" });
  return {
    page,
    list,
    summary,
    /** Waits for what is seen: a screen reader may still tell of the results before. */
    waitForSummary: (text: string) =>
      summary.getByRole("strong").filter({ hasText: text }).waitFor(),
    // The inner regex is the copy that is passed into the browser; the page there is the fixture's
    // object, not Playwright's page.
    setRegex: (regex: string) => unitTests.evaluate((page, regex) => page.setRegex(regex), regex),
    readNames: () => unitTests.evaluate(({ readTests }) => readTests().map((t) => t.description)),
    readTexts: () => unitTests.evaluate(({ readTests }) => readTests().map((t) => t.testString)),
    /** The button that opens a test, by the test's name. */
    getTest: (name: string) => list.locator("[aria-expanded]", { hasText: name }),
    // The names must match exactly, since "Assertion" would otherwise find "Assertion target" as
    // well, and Playwright refuses to click when a locator finds two elements.
    async choose(select: string, option: string) {
      await page.getByRole("combobox", { name: select, exact: true }).click();
      await page.getByRole("option", { name: option, exact: true }).click();
    },
    async chooseAction(menu: string, item: string) {
      await page.getByRole("button", { name: menu }).click();
      // The prefix also covers menuitemradio and menuitemcheckbox, so that filters and plain
      // actions are chosen in the same way.
      await page.locator("[role^=menuitem]", { hasText: item }).click();
    },
  };
}

test("a new test says what was expected and what came, until it passes", async () => {
  const { page, list, summary, waitForSummary, choose } = await open("(?<last>\\w+), (\\w+)", []);
  await list.getByText("There are no unit tests.").waitFor();
  await page.keyboard.press("Control+Shift+Enter");
  // It has the focus at once.
  await page.getByRole("textbox", { name: "Test string" }).and(page.locator(":focus")).waitFor();
  await page.keyboard.type("Lovelace, Ada");
  await waitForSummary("1 / 1 passed");
  const expected = page.getByRole("textbox", { name: "Expected value" });
  // A new test asks whether the regex matches at all, which needs no value to compare with.
  expect(await expected.count()).toBe(0);

  await choose("Assertion target", "capture group 1 (last)");
  const assertion = page.getByRole("combobox", { name: "Assertion", exact: true });
  // "does match" makes no sense for a group, so the new target brings an assertion of its own.
  expect(await assertion.innerText()).toBe("starts with");
  await choose("Assertion", "equals");
  await expected.fill("Love");
  // Group 1 holds "Lovelace". It starts with "Love" but does not equal it, so this failure also
  // shows that the choice of "equals" took effect.
  await summary.getByText("Test 1 · Group 1 (last) did not equal the expected value.").waitFor();
  await expect.poll(() => list.locator("dl").innerText()).toBe("Expected\nLove\nActual\nLovelace");
  await expected.fill("Lovelace");
  await waitForSummary("1 / 1 passed");
  await choose("Assertion target", "regex");
  await choose("Assertion", "does not match");
  await choose("Assertion target", "full match");
  // Each kind of target remembers its assertion: "equals" was chosen for a group and returns for
  // the full match, while "does not match" returns with the regex below.
  expect(await assertion.innerText()).toBe("equals");
  await choose("Assertion target", "regex");
  expect(await assertion.innerText()).toBe("does not match");
  expect(page.errors).toEqual([]);
});

test("the line breaks of a test stay what they were", async () => {
  // The pattern asks for a carriage return and a line feed, so the test passes only while the text
  // keeps both.
  const { page, waitForSummary, getTest, readTexts } = await open("^a\\r\\nb$", [
    ["windows", "a\r\nb"],
  ]);
  await waitForSummary("1 / 1 passed");
  await getTest("windows").click();
  const text = page.getByRole("textbox", { name: "Test string" });
  await text.press("Control+End");
  await page.keyboard.type("x");
  // Typing at the end must not turn the earlier line break into a lone line feed, not even in the
  // stored text.
  await expect.poll(readTexts).toEqual(["a\r\nbx"]);
  await page.keyboard.press("Backspace");
  await waitForSummary("1 / 1 passed");
  await page.keyboard.press("Control+a");
  // A paste event made by a script inserts nothing by itself. The text can only change through the
  // field's own handler, which is what has to keep the line break.
  await text.evaluate((field) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/plain", "1\r\n2");
    const event = { clipboardData, bubbles: true, cancelable: true };
    field.dispatchEvent(new ClipboardEvent("paste", event));
  });
  await expect.poll(readTexts).toEqual(["1\r\n2"]);
  // Closed and opened again, it can still be undone.
  await getTest("windows").click();
  // Without this wait, the next click could come before the field is gone, and the test would not
  // show that the undo history outlives it.
  await text.waitFor({ state: "detached" });
  await getTest("windows").click();
  // One step back undoes the whole paste, which had replaced everything that was selected.
  await text.press("Control+z");
  await expect.poll(readTexts).toEqual(["a\r\nb"]);
});

test("a test outlives the group that it looks at", async () => {
  // In the text "a" the optional second group takes no part in the match, so "is null" holds for
  // it.
  const { page, summary, waitForSummary, getTest, choose, setRegex } = await open("(a)(?<x>b)?", [
    ["t", "a"],
  ]);
  await getTest("t").click();
  await choose("Assertion target", "capture group 2 (x)");
  await choose("Assertion", "is null");
  await waitForSummary("1 / 1 passed");
  // Group 2 no longer exists now. The test keeps pointing to it, and the target is shown as
  // unavailable instead of moving to another group.
  await setRegex("(a)");
  const target = page.getByRole("combobox", { name: "Assertion target" });
  await expect.poll(() => target.innerText()).toBe("capture group 2 (unavailable)");
  await choose("Assertion target", "full match");
  await page.getByRole("textbox", { name: "Expected value" }).fill("b");
  // "is null" does not carry over to the full match, which falls back to "starts with"; the match
  // "a" does not start with "b".
  await summary.getByText("Group 0 (full match) did not start with the expected value.").waitFor();
});

test("a filter leaves the test alone that one is busy with", async () => {
  const { page, list, waitForSummary, getTest, chooseAction } = await open("a", [
    ["good", "a"],
    ["bad", "b"],
    ["worse", "c"],
  ]);
  await waitForSummary("1 / 3 passed");
  await chooseAction("Unit test actions", "Show only failed tests");
  await getTest("good").waitFor({ state: "detached" });
  await getTest("bad").click();
  // The pattern may match anywhere, so "ba" passes and "bad" no longer fits the filter. It stays
  // in the list while its field has the focus.
  await page.getByRole("textbox", { name: "Test string" }).fill("ba");
  await waitForSummary("2 / 3 passed");
  await getTest("bad").getByRole("img", { name: "Test passed" }).waitFor();
  // Moving the focus to another test ends the work on "bad", and only then does the filter take it
  // away.
  await getTest("worse").focus();
  await getTest("bad").waitFor({ state: "detached" });

  // The number is the place in the whole list, not among the shown tests: "worse" is the only one
  // left on view and still is test 3.
  await chooseAction("Test 3 actions", "Delete");
  await page.getByRole("button", { name: "Delete unit test" }).click();
  await list.getByText("No tests match your filter.").waitFor();
  await page.getByRole("button", { name: "Remove" }).click();
  await getTest("good").waitFor();
  const actions = page.getByRole("button", { name: "Unit test actions" });
  // The button that removed the filter goes away with it, so the focus has to land on something
  // that remains.
  expect(await actions.evaluate((button) => button === document.activeElement)).toBe(true);
});

test("tests are duplicated with what was typed last, and dragged to another place", async () => {
  const { page, getTest, chooseAction, readNames } = await open("a", [
    ["one", "a"],
    ["two", "a"],
    ["three", "a"],
  ]);
  await getTest("one").click();
  await page.getByRole("textbox", { name: "Description" }).fill("first");
  // Chosen straight after typing, so the copy must already carry "first" and not the older "one".
  // It goes to the end of the list.
  await chooseAction("Test 1 actions", "Duplicate test");
  await expect.poll(readNames).toEqual(["first", "two", "three", "first"]);
  // Two tests are now called "first", and Playwright needs to be told which one to click. The
  // boxes are measured after this click, as it changes the height of the list.
  await getTest("first").first().click();

  const [from, to] = [await getTest("three").boundingBox(), await getTest("two").boundingBox()];
  await page.mouse.move(from!.x + 80, from!.y + 10);
  await page.mouse.down();
  // Several small steps, since a single jump may not be taken for a drag.
  await page.mouse.move(to!.x + 80, to!.y + 12, { steps: 5 });
  await page.getByText("Test 3 — three").waitFor();
  await page.mouse.up();
  await expect.poll(readNames).toEqual(["first", "three", "two", "first"]);
  // The press that dragged it did not open it.
  expect(await getTest("three").getAttribute("aria-expanded")).toBe("false");

  await chooseAction("Test 2 actions", "Delete");
  await page.getByRole("button", { name: "Delete unit test" }).click();
  // "three" was in second place, so after its deletion "two" moves up there and gets the focus.
  await getTest("two").and(page.locator(":focus")).waitFor();
  await chooseAction("Test 2 actions", "Delete");
  // Giving up the deletion returns the focus to the button whose menu led to it.
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Test 2 actions" }).and(page.locator(":focus")).waitFor();
});

test("the summary leads to a failed test, also far down a long list", async () => {
  // Only case 350 has a text without an "a", so 399 of the 400 tests pass.
  const texts = Array.from({ length: 400 }, (_, index): [string, string] => [
    `case ${index}`,
    index === 350 ? "b" : "a",
  ]);
  const { page, list, summary, waitForSummary, getTest, chooseAction } = await open("a", texts);
  await waitForSummary("399 / 400 passed");
  await chooseAction("Unit test actions", "Show only passed tests");
  // Far fewer rows than tests are in the document, because only a part of a long list is drawn.
  // The failed test is also hidden by the filter, so the summary has two obstacles to overcome.
  expect(await list.locator("[aria-expanded]").count()).toBeLessThan(100);
  await summary.getByRole("button", { name: "case 350" }).click();
  const field = page.getByRole("textbox", { name: "Description" });
  await expect.poll(() => field.inputValue()).toBe("case 350");
  await getTest("case 350").and(page.locator(":focus")).waitFor();
  // Having the focus is not enough: the list must also have scrolled, or row 350 would lie far
  // below the window.
  await expect.poll(async () => (await getTest("case 350").boundingBox())!.y).toBeLessThan(700);
  await page.keyboard.press("Control+Shift+Enter");
  const added = page.getByRole("textbox", { name: "Test string" }).and(page.locator(":focus"));
  await added.waitFor();
  expect(page.errors).toEqual([]);
});
