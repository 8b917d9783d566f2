/*
 * Drives the pattern field in a real browser and looks at its text, marks, tooltips and the values
 * that the fixture reads back. One page serves all tests. Each test calls open first, which mounts
 * the field and clicks into it; afterwards the field is closed and the page must have collected no
 * errors. Keys and clicks go through Playwright, while the functions of the fixture run inside the
 * page. Results that may arrive late are polled.
 */
import type { JSHandle, Page } from "playwright-core";
import { afterEach, beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";
import type { InputPage } from "./regex-input.fixture.tsx";

let page: Page & { errors: string[] };
let input: JSHandle<InputPage>;

beforeAll(async () => {
  page = await openModulePage({
    viewport: { width: 800, height: 600 },
    permissions: ["clipboard-read", "clipboard-write"],
  });
});

afterEach(async () => {
  // Closing comes before the check, so that errors raised by the closing itself count too.
  await input.evaluate(({ close }) => close());
  expect(page.errors).toEqual([]);
});

async function open(regex: string, flavor?: "pcre2" | "javascript" | "python" | "rust") {
  // The result has functions and the editor's view, which cannot be copied out of the page, so a
  // handle to it is kept instead.
  input = await page.evaluateHandle(
    async (options) => {
      const { openInputPage } = await import("/apps/web/editor/pattern/regex-input.fixture.tsx");
      return openInputPage(options);
    },
    { regex, flavor },
  );
  // Gives the field the focus, with the cursor near the beginning of its first row; tests that
  // need it elsewhere move it by keys.
  await page.click(".cm-content", { position: { x: 4, y: 10 } });
}

const read = () => input.evaluate((each) => each.read());

/** The texts that carry a class, in the order of the pattern. */
const getMarked = (className: string) =>
  page
    .locator(`.cm-content .${className}`)
    .evaluateAll((elements) => elements.map(({ textContent }) => textContent));

async function paste(text: string) {
  // A browser inserts nothing for a paste event that a script dispatches, so whatever text arrives
  // was put there by the editor's own handling.
  await page.evaluate((pasted) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/plain", pasted);
    const event = { clipboardData, bubbles: true, cancelable: true };
    document.querySelector(".cm-content")?.dispatchEvent(new ClipboardEvent("paste", event));
  }, text);
}

test("each key press colours the pattern, and its tokens say what they do or what is wrong", async () => {
  await open("");
  await page.keyboard.type("(a");
  expect(await getMarked("error")).toEqual(["("]);
  await page.keyboard.type(")");
  expect(await getMarked("group-0")).toEqual(["(", ")"]);
  await page.keyboard.type(")");
  expect(await getMarked("error")).toEqual([")"]);
  expect(await page.getAttribute(".cm-content", "aria-invalid")).toBe("true");

  await page.hover(".cm-content .error");
  const tooltip = page.getByRole("tooltip");
  await expect.poll(() => tooltip.textContent()).toBe("Error · Closing parenthesis is unmatched");
  // Takes away the unmatched parenthesis together with its tooltip, which has to be gone before
  // the next one can be told from it.
  await page.keyboard.press("Backspace");
  await tooltip.waitFor({ state: "detached" });
  await page.hover(".cm-content .group-0");
  // Joined, since other marks can cut one outline into several elements.
  await expect.poll(async () => (await getMarked("syntaxMouseover")).join("")).toBe("(a)");
  await expect.poll(() => tooltip.textContent()).toBe("Capturing Group · Group 1");
  expect((await read()).regex).toBe("(a)");
});

