/*
 * Drives the explanation in a browser: keys and focus, selection, what stays open during edits,
 * hovering, long patterns and errors. The tests act through the keyboard, the pointer and the
 * handle of the fixture page, and compare the texts and states that a user or a screen reader
 * would meet. Several expectations poll, because a changed pattern is explained with a delay.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

async function open(regex: string) {
  const page = await openModulePage({ permissions: ["clipboard-read", "clipboard-write"] });
  // A handle and not a value, because the object holds functions, which have to stay in the page.
  const explanation = await page.evaluateHandle(async (regex) => {
    const { openExplanationPage } = await import(
      "/apps/web/explanation/panel/explanation-page.fixture.tsx"
    );
    return openExplanationPage(regex);
  }, regex);
  const tree = page.getByRole("tree", { name: "Explanation" });
  await tree.waitFor();
  return {
    page,
    explanation,
    press: async (...keys: string[]) => {
      for (const key of keys) await page.keyboard.press(key);
    },
    getLitText: () => explanation.evaluate(({ getLitText }) => getLitText()),
    getItem: (name: string) => tree.getByRole("treeitem", { name, exact: true }),
    // A line is read through the element that names it, since its own text would take in the lines
    // beneath it. What has no such name, like the button after the tree, gives its own text.
    readFocus: () =>
      page.evaluate(() => {
        const names = document.activeElement?.getAttribute("aria-labelledby");
        return (names ? document.getElementById(names) : document.activeElement)?.textContent;
      }),
  };
}

test("the explanation is a tree to a screen reader, and needs no mouse", async () => {
  const { page, press, getLitText, getItem, readFocus } = await open("^(\\d|b)+$");
  await page.getByRole("button", { name: "Copy explanation" }).focus();
  // Tab leads to the first line, that of ^, and the arrow from there to the group.
  await press("Tab", "ArrowDown");
  expect(await readFocus()).toBe("Group 1(\\d|b)+");
  expect(await getLitText()).toBe("(\\d|b)+");
  await press("ArrowRight", "ArrowRight");
  expect(await readFocus()).toBe("\\da digit");
  // Only the line in focus has its details on the way of the Tab key.
  await press("Tab");
  await page.getByText("Equivalent to [0-9]").waitFor();
  await press("Shift+Tab", "Enter");
  expect(await getItem("\\d a digit").getAttribute("aria-selected")).toBe("true");
  // The first press goes from \d to the item around it, the second closes that item and so takes
  // \d out of the page.
  await press("ArrowLeft", "ArrowLeft");
  expect(await getItem("\\d a digit").count()).toBe(0);
  // End lands on the line of the global flags, which stands behind that of $.
  await press("End", "ArrowUp");
  expect(await readFocus()).toBe("$end of line");
  await press("Tab", "Tab");
  expect(await readFocus()).toBe("After it");
  // What is selected stays outlined in the pattern.
  expect(await getLitText()).toBe("\\d");
});

test("a part selected elsewhere opens all around it, also what was closed", async () => {
  const { explanation, getItem, press } = await open("(a(b))c");
  const inner = getItem("Group 2 (b)");
  await getItem("Group 1 (a(b))").focus();
  await press("ArrowLeft");
  await inner.waitFor({ state: "detached" });
  // The alternative, its group, the one inside it and what stands before that come first.
  await explanation.evaluate(({ select }) => select(4));
  await expect.poll(() => inner.getAttribute("aria-selected")).toBe("true");
  expect(await getItem("c the literal c (99 / 143 / 63) (case sensitive)").count()).toBe(1);
});

test("what one closed stays closed while the pattern changes around it, and nothing else closes", async () => {
  const { explanation, page, getItem } = await open("^(a+)(b|c)[d]");
  // Gives the rows of the items that are closed after the change, read once the line named last is
  // there. Text content joins heading and label without a space, hence "Group 2(b|c)" in the
  // results but "Group 2 (b|c)" as a name.
  const listClosed = async (changed: string, last: string) => {
    await explanation.evaluate(({ changePattern }, regex) => changePattern(regex), changed);
    await getItem(last).waitFor();
    return page.locator('[aria-expanded="false"] > :first-child').allTextContents();
  };
  const group = getItem("Group 2 (b|c)");
  // The items inside the group may have such buttons too; its own comes first.
  await group.getByRole("button", { name: "Expand or collapse subtree" }).first().click();
  expect(await listClosed("(a+)(b|c)[d]", "Group 2 (b|c)")).toEqual(["Group 2(b|c)"]);
  // The old pattern is wholly the tail of the new one, which is 3 characters longer, so the
  // group's place moves from 4 to 7 and still finds it under its new number.
  expect(await listClosed("(x)(a+)(b|c)[d]", "Group 3 (b|c)")).toEqual(["Group 3(b|c)"]);
  // Half typed, a pattern has errors and no lines.
  await explanation.evaluate(({ changePattern }) => changePattern("(x)(a+)(b|c)[d](e"));
  await page.getByText("Group is incomplete").waitFor();
  // Places are moved along even while there are no lines, which is what brings the closed group
  // through the errors.
  expect(await listClosed("(x)(a+)(b|c)[d](e)", "Group 4 (e)")).toEqual(["Group 3(b|c)"]);
  // Another pattern may begin and end alike.
  expect(await listClosed("(y)([f])(z)", "Group 3 (z)")).toEqual([]);
});

test("a space has a name", async () => {
  const { getItem } = await open("a+ b+");
  const item = getItem("Space the literal Space (32 / 40 / 20)");
  await item.getByRole("button", { name: "Space", exact: true }).waitFor();
});

test("a token that is hovered in the pattern lights its line up", async () => {
  const { explanation, page } = await open("a(b)+");
  // Being polled, it sends the event anew each time, so one that comes before the tree listens
  // does no harm.
  const hover = async (start: number, end: number) => {
    await explanation.evaluate(({ hoverPattern }, span) => hoverPattern(...span), [
      start,
      end,
    ] as const);
    return page.locator("[data-hovered]").allInnerTexts();
  };
  // Characters 4 to 5 are the +, which lights up the line of the group that it repeats.
  await expect.poll(() => hover(4, 5)).toEqual(["Group 1\n(b)+"]);
  await expect.poll(() => hover(2, 3)).toEqual([expect.stringContaining("the literal b")]);
});

test("a long pattern shows its end when one comes there", async () => {
  // The z has the 301st line. With 100 lines drawn at first, then 200, then 400, it takes two
  // additions to show it.
  const { getItem, press } = await open(`${"a+".repeat(300)}z`);
  const last = getItem("z the literal z (122 / 172 / 7A) (case sensitive)");
  expect(await last.count()).toBe(0);
  await getItem("a+ the literal a (97 / 141 / 61) (case sensitive), repeated at least once")
    .first()
    .focus();
  // Each End focuses the last line drawn so far, which brings the end of the list near and has
  // more lines added.
  await expect
    .poll(async () => {
      await press("End");
      return last.count();
    })
    .toBe(1);
});

test("what is wrong with a pattern is listed, and copied", async () => {
  const page = await openModulePage({ permissions: ["clipboard-read", "clipboard-write"] });
  await page.evaluate(async () => {
    const { openExplanationPage } = await import(
      "/apps/web/explanation/panel/explanation-page.fixture.tsx"
    );
    return void (await openExplanationPage("a)"));
  });
  const item = page.getByRole("listitem");
  await item.hover();
  expect(await item.textContent()).toBe(")Closing parenthesis is unmatched");
  await page.getByRole("button", { name: "Copy explanation" }).click();
  await expect
    .poll(() => page.evaluate(() => navigator.clipboard.readText()))
    .toBe(") — Closing parenthesis is unmatched");
});
