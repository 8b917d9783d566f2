/*
 * Builds a gallery page, serves it and drives it in a browser, to check the controls as users meet
 * them: by pointer, by keyboard, by name and by colour. One server and one page are set up first
 * and shared by all tests, which therefore cannot run side by side. Each test loads the gallery
 * through `openGallery`, so what an earlier one did to the document is gone. What changes after a
 * delay is awaited with `waitFor` or `expect.poll`; a plain `expect` reads a state that is already
 * settled.
 */
import { fileURLToPath } from "node:url";
import { build, type PreviewServer, preview } from "vite";
import { afterAll, beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

let server: PreviewServer;
let page: Awaited<ReturnType<typeof openModulePage>>;

// Built as the pages are: the order of the style sheets is then the one that counts.
beforeAll(async () => {
  // Shared by build and preview, so that the server finds the pages where the build put them.
  const settings = {
    root: fileURLToPath(new URL("../../../tests/gallery", import.meta.url)),
    configFile: false,
    logLevel: "error",
    worker: { format: "es" },
    build: {
      outDir: fileURLToPath(new URL("../../../.cache/gallery", import.meta.url)),
      emptyOutDir: true,
    },
  } as const;
  await build(settings);
  // Port 0 lets the system pick a free one, which is why the address is later read from
  // `resolvedUrls`.
  server = await preview({ ...settings, preview: { host: "127.0.0.1", port: 0 } });
  page = await openModulePage({
    viewport: { width: 1440, height: 1000 },
    reducedMotion: "reduce",
  });
});
afterAll(() => server.close());

/**
 * `search` is the query with its question mark, by which a test asks for a theme or a setting. The
 * awaited text tells that the gallery has been drawn; without it a test could look at an empty
 * page.
 */
async function openGallery(search = ""): Promise<void> {
  await page.goto(`${server.resolvedUrls?.local[0]}${search}`);
  await page.getByText("Workspace link copied").waitFor();
}

/** Texts that stand out too little from what is painted beneath them. */
function findWeakTexts(): Promise<string[]> {
  // This function runs in the browser and cannot reach variables of the test, so its helper is
  // declared inside.
  return page.evaluate(() => {
    const canvas = new OffscreenCanvas(1, 1).getContext("2d", { willReadFrequently: true })!;

    // Paints the layers over one pixel, lowest first, so that the canvas itself blends translucent
    // colours. The pixel is then read back as relative luminance, from 0 for black to 1 for white.
    function getLuminance(layers: string[]): number {
      for (const layer of layers) {
        canvas.fillStyle = layer;
        canvas.fillRect(0, 0, 1, 1);
      }
      // Undoes the sRGB curve for each channel, as luminance is a sum of linear light. The fourth
      // number, alpha, is left out.
      const [red = 0, green = 0, blue = 0] = [...canvas.getImageData(0, 0, 1, 1).data]
        .map((value) => value / 255)
        .map((value) => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4));
      return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
    }

    const weak: string[] = [];
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const text = texts.currentNode.textContent?.trim();
      const ancestors: Element[] = [];
      // Collects the elements from the root down to the text's parent, the order in which
      // `getLuminance` has to paint their backgrounds.
      for (let node = texts.currentNode.parentElement; node; node = node.parentElement) {
        ancestors.unshift(node);
      }
      // Opacity fades a text together with its ground, which the computed colours do not show, so
      // such texts are not measured.
      const isFaded = ancestors.some((element) => getComputedStyle(element).opacity !== "1");
      if (!text || isFaded || !ancestors.at(-1)?.checkVisibility()) continue;
      const grounds = ancestors.map((element) => getComputedStyle(element).backgroundColor);
      const ink = getComputedStyle(ancestors.at(-1)!).color;
      // The ink is painted over the same grounds, so translucent ink is blended too. Sorting puts
      // the lighter one first, and the ratio is then right for dark on light and for light on
      // dark.
      const light = [getLuminance(grounds), getLuminance([...grounds, ink])].sort((a, b) => b - a);
      // The contrast ratio of WCAG: black on white gives 1.05 / 0.05 = 21. The limit below is its
      // AA minimum for text of normal size.
      const ratio = (light[0]! + 0.05) / (light[1]! + 0.05);
      if (ratio < 4.5) weak.push(`${text} ${ratio.toFixed(2)}`);
    }
    return weak;
  });
}