test("what is typed right after a click on the words of the empty field goes into the pattern", async () => {
  await open("");
  await page.evaluate(() => {
    // Has the focus before the click, so keys that arrive before the focus has moved would land
    // here and be missing from the pattern.
    const field = document.createElement("div");
    field.contentEditable = "true";
    field.textContent = "another field";
    document.body.append(field);
    field.focus();
    // Blocks the page for 200 ms when the mouse button is released, so that keys sent along with
    // the click are already waiting before anything postponed by it can run.
    const beBusy = () => {
      const busyUntil = performance.now() + 200;
      while (performance.now() < busyUntil);
    };
    addEventListener("mouseup", beBusy, { once: true });
  });
  const words = await page.getByText("Insert your").boundingBox();
  // Sent together on purpose: waiting for the click first would give the field time to take the
  // focus.
  await Promise.all([page.mouse.click(words!.x + 5, words!.y + 5), page.keyboard.type("abc")]);
  expect((await read()).regex).toBe("abc");
  // The page outlives this test, so the added field has to be taken out again.
  await page.evaluate(() => document.body.lastElementChild?.remove());
});

test("what is typed or pasted after a click on the flavour in the empty field goes into the pattern", async () => {
  await open("");
  const menu = page.getByRole("menu");
  const openMenu = async () => {
    await page.getByRole("button", { name: "Change regex flavor" }).click();
    await menu.waitFor();
  };
  await page.evaluate(() => navigator.clipboard.writeText("\\d"));
  // Each case begins in the open menu. A character or a paste closes it and goes into the pattern
  // along with the keys after it, while Escape, arrows and Enter leave nothing of themselves in
  // the text.
  for (const [keys, regex] of [
    [["Shift+Digit9", "\\", "p", "?"], "(\\p?"],
    [["Control+v", "+"], "\\d+"],
    [["Escape", "a"], "a"],
    [["ArrowDown", "Enter", "b"], "b"],
  ] as const) {
    await openMenu();
    for (const key of keys) await page.keyboard.press(key);
    await menu.waitFor({ state: "detached" });
    await expect.poll(async () => (await read()).regex).toBe(regex);
    // Empties the field, since the next case expects nothing but its own keys.
    await page.keyboard.press("Control+a");
    await page.keyboard.press("Delete");
  }
});

test("no key is lost while the store writes what was typed and passes it back", async () => {
  await open("");
  // Sixty characters, 25 ms apart, which leaves room for a value to come back from the store
  // between two keys.
  const typed = "(a|b)+".repeat(10);
  await page.keyboard.type(typed, { delay: 25 });
  expect(await page.textContent(".cm-line")).toBe(typed);
  expect((await read()).regex).toBe(typed);
});

test("what belongs to the token at the cursor lights up", async () => {
  await open("(a|b)(c)\\2");
  await page.keyboard.press("Home");
  expect(await getMarked("cursorover")).toEqual(["(", "|", ")"]);
  // The cursor is now at 10, behind the last token, so nothing is related to it.
  await page.keyboard.press("End");
  expect(await getMarked("cursorover")).toEqual([]);
  // Moves the cursor to 9, inside the reference at 8–10, which lights up together with the
  // parentheses of the second group.
  await page.keyboard.press("ArrowLeft");
  expect(await getMarked("cursorover")).toEqual(["(", ")", "\\2"]);
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  await expect.poll(() => getMarked("cursorover")).toEqual([]);
});

test("what is hovered in the explanation is outlined until the text changes", async () => {
  await open("a(b)c");
  // The offsets 1–4 hold the group with its parentheses.
  await input.evaluate(({ hoverExplanation }) => hoverExplanation(1, 4));
  expect((await getMarked("syntaxMouseover")).join("")).toBe("(b)");
  // Within the outline nothing could cover it.
  await input.evaluate(({ hoverExplanation }) => hoverExplanation(0, 5));
  expect(await page.locator(".syntaxMouseover > *").count()).toBe(0);
  await page.keyboard.type("x");
  expect(await getMarked("syntaxMouseover")).toEqual([]);
});

