/*
 * Drives the text editor in a real browser, by keys, mouse and pastes, and checks its text,
 * selection, panels and drawing. The tests share one page: open puts a new editor there, clicks
 * into it and stores its handle, which the helpers and afterEach then use, so nothing may be read
 * before open has finished. Where the editor or its owner reacts only after a frame or a render,
 * the tests poll or wait for frames.
 */
import type { JSHandle, Page } from "playwright-core";
import { afterEach, beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";
import type { EditorPage } from "./text-editor.fixture.tsx";
import type { TextEditorProps } from "./text-editor.tsx";

let page: Page & { errors: string[] };
let editor: JSHandle<EditorPage>;

interface Options {
  text?: string;
  slowness?: number;
  props?: Pick<TextEditorProps, "readOnly" | "searchable" | "showMatchInfo" | "maxSafePaste">;
}

async function open(options: Options) {
  editor = await page.evaluateHandle(async (given) => {
    const { openEditorPage } = await import("/apps/web/editor/text-editor/text-editor.fixture.tsx");
    return openEditorPage(given);
  }, options);
  // The click gives the editor the focus, without which the key presses of the tests would go
  // elsewhere.
  await page.click(".cm-content");
}

const getText = () => editor.evaluate(({ getText }) => getText());

async function pressKeys(...keys: string[]) {
  for (const key of keys) await page.keyboard.press(key);
}

/**
 * Sends a made-up paste event, for which the browser itself inserts nothing: what arrives in the
 * text was written by the editor's own handlers. The system clipboard is not touched.
 */
async function paste(text: string) {
  await page.evaluate((pasted) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/plain", pasted);
    const event = { clipboardData, bubbles: true, cancelable: true };
    document.querySelector(".cm-content")?.dispatchEvent(new ClipboardEvent("paste", event));
  }, text);
}

beforeAll(async () => {
  page = await openModulePage({ viewport: { width: 800, height: 500 } });
});

// Closes the editor before looking at the errors, so that those thrown while closing count too.
afterEach(async () => {
  await editor.evaluate(({ close }) => close());
  expect(page.errors).toEqual([]);
});

test("no key press is lost while a slow owner passes every text back", async () => {
  await open({ slowness: 25 });
  const typed = "The quick brown fox jumps over the lazy dog, then rests.";
  // A key comes every 33 ms and each render of the owner blocks the page for 25 ms. A text that
  // comes back late must not overwrite letters typed since.
  await page.keyboard.type(typed, { delay: 33 });
  expect(await getText()).toBe(typed);
});

test("options change in the living editor, which keeps its undo history", async () => {
  await open({ text: "one  two" });
  await page.keyboard.type("!");
  // Kept to show below that the same element is still in the page, which a newly created editor
  // would have replaced.
  const before = await editor.evaluateHandle(({ view }) => view.contentDOM);
  const count = (selector: string) => page.locator(selector).count();
  expect([await count(".cm-lineNumbers"), await count(".cm-lineWrapping")]).toEqual([0, 1]);

  await editor.evaluate(({ setProps, changeSettings }) => {
    setProps({
      showLineNumbers: true,
      wrapLines: false,
      ariaLabel: "Text",
      placeholder: "Type here",
      singleLine: true,
    });
    changeSettings({ displayWhitespace: false, defaultTabBehavior: false });
  });
  expect([await count(".cm-lineNumbers"), await count(".cm-lineWrapping")]).toEqual([1, 0]);
  const field = page.getByRole("textbox", { name: "Text" });
  expect(await field.getAttribute("aria-placeholder")).toBe("");
  expect(await before.evaluate((element) => element.isConnected)).toBe(true);

  // Tab now writes a tab, Enter writes nothing in a single line, and the paste loses its line
  // break: "one  two!" + tab + "ab".
  await pressKeys("Tab", "Enter");
  await paste("a\r\nb");
  expect(await getText()).toBe("one  two!\tab");
  // Three edits were made at most: the "!", the tab and the paste. Four presses surely reach the
  // start, and what is left over must do nothing.
  await pressKeys("Control+z", "Control+z", "Control+z", "Control+z");
  expect(await getText()).toBe("one  two");
});

test("a read-only editor takes texts from its owner only", async () => {
  await open({ text: "given", props: { readOnly: true } });
  await page.keyboard.type("typed");
  await paste("pasted");
  // These keys delete a line where the editor can be written in, as the test of the line keys
  // shows.
  await pressKeys("Alt+Shift+K");
  expect(await getText()).toBe("given");
  await editor.evaluate(({ setText }) => setText("given anew"));
  // The new text goes through a render of the owner, so it is polled for.
  await expect.poll(getText).toBe("given anew");
  await pressKeys("Control+z");
  expect(await getText()).toBe("given anew");
});