test.each(["light", "dark"])("every text can be read in the %s theme", async (theme) => {
  await openGallery(`?theme=${theme}`);
  // The menu is opened so that its texts are measured along with those of the page.
  await page.getByRole("button", { name: "Flavor menu" }).click();
  await page.getByRole("menuitemradio", { name: "PCRE2" }).waitFor();
  expect(await findWeakTexts()).toEqual([]);
});

test("every control has a name, and shows when it has the focus", async () => {
  await openGallery();
  // Picks the lines of these roles out of the snapshot, which writes a name in quotes right after
  // the role: `- button "Close"` has one, `- button [disabled]` has none.
  const controls = /- (button|link|textbox|checkbox|switch|combobox|progressbar|meter)\b.*/g;
  const found = (await page.locator("body").ariaSnapshot()).match(controls) ?? [];
  // Without this floor the next check would also pass on a snapshot in which nothing was found.
  expect(found.length).toBeGreaterThan(80);
  expect(found.filter((control) => !/^- \w+ "/.test(control))).toEqual([]);

  // From now on the page shows where the focus is, as for everyone who moves it by keyboard.
  await page.keyboard.press("Tab");
  const unmarked = await page.evaluate(() => {
    const reachable = [...document.querySelectorAll<HTMLElement>("#root *")].filter(
      (element) => element.tabIndex >= 0 && element.checkVisibility(),
    );
    return reachable
      .filter((element) => {
        element.focus();
        // Some elements do not take the focus although their `tabIndex` allows it; they have no
        // ring to show.
        if (document.activeElement !== element) return false;
        // The ring is on the control, on the box around it or on the line that it draws.
        const box = element.parentElement!;
        // Reported only if all six places lack an outline: three elements, each by itself and by
        // its `::before`.
        return [element, box, box.parentElement!].every((candidate) =>
          ["", "::before"].every(
            (part) => getComputedStyle(candidate, part).outlineStyle === "none",
          ),
        );
      })
      .map((element) => element.outerHTML.slice(0, 200));
  });
  expect(unmarked).toEqual([]);
});

/**
 * Names must match in full, or one button's name could also find another that contains it.
 */
const pressButton = (name: string) => page.getByRole("button", { name, exact: true }).click();
/**
 * Asks whether the attribute is there at all, since an empty value would count as false.
 */
const isModal = () => page.evaluate(() => "modal" in document.documentElement.dataset);

test("a dialog closes by Escape and by a press outside, unless it is busy", async () => {
  await openGallery();
  const rename = page.getByRole("dialog", { name: "Rename gateway.log" });
  const busy = page.getByRole("dialog", { name: "Publish this regex?" });
  // Each way of closing gets a freshly opened dialog. The point 5, 5 lies in the corner of the
  // window, outside the dialog.
  for (const close of [() => page.keyboard.press("Escape"), () => page.mouse.click(5, 5)]) {
    await pressButton("Rename…");
    await rename.waitFor();
    expect(await isModal()).toBe(true);
    await close();
    // Waits until the dialog has left the document, so that the next round cannot find the old
    // one.
    await rename.waitFor({ state: "detached" });
    expect(await isModal()).toBe(false);
  }
  await pressButton("Busy…");
  await busy.waitFor();
  await page.keyboard.press("Escape");
  await page.mouse.click(5, 5);
  // The attribute is there without a value while the dialog is open; a closed one would give null
  // or not be found.
  expect(await busy.getAttribute("data-open")).toBe("");
});

test("a question starts on its harmless answer and wants one", async () => {
  await openGallery();
  await pressButton("Delete…");
  const question = page.getByRole("alertdialog", { name: "Delete gateway.log?" });
  await question.getByText("Are you sure").waitFor();
  // The focus is on the answer that changes nothing, so a hasty Enter deletes nothing.
  expect(await page.evaluate(() => document.activeElement?.textContent)).toBe("Cancel");
  // Unlike the plain dialog above, this one stays after a press outside; it takes a button to
  // close it.
  await page.mouse.click(5, 5);
  expect(await question.getAttribute("data-open")).toBe("");
  await question.getByRole("button", { name: "Delete test string" }).click();
  await question.waitFor({ state: "detached" });
});

test("a dialog whose code fails to load says so once, and opens on the next try", async () => {
  await openGallery();
  const notice = page.getByText("Unable to open this dialog. Try again.");
  await pressButton("Fetched…");
  // `first` keeps the wait from failing on two matches; the count below is what proves that there
  // is just one.
  await notice.first().waitFor();
  await page.getByRole("dialog", { name: "Opening..." }).waitFor({ state: "detached" });
  expect(await notice.count()).toBe(1);
  await pressButton("Fetched…");
  await page.getByText("Opened for everyone").waitFor();
  await page.keyboard.press("Escape");
  await pressButton("Fetched for you…");
  await page.getByText("Opened for you").waitFor();
  // The first notice may still be there or may have gone by now; what must not happen is a second
  // one.
  expect(await notice.count()).toBeLessThan(2);
});

test("a panel that cannot be loaded offers another try, and then to reload the page", async () => {
  await openGallery();
  const panel = page.getByRole("region", { name: "Something failed" });
  // Reads the buttons afresh at each poll, as they change once a try has failed.
  const offers = () => panel.getByRole("button").allTextContents();
  await expect.poll(offers).toEqual(["Retry"]);
  await panel.getByRole("button", { name: "Retry" }).click();
  // The retry fails as well, and after that reloading is offered beside it.
  await expect.poll(offers).toEqual(["Retry", "Reload page"]);
});

test("what cannot be loaded beside a page leaves it alone, says so and comes on the next try", async () => {
  await openGallery();
  await pressButton("Show more");
  const notices = page.getByRole("region", { name: "Notifications" });
  await notices.getByRole("button", { name: "Retry" }).click();
  await page.getByText("The late part is here.").waitFor();
  // The notice goes once its retry has worked, so nobody is asked to load the part again.
  expect(await notices.getByRole("button", { name: "Retry" }).count()).toBe(0);
});

test("an entry of a menu opens the settings on a key", async () => {
  await openGallery();
  await pressButton("Flavor menu");
  await page.getByRole("menuitem", { name: "Default Flavor" }).click();
  await page.getByText("Opened on defaultFlavor").waitFor();
});

test("a choice closes its menu and is marked in it; an entry out of use does neither", async () => {
  await openGallery();
  await pressButton("Flavor menu");
  // A locator is looked up at each use, so `menu` also finds the menu that is opened again below.
  // `first` keeps to the outer menu once a submenu is open beside it.
  const menu = page.getByRole("menu").first();
  await menu.getByRole("menuitemradio", { name: "JavaScript" }).click();
  await menu.waitFor({ state: "detached" });

  await pressButton("Flavor menu");
  const checked = menu.getByRole("menuitemradio", { checked: true });
  expect(await checked.allTextContents()).toEqual(["JavaScript"]);
  await page.getByRole("menuitem", { name: "More" }).click();
  // `force` is needed because Playwright would otherwise wait for the disabled entry to become
  // enabled. That the menu stays open shows in the next steps, which still find and press its
  // neighbour.
  await page.getByRole("menuitem", { name: "Version 3" }).click({ force: true });
  const current = page.getByRole("menuitem", { name: "Version 2" });
  expect(await current.getAttribute("aria-current")).toBe("page");
  await current.click();
  await menu.waitFor({ state: "detached" });
});

test("an item that is dragged takes the place of the one beneath the pointer", async () => {
  await openGallery();
  const list = page.getByRole("region", { name: "An order to change" });
  const items = list.getByRole("listitem");
  await items.nth(0).hover();
  // Measured before the drag begins, since the items move while it lasts.
  const third = (await items.nth(2).boundingBox())!;
  await page.mouse.down();
  // Far to the side of the list, where a hand may well end up.
  await page.mouse.move(third.x - 40, third.y + third.height / 2, { steps: 8 });
  // The new order shows before the item is let go.
  await expect.poll(() => items.allTextContents()).toEqual(["two", "three", "one"]);
  await page.mouse.up();
  // Letting go must not bring the old order back.
  await expect.poll(() => items.allTextContents()).toEqual(["two", "three", "one"]);
});

test("a panel is resized by keys and by pointer, within its bounds", async () => {
  await openGallery();
  const handle = page.getByRole("separator", { name: "Resize the left panel" });
  await handle.focus();
  // The panel is the element just before the handle.
  const width = () => handle.evaluate((element) => element.previousElementSibling!.clientWidth);
  // Each row goes on from the width that the one before left. End and Home go to the bounds, 240
  // and 60, and an arrow moves by 10. The second ArrowLeft stays at 60, as it already is the
  // least.
  for (const [key, expected] of [
    ["End", 240],
    ["ArrowLeft", 230],
    ["Home", 60],
    ["ArrowLeft", 60],
    ["ArrowRight", 70],
    ["Enter", 120],
  ] as const) {
    await page.keyboard.press(key);
    await expect.poll(width, { message: key }).toBe(expected);
  }
  // Takes the focus away, so that the last check can tell that dragging does not bring it back.
  await handle.blur();
  const box = (await handle.boundingBox())!;
  const [x, y] = [box.x + 4, box.y + 20];
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 30, y);
  // Enter left the panel at 120, and 30 pixels to the right make 150. The next move would make
  // 1020 and is held at 240.
  await expect.poll(width).toBe(150);
  await page.mouse.move(x + 900, y);
  await expect.poll(width).toBe(240);
  // The body carries a class for as long as the drag lasts, and must lose it when the pointer is
  // released.
  expect(await page.evaluate(() => document.body.className)).not.toBe("");
  await page.mouse.up();
  expect(await page.evaluate(() => document.body.className)).toBe("");
  expect(await handle.evaluate((element) => element === document.activeElement)).toBe(false);
});

test("a text is copied once however often the button is pressed, and a failure is told", async () => {
  await openGallery();
  // Puts a clipboard of the test's own in place. It notes what is written and then stays pending
  // until `finishCopy` is called, which holds the button in its "Copying" state long enough to
  // press it again.
  await page.evaluate(() => {
    const written: string[] = [];
    let finish: () => void;
    const write = async ([item]: ClipboardItem[]) => {
      written.push(await (await item!.getType("text/plain")).text());
      await new Promise<void>((resolve) => {
        finish = resolve;
      });
    };
    // On `window`, where later calls of `evaluate` can reach them. The arrow function looks up
    // `finish` when it is called, because it has no value until the first write.
    Object.assign(window, { written, finishCopy: () => finish() });
    // `navigator.clipboard` has a getter but no setter, so a plain assignment would not replace
    // it.
    Object.defineProperty(navigator, "clipboard", {
      configurable: true,
      value: { write, writeText: write },
    });
  });
  // The name of the button changes with its state, so the pattern lists all four to keep finding
  // the same one.
  const button = page.getByRole("button", { name: /^(Copy link|Copying|Copied|Copy failed)$/ });
  await button.click();
  await expect.poll(() => button.textContent()).toBe("Copying");
  await button.click({ force: true });
  await page.evaluate("finishCopy()");
  await expect.poll(() => button.textContent()).toBe("Copied");
  // One entry for two presses: the second came while the first was still being written.
  expect(await page.evaluate("written")).toEqual(["a+"]);
  expect(await button.evaluate((element) => element === document.activeElement)).toBe(true);

  await page.evaluate(() => {
    navigator.clipboard.write = () => Promise.reject(new Error("not allowed"));
  });
  await button.click();
  await expect.poll(() => button.textContent()).toBe("Copy failed");
  await page.getByText("Unable to copy to the clipboard. Please try again.").waitFor();
  // The failure is shown for a while, then the button offers to copy again by itself.
  await expect.poll(() => button.textContent()).toBe("Copy link");
});

test("tooltips tell the keyboard what the pointer sees", async () => {
  await openGallery();
  const tooltip = (text: string) => page.locator("[data-theme=dark]", { hasText: text });
  // After a key press the browser treats focus that is set by script as focus from the keyboard.
  await page.keyboard.press("Tab");

  const find = page.getByRole("button", { name: "Find", exact: true });
  await find.focus();
  // The label and its keys follow each other without a space in the text of the tooltip.
  await tooltip("FindCtrlF").waitFor();
  // The tooltip repeats the name, so it is not given as a description; the keys are told by the
  // next attribute.
  expect(await find.getAttribute("aria-describedby")).toBeNull();
  expect(await find.getAttribute("aria-keyshortcuts")).toBe("Control+f");

  // Out of use, but not out of reach.
  const remove = page.getByRole("button", { name: "Delete", exact: true });
  await remove.focus();
  await tooltip("Delete").waitFor();
  // A button with the real `disabled` attribute could not take the focus, and its tooltip would
  // stay out of reach.
  expect(await remove.getAttribute("aria-disabled")).toBe("true");

  // Says more than the name of its trigger, which is read out too.
  const publish = page.getByRole("button", { name: "Publish to Library" });
  await publish.focus();
  await tooltip("Sign in").waitFor();
  const description = `#${await publish.getAttribute("aria-describedby")}`;
  // The id may contain colons, which a CSS selector would read as the start of a pseudo-class.
  expect(await page.locator(description.replaceAll(":", "\\:")).innerText()).toContain("Sign in");

  await page.getByText("Group with a very long name").focus();
  await tooltip("Group with a very long name").waitFor();
  await page.getByText("A fact that fits").focus();
  // Waits for the earlier tooltip to go, so that the count below is not taken before the focus has
  // had its effect.
  await tooltip("Group with a very long name").waitFor({ state: "detached" });
  expect(await tooltip("A fact that fits").count()).toBe(0);

  await page.getByRole("button", { name: "elsewhere" }).focus();
  await page.getByRole("note", { name: "Elsewhere" }).getByText("Shown elsewhere").waitFor();

  // One press closes the tooltip and what lies behind it.
  await pressButton("Rename…");
  const dialog = page.getByRole("dialog", { name: "Rename gateway.log" });
  await dialog.getByRole("button", { name: "Close" }).first().hover();
  await tooltip("CloseEsc").waitFor();
  await page.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });
});