test("flags, delimiter and flavour are chosen by keyboard", async () => {
  await open("");
  const focusOn = (label: string) => page.getByRole("button", { name: label }).focus();

  await focusOn("Regex options");
  await page.keyboard.press("Enter");
  await page.getByRole("menuitemcheckbox", { name: "Global" }).waitFor();
  // Letters switch their flag, those of shortcuts do not; the case of a letter counts.
  for (const key of ["g", "u", "U", "Control+i"]) await page.keyboard.press(key);
  // Traced from the initial gm: g goes off, u and U come on, and Control+i adds no i.
  await expect.poll(read).toMatchObject({ flags: "muU" });
  await page.keyboard.press("Escape");

  await focusOn("Regex delimiter");
  await page.keyboard.press("Enter");
  await page.getByRole("menuitemradio", { name: "Tilde" }).waitFor();
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  await expect.poll(read).toMatchObject({ delimiter: "~" });

  await focusOn("Change regex flavor");
  await page.keyboard.press("Enter");
  await page.getByRole("menuitemradio", { name: "Python" }).waitFor();
  await page.keyboard.press("p");
  await page.keyboard.press("y");
  await page.keyboard.press("Enter");
  // Python takes over neither U nor the tilde: muU becomes mu, and the delimiter becomes a quote.
  await expect.poll(read).toMatchObject({ flavor: "python", delimiter: '"', flags: "mu" });
});

// What a pasted text does not name stays as it was, which is why the strings without flags keep
// gm.
test.each([
  {
    name: "a literal",
    text: "~a/b~gi",
    now: { regex: "a/b", flags: "gi", delimiter: "~", path: "/" },
  },
  {
    name: "a substitution, which opens its mode",
    text: "s/a/b/g",
    now: { regex: "a", flags: "g", substString: "b", path: "/substitution" },
  },
  {
    name: "a Python literal in three quotes, which is a kind of string and no choice",
    flavor: "python" as const,
    text: '"""a"""m',
    now: { regex: "a", flags: "m", delimiter: '"', path: "/" },
  },
  {
    name: "a string, which has no flags",
    flavor: "python" as const,
    text: 'r"a"',
    now: { regex: "a", flags: "gm", delimiter: '"', path: "/" },
  },
  {
    name: "a string whose pattern would end between the present quotes",
    flavor: "python" as const,
    text: "r'id=\"(.*?)\"'",
    now: { regex: 'id="(.*?)"', flags: "gm", delimiter: "'", path: "/" },
  },
])("$name is taken apart when it is pasted over everything", async ({ flavor, text, now }) => {
  await open("old", flavor);
  await paste(text);
  // Pasted beside the old text, a literal stays as it is; only over a full selection is it taken
  // apart.
  expect((await read()).regex).toContain(text);
  // The second round pastes over the result of the first, when flags and delimiter already fit,
  // and must end the same.
  for (let times = 0; times < 2; times++) {
    await page.keyboard.press("Control+a");
    await paste(text);
  }
  // The cursor stands behind the pattern that is left, not where the longer pasted text would have
  // ended: at 3 for a/b.
  expect(await input.evaluate(({ view }) => view.state.selection.main.toJSON())).toEqual({
    anchor: now.regex.length,
    head: now.regex.length,
  });
  await expect
    .poll(async () => ({ ...(await read()), path: await input.evaluate((i) => i.getPath()) }))
    .toMatchObject(now);
});

test("a pasted literal and its flags are one step of the undo history", async () => {
  await open("old");
  await page.keyboard.press("Control+a");
  await paste("/new/xi");
  await expect.poll(read).toMatchObject({ regex: "new", flags: "xi" });
  // A single undo has to bring back text and flags; if the flags had a step of their own, one of
  // the two would still be new.
  await page.keyboard.press("Control+z");
  await expect.poll(read).toMatchObject({ regex: "old", flags: "gm" });
  await page.keyboard.press("Control+y");
  await expect.poll(read).toMatchObject({ regex: "new", flags: "xi" });
});