test("a text that the editor has already changes nothing and is not reported", async () => {
  await open({ text: "a", props: {} });
  const changes = await editor.evaluate(async ({ view, changes }) => {
    const { replaceEditorText } = await import("/apps/web/editor/text-editor/index.ts");
    const { showDocument } = await import("/apps/web/editor/text-editor/shown-document.ts");
    replaceEditorText(view, "a");
    showDocument(view, "b");
    return changes;
  });
  // Only "b" is reported; the "a" that was already there is not. Undoing then does not bring "a"
  // back.
  expect(changes).toEqual(["b"]);
  await pressKeys("Control+z");
  expect(await getText()).toBe("b");

  await page.keyboard.type("c");
  await editor.evaluate(async ({ view }) => {
    const { showDocument } = await import("/apps/web/editor/text-editor/shown-document.ts");
    showDocument(view, "bc");
  });
  // The text shown was the one already there, and still the typed "c" can no longer be undone.
  await pressKeys("Control+z");
  expect(await getText()).toBe("bc");
});

test("undoing in another field takes nothing back in the editor", async () => {
  await open({ text: "" });
  await page.keyboard.type("text");
  await page.evaluate(() => document.body.append(document.createElement("input")));
  const field = page.locator("body > input");
  await field.focus();
  await page.keyboard.type("a");
  // More presses than the one typed letter needs, so that a history shared with the editor would
  // lose some of its text.
  for (let times = 0; times < 3; times++) await page.keyboard.press("Control+z");
  await page.keyboard.press("Control+Shift+z");
  await field.evaluate((element) => element.remove());
  expect(await getText()).toBe("text");
});

test.each(["input", "button"])(
  "the cursor stays where it was when the focus comes back to a busy page from an element %s",
  async (name) => {
    await open({ text: "first\nlast" });
    await pressKeys("Control+End");
    await editor.evaluate(async ({ view }, tagName) => {
      const element = document.body.appendChild(document.createElement(tagName));
      element.focus();
      if (tagName === "button") {
        // The editor looks once more where the cursor is, which a click beside a dialog then moves.
        await new Promise((resolve) => setTimeout(resolve, 100));
        // Moves the selection of the document out of the editor, so the browser no longer knows
        // where the cursor was.
        getSelection()?.collapse(document.body, 0);
      }
      element.remove();
      // As a dialog does when it closes.
      view.contentDOM.focus();
      // Blocks the page for 300 ms right after the focus has come back, so that events and timers
      // of the editor have to wait.
      const busyUntil = performance.now() + 300;
      while (performance.now() < busyUntil);
    }, name);
    await page.keyboard.type("!");
    expect(await getText()).toBe("first\nlast!");
  },
);

test("what was undone comes back with Caps Lock on, too", async () => {
  await open({});
  await pressKeys("a", "Control+z");
  expect(await getText()).toBe("");
  // With Caps Lock on, Shift makes a small "z", so the event carries key "z" together with
  // shiftKey.
  await page.locator(".cm-content").dispatchEvent("keydown", {
    key: "z",
    keyCode: 90,
    ctrlKey: true,
    shiftKey: true,
  });
  expect(await getText()).toBe("a");
});

test("a very long paste is asked about first", async () => {
  await open({ text: "ab", props: { maxSafePaste: 10 } });
  const question = page.getByRole("dialog", { name: "Confirm paste of large text" });
  // Nine characters are below the limit of ten and go in at once. Only the paste counts, not the
  // eleven characters of the whole text.
  await paste("123456789");
  expect(await getText()).toBe("ab123456789");
  expect(await question.count()).toBe(0);

  await pressKeys("Control+a");
  // Thirty characters wait for the answer: the selected text stays until Confirm is pressed and is
  // replaced then. The "!" shows that focus and cursor are back behind the paste without a click.
  await paste("1234567890".repeat(3));
  expect(await getText()).toBe("ab123456789");
  await question.getByRole("button", { name: "Confirm" }).click();
  await question.waitFor({ state: "detached" });
  await page.keyboard.type("!");
  expect(await getText()).toBe(`${"1234567890".repeat(3)}!`);
});

test.each([1000, 10])("the end of a paste comes into view, %i being the limit", async (limit) => {
  await open({ props: { maxSafePaste: limit } });
  await paste(`${"line\n".repeat(50)}end`);
  // The paste has 50 × 5 + 3 = 253 characters: with a limit of 1000 it goes in directly, with 10
  // it has to be confirmed.
  if (limit < 50) await page.getByRole("button", { name: "Confirm" }).click();
  const isEndInView = () =>
    editor.evaluate(({ view }) => {
      // Null stands for a place that is not drawn, which counts as out of view.
      const caret = view.coordsAtPos(view.state.doc.length);
      const { top, bottom } = view.scrollDOM.getBoundingClientRect();
      return caret !== null && caret.top >= top && caret.bottom <= bottom;
    });
  await expect.poll(isEndInView).toBe(true);
});