test("the arrow keys move the focus in a toolbar", async () => {
  await openGallery();
  await page.getByRole("button", { name: "Copy line" }).focus();
  const names: (string | null)[] = [];
  for (const key of ["ArrowRight", "ArrowRight", "ArrowRight"]) {
    await page.keyboard.press(key);
    names.push(await page.evaluate(() => document.activeElement!.getAttribute("aria-label")));
  }
  // The third press goes from the last button around to the first.
  expect(names).toEqual(["Search line", "Delete line", "Copy line"]);
});

test("Tab writes into code where the user wants that, and Shift with Tab leaves", async () => {
  const area = page.getByRole("textbox", { name: "Test string" });
  // Selects the first eight characters, "06:41:02", so the result tells whether Tab replaced them
  // or left the text alone.
  const pressTab = async () => {
    await area.evaluate((element: HTMLTextAreaElement) => {
      element.focus();
      element.setSelectionRange(0, 8);
    });
    await page.keyboard.press("Tab");
    return area.inputValue();
  };
  await openGallery("?tabs");
  expect(await pressTab()).toBe("\t tern-1 POST /session 503 2004ms");
  // The letter lands behind the tab, which proves that the caret was put there and that nothing is
  // selected any more.
  await page.keyboard.type("x");
  expect(await area.inputValue()).toBe("\tx tern-1 POST /session 503 2004ms");
  await page.keyboard.press("Shift+Tab");
  expect(await area.evaluate((element) => element === document.activeElement)).toBe(false);

  await openGallery();
  // Without the setting Tab moves on, and the selected text stays as it was.
  expect(await pressTab()).toBe("06:41:02 tern-1 POST /session 503 2004ms");
});