test("undoing what was typed in another flavour brings the pattern's own flags and delimiter back", async () => {
  await open("old");
  await page.keyboard.press("Control+a");
  await paste("~a/b # c~gx");
  const written = { regex: "a/b # c", flags: "gx", delimiter: "~" };
  await expect.poll(read).toMatchObject(written);
  // JavaScript drops x and the tilde, yet the text still counts as written with the settings of
  // before.
  await input.evaluate(({ setFlavor }) => setFlavor("javascript"));
  await expect.poll(read).toMatchObject({ flags: "g", delimiter: "/" });
  await page.keyboard.type("d");
  await expect.poll(read).toMatchObject({ regex: "a/b # cd" });
  await input.evaluate(({ setFlavor }) => setFlavor("pcre2"));
  // Typing the d stored the PCRE2 settings, gx and the tilde, with its undo step, because the text
  // had been written in that flavour. As the flavour is PCRE2 again, undoing asks for them.
  await page.keyboard.press("Control+z");
  await expect.poll(read).toMatchObject(written);
  // The step before is the paste, so this brings back the old text with its gm and slash.
  await page.keyboard.press("Control+z");
  await expect.poll(read).toMatchObject({ regex: "old", flags: "gm", delimiter: "/" });
});

test("the copy has what stands around the pattern in code", async () => {
  await open("", "rust");
  await page.keyboard.type("a+");
  await page.getByRole("button", { name: "Regex delimiter" }).click();
  await page.getByRole("menuitemradio", { name: "2x Hash" }).click();
  await page.getByRole("button", { name: "Copy to clipboard" }).click();
  // Reading the clipboard before the button reports success could still find its former content.
  await page.getByRole("button", { name: "Copied" }).waitFor();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('r##"a+"##gmu');
});

test("a long pattern has its colours wherever one looks, and only there", async () => {
  // The 1400 groups have 2800 parentheses, against which the limit of 2000 coloured elements tells
  // that only a part has marks.
  await open(Array.from({ length: 1400 }, (_, index) => `(${index})`).join(""));
  const look = () =>
    page.locator(".cm-content").evaluate((content) => {
      const plain = document.createTreeWalker(content, NodeFilter.SHOW_TEXT);
      const range = document.createRange();
      let hasPlainParenthesis = false;
      for (let text = plain.nextNode(); text; text = plain.nextNode()) {
        // A text with a parenthesis but no coloured element around it is plain; that matters only
        // if one of its boxes reaches into the window, which is checked next.
        if (!text.textContent?.includes("(") || text.parentElement?.closest(".group-0")) continue;
        range.selectNodeContents(text);
        hasPlainParenthesis ||= [...range.getClientRects()].some(
          ({ top, bottom }) => bottom > 0 && top < window.innerHeight,
        );
      }
      return { hasPlainParenthesis, isPart: content.querySelectorAll(".group-0").length < 2000 };
    });
  const onlyThere = { hasPlainParenthesis: false, isPart: true };
  await expect.poll(look).toEqual(onlyThere);
  // Jumps to the end, as the browser limits a position that is too large, then near the beginning
  // and back to the top.
  for (const top of [1e6, 1500, 0]) {
    await page.evaluate((y) => window.scrollTo(0, y), top);
    await expect.poll(look).toEqual(onlyThere);
  }

  // A box that scrolls shows less than the window has room for.
  await page.locator("main").evaluate((box) => {
    box.style.cssText += "; height: 100px; overflow: auto";
    box.scrollTop = 1500;
  });
  await expect.poll(() => page.locator(".cm-content .group-0").count()).toBeLessThan(600);

  // What is seen stays in its place in the row while more of the pattern gets its marks.
  const scrollTo = async (share: number, group: number) => {
    // The share is a fraction of the whole scroll height. Waiting for the colour inside the
    // group's part makes sure that the marks have caught up before its place is measured.
    await page.locator("main").evaluate((box, part) => {
      box.scrollTop = box.scrollHeight * part;
    }, share);
    const mark = page.locator(".cm-content .unbroken", { hasText: `(${group})` }).first();
    await mark.locator(".group-0").first().waitFor();
    return (await mark.boundingBox())?.x;
  };
  const place = await scrollTo(0.78, 1130);
  await scrollTo(0.7, 1020);
  // Group 1130 begins at offset 5670 and is reached here by another jump than before. Its
  // horizontal place stays the same only if the rows ahead of it break alike, for which the
  // unbroken parts get their marks from a multiple of 2000 on.
  expect(await scrollTo(0.74, 1130)).toBe(place);
});