test("finding works by keyboard, from the text and from the panel", async () => {
  await open({ text: "one two one\ntwo one", props: { searchable: true, showMatchInfo: true } });
  const counter = page.getByRole("search").getByRole("status");
  const selected = () => editor.evaluate(({ view }) => view.state.selection.main.from);
  await pressKeys("Control+Home", "Control+f");
  await page.keyboard.type("one");
  expect(await counter.textContent()).toBe("0/3");
  // The matches start at 0, 8 and 16. None is selected at first, hence "0/3"; the second Enter
  // reaches 8.
  await pressKeys("Enter", "Enter");
  expect([await counter.textContent(), await selected()]).toEqual(["2/3", 8]);
  // Goes back from the second match to the first, and from there around the start to the last, at
  // 16.
  await pressKeys("Shift+Enter", "Shift+F3");
  expect([await counter.textContent(), await selected()]).toEqual(["3/3", 16]);

  // Enter on a button is a press of that button.
  await page.getByRole("button", { name: "Previous result" }).press("Enter");
  expect(await counter.textContent()).toBe("2/3");
  // With the panel closed F3 still knows the search and goes on from 8 to 16.
  await pressKeys("Escape", "F3");
  expect([await counter.count(), await selected()]).toEqual([0, 16]);
  // Replaces the selected match, which shows that Escape gave the focus back to the text.
  await page.keyboard.type("1");
  expect(await getText()).toBe("one two one\ntwo 1");
});

test("the status bar follows the cursor and changes the line ending", async () => {
  await open({ text: "one\r\ntwo", props: { showMatchInfo: true } });
  const facts = () => page.locator(".cm-panels li").allTextContents();
  await pressKeys("Control+Home", "Shift+ArrowDown");
  await expect.poll(facts).toEqual(["Line 2, column 1", "5 characters", "1 line break", "CRLF"]);
  await page.getByRole("button", { name: "Line Separator: CRLF" }).click();
  await page.getByRole("menuitem", { name: "LF · Unix (\\n)" }).click();
  expect(await getText()).toBe("one\ntwo");
  await editor.evaluate(({ changeSettings }) => changeSettings({ matchInfoPanel: false }));
  expect(await facts()).toEqual([]);
});

test("a line that fills its row does not go on in the next with the signs of its end", async () => {
  await open({ text: `${"x".repeat(40)}\r\nend` });
  const rows = await editor.evaluate(async ({ view }) => {
    const line = view.contentDOM.querySelector<HTMLElement>(".cm-line")!;
    const text = document.createRange();
    text.selectNode(line.firstChild!);
    const { paddingLeft, paddingRight } = getComputedStyle(line);
    const padding = Number.parseFloat(paddingLeft) + Number.parseFloat(paddingRight);
    // Leaves one pixel beside the forty letters, too little for the signs of the line end. If they
    // took room in the row, the line would be two rows high.
    view.contentDOM.style.maxWidth = `${text.getBoundingClientRect().width + padding + 1}px`;
    return Math.round(line.offsetHeight / view.defaultLineHeight);
  });
  expect(rows).toBe(1);
});

test("spaces and tabs can be made visible, selected or not", async () => {
  await open({ text: "x \tx\u00a0x\nlast" });
  const takePictures = async (selection: { anchor: number; head: number }) => {
    const places = await editor.evaluate(
      ({ view }, { selection, blanks }) => {
        view.dispatch({ selection });
        // The places are a space, a tab and a no-break space. Each is cut out from its own left
        // edge to its right edge, so the letters around it stay out of the picture.
        return blanks.map((pos) => {
          const { left: x, top: y } = view.coordsAtPos(pos, 1)!;
          const { left: right, bottom } = view.coordsAtPos(pos + 1, -1)!;
          return { x, y, width: right - x, height: bottom - y };
        });
      },
      { selection, blanks: [1, 2, 4] },
    );
    const pictures: string[] = [];
    for (const clip of places) {
      pictures.push((await page.screenshot({ clip })).toString("base64"));
    }
    return pictures;
  };
  // First a cursor in the last line, then the whole first line with its break, as a selection
  // could hide the signs.
  const selections = [
    { anchor: 7, head: 7 },
    { anchor: 0, head: 7 },
  ];
  const shown = [await takePictures(selections[0]!), await takePictures(selections[1]!)];
  await editor.evaluate(({ changeSettings }) => changeSettings({ displayWhitespace: false }));
  for (const [index, selection] of selections.entries()) {
    const bare = await takePictures(selection);
    // The setting changes the pictures of the space and the tab, while the no-break space looks
    // the same with and without it.
    expect(bare.map((picture, blank) => picture !== shown[index]![blank])).toEqual([
      true,
      true,
      false,
    ]);
  }
});