test("fields and choices take what is typed", async () => {
  await openGallery();
  const time = page.getByRole("textbox", { name: "Longest execution" });
  await time.focus();
  await page.keyboard.type("3.5");
  await page.keyboard.press("Tab");
  // The unit is added on leaving the field, not while typing.
  expect(await time.inputValue()).toBe("3.5s");
  // Nothing is no number: the last one holds.
  await time.fill("");
  await page.keyboard.press("Tab");
  expect(await time.inputValue()).toBe("3.5s");

  const search = page.getByRole("textbox", { name: "Search", exact: true });
  await pressButton("Clear input");
  expect(await search.inputValue()).toBe("");
  // An empty field has nothing to clear, so the button is gone and the focus has to be in the
  // field instead.
  expect(await page.getByRole("button", { name: "Clear input" }).count()).toBe(0);
  expect(await search.evaluate((element) => element === document.activeElement)).toBe(true);

  const scheme = page.getByRole("combobox", { name: "Colour scheme" });
  await scheme.focus();
  await page.keyboard.press("Enter");
  await page.getByRole("option", { name: "Neon" }).waitFor();
  // Typing in the open list moves to the option whose label begins so, and Enter takes it.
  await page.keyboard.type("neo");
  await page.keyboard.press("Enter");
  await expect.poll(() => scheme.textContent()).toBe("Neon");

  const language = page.getByRole("combobox", { name: "Language" });
  await language.click();
  await page.getByRole("combobox", { name: "Search languages" }).fill("xyz");
  await page.getByText("No language found").waitFor();
  await page.getByRole("combobox", { name: "Search languages" }).fill("fra");
  await page.keyboard.press("Enter");
  await expect.poll(() => language.textContent()).toBe("Français");

  const ask = page.getByRole("button", { name: "Ask", exact: true });
  await ask.click();
  expect(await ask.getAttribute("aria-pressed")).toBe("true");
  // The arrow moves the focus to the next segment and Enter chooses it, which releases "Ask": one
  // segment at a time is pressed.
  await page.keyboard.press("ArrowRight");
  await page.keyboard.press("Enter");
  expect(await ask.getAttribute("aria-pressed")).toBe("false");
});