test("a very long line is drawn in part, also in place of a text scrolled far down", async () => {
  await open({ text: "short\n".repeat(20_000) });
  await pressKeys("Control+End", "PageUp", "PageUp", "Control+a");
  // One line of 18,000 × 11 = 198,000 characters takes the place of 20,000 short ones while the
  // view is far down.
  await paste("some words ".repeat(18_000));
  const drawn: string[] = [];
  for (const key of ["Control+Home", "x", "x", "x"]) {
    await pressKeys(key);
    // The editor measures in one frame, and has drawn in the next.
    await page.evaluate(async () => {
      for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
    });
    drawn.push(await editor.evaluate(({ view }) => view.contentDOM.textContent));
  }
  expect(drawn.map((text) => text.slice(0, 8))).toEqual([
    "some wor",
    "xsome wo",
    "xxsome w",
    "xxxsome ",
  ]);
  // About a quarter of the line: more would mean that far too much of it is in the page.
  expect(Math.max(...drawn.map(({ length }) => length))).toBeLessThan(50_000);
});

test("a selected word is dragged as a whole, also by a quick hand and onto the end of a line", async () => {
  await open({ text: "one two\nthree" });
  await editor.evaluate(({ view }) => view.dispatch({ selection: { anchor: 0, head: 3 } }));
  const word = await editor.evaluate(({ view }) => view.coordsAtPos(2)!);
  const sign = page.locator("[data-role=eol-widget]");
  const lineEnd = (await sign.boundingBox())!;
  // A real pointer that stops at once sends nothing more before the drop.
  const isRefused = await sign.evaluate((element) =>
    element.dispatchEvent(new DragEvent("dragenter", { bubbles: true, cancelable: true })),
  );
  // dispatchEvent gives false when a handler has called preventDefault, which is how an element
  // says that it takes a drop.
  expect(isRefused).toBe(false);
  await page.mouse.move(word.left, word.top + 5);
  await page.mouse.down();
  // One jump from the word to the line end, without steps between, as a quick hand makes it.
  await page.mouse.move(lineEnd.x + 5, lineEnd.y + 5);
  await page.mouse.move(lineEnd.x + 6, lineEnd.y + 5);
  await page.mouse.up();
  expect(await getText()).toBe(" twoone\nthree");
});

test("a run of control characters is drawn as one", async () => {
  await open({ text: `${"\0".repeat(200_000)}end` });
  const signs = page.locator("[data-role='special-char']");
  // The whole run must give a single sign with its count, not one element for each character.
  await expect.poll(() => signs.allInnerTexts()).toEqual(["NUL × 200000"]);
});

test("line keys move, copy and delete lines", async () => {
  await open({ text: "one\r\ntwo\r\nthree" });
  await pressKeys("Control+Home", "Alt+ArrowDown", "Alt+ArrowDown");
  expect(await getText()).toBe("two\r\nthree\r\none");
  // The copy leaves the cursor on the upper "one", which then moves above "three".
  await pressKeys("Alt+Shift+ArrowUp", "Alt+ArrowUp");
  expect(await getText()).toBe("two\r\none\r\nthree\r\none");
  await pressKeys("Alt+Shift+K", "Alt+l", "Delete");
  expect(await getText()).toBe("two\r\none");
});

test("the cursor of a page that nobody touches stops blinking, in sight", async () => {
  // Has to come before the editor opens, so that its timers follow the clock that runFor moves on.
  await page.clock.install();
  await open({ text: "text" });
  const countBlinks = () =>
    editor.evaluate(({ view }) => {
      const { scrollDOM } = view;
      const blinks = { count: 0 };
      const observer = new MutationObserver((changes) => {
        blinks.count += changes.length;
      });
      observer.observe(scrollDOM, { attributeFilter: ["data-cursor-off"] });
      return new Promise<[number, boolean]>((resolve) => {
        setTimeout(() => resolve([blinks.count, "cursorOff" in scrollDOM.dataset]), 10_000);
      });
    });
  // Not awaited here: the promise resolves after ten seconds of the page's clock, which stands
  // until runFor moves it.
  const first = countBlinks();
  await page.clock.runFor(10_000);
  expect((await first)[0]).toBeGreaterThan(5);
  await page.clock.runFor(10_000);
  const later = countBlinks();
  await page.clock.runFor(10_000);
  // After twenty seconds without a key nothing changes any more, and the missing attribute means
  // that the cursor stopped while visible.
  expect(await later).toEqual([0, false]);
});