test("tags are chosen or made by typing, and taken away as chips", async () => {
  await openGallery();
  const field = page.getByRole("region", { name: "Tags and sliders" });
  const input = field.getByRole("combobox", { name: "Tags" }).first();
  // Reads the chips by way of their remove buttons, as the name of a tag stands on the button's
  // parent.
  const readChips = () =>
    field
      .getByRole("button", { name: /^Remove / })
      .evaluateAll((all) => all.map((button) => button.parentElement?.ariaLabel));
  await input.fill("");
  // The space at the end is typed on purpose; the tag must come out without it.
  await input.pressSequentially("Müller GmbH ");
  await input.press("Enter");
  await input.fill("mail");
  // "mail" is a known tag, so no entry to add it stands beside it.
  expect(await page.getByRole("option").allInnerTexts()).toEqual(["mail"]);
  await input.press("Enter");
  expect(await input.inputValue()).toBe("");
  // Differs from "mail" by its capital alone and still counts as a new tag, because tags are
  // compared exactly.
  await input.fill("Mail");
  await input.press("Enter");
  expect(await readChips()).toEqual(["dates", "logs", "Müller GmbH", "mail", "Mail"]);
  await input.press("Escape");
  await input.press("Escape");
  await input.press("ArrowLeft");
  // The focus has moved from the input to the chips: first to "Mail", now to "mail". The key goes
  // to the page, since `input.press` would move the focus back.
  await page.keyboard.press("ArrowLeft");
  await page.keyboard.press("Delete");
  expect(await readChips()).toEqual(["dates", "logs", "Müller GmbH", "Mail"]);

  // A tag counts as typed also when no Enter confirms it.
  await input.fill("later");
  await input.press("Tab");
  const all = ["dates", "logs", "Müller GmbH", "Mail", "later"];
  await expect.poll(readChips).toEqual(all);

  // The second tag field of the region has neither available nor chosen tags.
  await field.getByRole("combobox", { name: "Tags" }).last().click();
  await page.getByText("No tags available").waitFor();
});

test("a slider moves by its steps, and the ends of a range stay in order", async () => {
  await openGallery();
  const speed = page.getByRole("slider", { name: "Speed" });
  await speed.press("ArrowRight");
  expect(await speed.inputValue()).toBe("2.75");
  const start = page.getByRole("slider", { name: "Range start" });
  // End asks for the far end of the line, yet the start may come no further than the other thumb.
  await start.press("End");
  expect(Number(await start.inputValue())).toBeLessThanOrEqual(
    Number(await page.getByRole("slider", { name: "Range end" }).inputValue()),
  );
});
