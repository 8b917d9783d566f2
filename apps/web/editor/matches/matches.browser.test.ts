/*
 * Checks in a real browser how an editor with regex matches behaves: where matches are painted and
 * in which colours, what typing, tabs and undoing do to the texts, the list of matches, and the
 * messages for slow runs and engines. The tests share one page. Each calls `open` for an editor of
 * its own and then works from two sides: through `page` with mouse, keyboard and locators, and
 * through `page.evaluate` inside the page, where the `view` and `store` of the opened handle can
 * be reached. Results come back as plain values and are compared here.
 */
import { beforeAll, describe, expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

/**
 * Only the types are taken from the fixture here. The module itself is loaded in the browser, by
 * the import within `open`.
 */
type MatchesPage = typeof import("./matches-page.fixture.tsx");
type Options = Parameters<MatchesPage["openMatchesPage"]>[0];

/**
 * One page serves the whole run, so what a test changes on it, such as the size of the viewport,
 * has to be set back for the next one.
 */
let page: Awaited<ReturnType<typeof openModulePage>>;

beforeAll(async () => {
  page = await openModulePage({ viewport: { width: 1200, height: 800 } });
});

/** Gives the editor and the store; resolves when the first run over every text has ended. */
async function open(options: Options) {
  // The editor and the store cannot be copied out of the browser, so a handle to them is returned.
  // Functions given to the page are sent as source text and see no variables of this module: what
  // they need is passed as an argument or imported inside them.
  const opened = await page.evaluateHandle(async (options) => {
    const { openMatchesPage } = await import("/apps/web/editor/matches/matches-page.fixture.tsx");
    return openMatchesPage(options);
  }, options);
  // A tab is marked as busy while its text is being searched, so the wait ends when no tab is.
  // Painting may still follow in a later frame.
  await page.waitForFunction(() => !document.querySelector("[role=tab][aria-busy=true]"));
  return opened;
}

/**
 * Each text is hard to measure in its own way: tabs, a wide script, an emoji joined from eight
 * code units, characters without width, mixed directions, and 200 letters in a row that offer no
 * place to wrap.
 */
const texts = {
  plain: "06:41:02 tern-1 POST /session 503 2004ms\n\nshort",
  "letters of other widths": "naïve\tcafé 漢字 and\t👩‍👩‍👧 \u200b| \u0007 end",
  "from right to left": "abc שלום 123 עולם! xyz",
  "several rows": `${"words that wrap, at-hyphens/and slashes ".repeat(12)}漢字 ${"x".repeat(200)}`,
};

test.each(Object.entries(texts))("places are where the browser shows them: %s", async (_, text) => {
  const opened = await open({ regex: "", texts: [text] });
  const results = await page.evaluate(async ({ view }) => {
    const { TextRuler } = await import("/apps/web/editor/matches/painting/text-ruler.ts");
    const ruler = new TextRuler(view);
    const measure = () => {
      const { rows, rowHeight } = ruler.measure({ left: 0, right: 900, top: 0, bottom: 700 });
      // The browser gives places within the window and the ruler gives them within the scrolled
      // content. Taking off the corner of the scroller makes them comparable, as long as nothing
      // is scrolled.
      const { left, top } = view.scrollDOM.getBoundingClientRect();
      const deviations = rows.flatMap((row) =>
        Array.from({ length: row.to - row.from + 1 }, (_, index) => {
          const pos = row.from + index;
          // Where a row wraps, its last position is also the first of the next row. Side -1 asks
          // for the place after the last character; side 1 would give the start of the row below.
          const side = pos === row.to ? -1 : 1;
          const shown = view.coordsAtPos(pos, side)!;
          const middle = (shown.top + shown.bottom) / 2 - top;
          return [row.getX(pos, side) - (shown.left - left), row.top + rowHeight / 2 - middle];
        }),
      );
      return {
        x: Math.max(...deviations.map(([x]) => Math.abs(x!))),
        // Letters of another font may stand a little higher or lower.
        y: Math.max(...deviations.map(([, y]) => Math.abs(y!))),
        length: rows.reduce((length, { from, to }) => length + to - from, 0),
      };
    };
    // The second time it answers from what it remembers.
    return new Promise<ReturnType<typeof measure>[]>((resolve) => {
      // Layout is read in the editor's own measuring phase, when the document is drawn and no
      // update is under way.
      view.requestMeasure({ read: () => resolve([measure(), measure()]) });
    });
  }, opened);
  for (const { x, y, length } of results) {
    expect(x).toBeLessThan(0.5);
    expect(y).toBeLessThan(3);
    // Rows leave out line breaks, so together they must be as long as the text without them. The
    // plain text has 47 characters, two of them breaks, and its rows have 40 + 0 + 5 = 45. A row
    // that is missing or counted twice changes the sum.
    expect(length).toBe(text.replaceAll("\n", "").length);
  }
});

test("places in a very long line are right again when it was scrolled away and back", async () => {
  // This makes a single line of 16 × 6000 = 96,000 characters, of which the editor draws only the
  // part around the visible one.
  const opened = await open({ regex: "", texts: ["漢字 and 42 more, ".repeat(6000)] });
  const deviation = await page.evaluate(async ({ view }) => {
    const { TextRuler } = await import("/apps/web/editor/matches/painting/text-ruler.ts");
    // The same ruler serves all scroll positions. A new one for each would remember nothing, and
    // the test is about what it remembers of parts that were replaced meanwhile.
    const ruler = new TextRuler(view);
    const { scrollDOM } = view;
    const measureAt = async (part: number) => {
      // The height is read anew each time, because the editor corrects its estimate as more of the
      // line is drawn.
      scrollDOM.scrollTop = part * scrollDOM.scrollHeight;
      // The editor draws another part of the line, and then corrects its height.
      for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame);
      return new Promise<number>((resolve) => {
        const read = () => {
          const { scrollTop: top, clientHeight } = scrollDOM;
          const { rows } = ruler.measure({ left: 0, right: 900, top, bottom: top + clientHeight });
          const { left } = scrollDOM.getBoundingClientRect();
          const deviations = rows.flatMap(({ from, to, getX }) =>
            Array.from({ length: to - from }, (_, index) => {
              const pos = from + index;
              return Math.abs(getX(pos, 1) - (view.coordsAtPos(pos, 1)!.left - left));
            }),
          );
          resolve(Math.max(...deviations));
        };
        view.requestMeasure({ read });
      });
    };
    const deviations: number[] = [];
    // The middle is visited three times: at first, after a jump down and after a small step up.
    // The visits run one after another, since they all move the same scroller.
    for (const part of [0.5, 0.9, 0.5, 0.4, 0.5]) deviations.push(await measureAt(part));
    return Math.max(...deviations);
  }, opened);
  expect(deviation).toBeLessThan(0.5);
});

test("a band has the colour of its group, beneath the middle of the text", async () => {
  const opened = await open({ regex: "(\\w+)-\\d", texts: ["one-1 two-2"] });
  const colors = await page.evaluate(async ({ view }) => {
    const canvas = view.scrollDOM.querySelector("canvas")!;
    const read = (context: CanvasRenderingContext2D, x: number, y: number) =>
      [...context.getImageData(x, y, 1, 1).data].join();
    const painted = (pos: number) => {
      const { left, top, bottom } = view.coordsAtPos(pos, 1)!;
      const origin = canvas.getBoundingClientRect();
      // Four pixels to the right lies within the letter, and the middle of its height keeps clear
      // of the border along the lower edge of a band.
      return read(
        canvas.getContext("2d")!,
        left - origin.left + 4,
        (top + bottom) / 2 - origin.top,
      );
    };
    // What style sheets make of the same group.
    const shown = (className: string) => {
      const mark = document.body.appendChild(document.createElement("mark"));
      mark.className = className;
      // A computed colour is text in some notation. Filling one pixel with it gives the same four
      // numbers that are read from the painted canvas.
      const context = document.createElement("canvas").getContext("2d")!;
      context.fillStyle = getComputedStyle(mark).backgroundColor;
      context.fillRect(0, 0, 1, 1);
      mark.remove();
      return read(context, 0, 0);
    };
    // The search has ended but its matches may not be painted yet, and a pixel without paint is
    // transparent.
    while (painted(1) === "0,0,0,0") await new Promise(requestAnimationFrame);
    return {
      painted: [1, 4, 5, 7, 10].map(painted),
      shown: ["group-1", "group-0", "", "group-1-alt", "group-0-alt"].map((name) =>
        name ? shown(name) : "0,0,0,0",
      ),
    };
  }, opened);
  expect(colors.painted).toEqual(colors.shown);
  // Equal lists would prove little if the style sheet gave all groups one colour, so the four
  // colours and the transparent gap must also differ from each other.
  expect(new Set(colors.painted).size).toBe(5);
});

test.each([
  ["a line from the right", "שגיאה מספר 500 בשרת api-5 (קוד 35)"],
  ["a line from the left", "error: הקובץ data5.txt לא נמצא, 5 שורות"],
  ["rows that wrap", "قال المعلم: اقرأ الدرس 5 من كتاب Python 5 (الطبعة 15) ".repeat(6)],
])("matches are painted where their characters stand: %s", async (_, text) => {
  // Each match is a single character, so a band in the wrong place colours a neighbour that is not
  // expected in the result.
  const opened = await open({ regex: "5|[אהم]", texts: [text] });
  const painted = await page.evaluate(async ({ view }) => {
    const canvas = view.scrollDOM.querySelector("canvas")!;
    const context = canvas.getContext("2d")!;
    const isPainted = (pos: number) => {
      const { left, right, top, bottom } = view.coordsForChar(pos)!;
      const origin = canvas.getBoundingClientRect();
      const [x, y] = [(left + right) / 2 - origin.left, (top + bottom) / 2 - origin.top];
      return context.getImageData(x, y, 1, 1).data[3] !== 0;
    };
    const read = () =>
      [...view.state.doc.toString()].filter((letter, pos) => letter !== " " && isPainted(pos));
    // The directions of the lines come a moment after the text.
    while (!view.contentDOM.matches(".cm-editor[class*=mixed] *")) {
      await new Promise(requestAnimationFrame);
    }
    // The canvas is painted anew after the directions have changed, which takes some frames more.
    for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame);
    return read().join("");
  }, opened);
  // The document is read in the order of the text, not of the screen. The wrapped text must give
  // "5" eighteen times: three in each of its six repetitions.
  expect(painted).toBe(text.replace(/[^5אהم]/g, ""));
});

test("a text scrolled to the side comes back when its lines begin to wrap", async () => {
  const settings = { wrapLines: false };
  const opened = await open({ regex: "word", texts: ["word ".repeat(400)], settings });
  const wait = (isScrolled: boolean) =>
    page.waitForFunction(([{ view }, isScrolled]) => view.scrollDOM.scrollLeft > 0 === isScrolled, [
      opened,
      isScrolled,
    ] as const);
  await page.evaluate(({ view }) => view.scrollDOM.scrollTo({ left: 2000 }), opened);
  await wait(true);
  await page.evaluate(async ({ store }) => {
    const { settingsUpdated } = await import("/apps/web/store/index.ts");
    store.dispatch(settingsUpdated({ wrapLines: true }));
  }, opened);
  // Wrapped lines are no wider than the editor. Anything that stays as wide as the old line, such
  // as the layer of the canvas, would keep it scrolled and let this wait run out.
  await wait(false);
});

test("a group under the pointer is explained; one clicked in the list flashes in the text", async () => {
  // The hundred line breaks place "one-1" at position 100 and far below the first lines.
  const opened = await open({ regex: "(?<word>[a-z]+)-\\d", texts: [`${"\n".repeat(100)}one-1`] });
  await page.getByRole("button", { name: "Group word" }).click();
  const outlined = page.locator(".cm-line [style*='--match-group-1']");
  await outlined.first().waitFor();
  expect((await outlined.allTextContents()).join("")).toBe("one");

  // A place is known only for text that is drawn. The outline awaited above lies in this line, so
  // position 101, the "n", can be asked for.
  const { left, top } = (await page.evaluate(({ view }) => view.coordsAtPos(101), opened))!;
  await page.mouse.move(left, top + 5);
  await page.mouse.move(left + 1, top + 5);
  const tooltip = page.getByRole("tooltip");
  await tooltip.waitFor();
  // The text of the parts of the tooltip runs together without spaces. The group has three
  // letters, so its end, which is exclusive, is 103.
  expect(await tooltip.textContent()).toBe("Match 1 · Group word · Position 100–103one");
});

test("every key arrives, however fast, and the last text is the one that is matched", async () => {
  const opened = await open({ regex: "\\d", texts: ["a"] });
  await page.click(".cm-content");
  // Each repetition has 20 digits, so four of them give the 80 matches awaited below. An earlier
  // state of the text has fewer.
  const typed = "0123456789 text 0123456789 ".repeat(4);
  await page.keyboard.type(typed, { delay: 10 });
  await page.getByText("80 matches").waitFor();
  const { shown, stored } = await page.evaluate(({ store, view }) => {
    const { testStrings } = store.getState().regexEditor;
    return { shown: view.state.doc.toString(), stored: testStrings[0]?.value };
  }, opened);
  expect([shown, stored]).toEqual([`a${typed}`, `a${typed}`]);
});

test("what is typed into a long text is painted before the whole text has been searched", async () => {
  // The text has 200,000 characters, so that searching it takes long enough for a first part to be
  // seen before the end.
  const opened = await open({ regex: "([a-z]+)\\d", texts: ["one1 two2\n".repeat(20_000)] });
  const { early, late } = await page.evaluate(async ({ view }) => {
    const { getMatchSpans, matchLookupField } = await import(
      "/apps/web/editor/matches/results/match-lookup-field.ts"
    );
    const listSpans = () => {
      const spans: number[][] = [];
      getMatchSpans(view.state)?.forEachResolvedGroupSpan(0, 1000, ({ match }, from, to) =>
        spans.push([match, from, to]),
      );
      return spans;
    };
    view.dispatch({ changes: { from: 0, insert: "a3\n" } });
    let early: number[][] = [];
    while (view.state.field(matchLookupField).isPending) {
      // The first list that is not empty is kept. It is taken while the search is pending; if
      // nothing were shown before the end, it would stay empty and the comparison below would
      // fail.
      if (early.length === 0) early = listSpans();
      // Without this pause the loop would hold the thread, and no result could ever arrive to end
      // it.
      await new Promise((resolve) => setTimeout(resolve));
    }
    return { early, late: listSpans() };
  }, opened);
  // The inserted "a3" is match 0: its group covers 0 to 1 and the rest of the match 1 to 2. After
  // the line break, "one" of the next match covers 3 to 6.
  expect(early.slice(0, 3)).toEqual([
    [0, 0, 1],
    [0, 1, 2],
    [1, 3, 6],
  ]);
  expect(early).toEqual(late);
});

test("each tab has its own text, with its own cursor, scroll position and undo history", async () => {
  const long = `${"line\n".repeat(200)}first`;
  const opened = await open({ regex: "b", texts: [long, "second b"] });
  const read = () => page.evaluate(({ view }) => view.state.doc.toString(), opened);
  const getScrollTop = () => page.evaluate(({ view }) => view.scrollDOM.scrollTop, opened);
  await page.click(".cm-content");
  await page.keyboard.press("Control+End");
  await page.keyboard.type("!?");
  // The cursor now stands between "!" and "?". The "x" typed after coming back lands there only if
  // the tab has kept its cursor.
  await page.keyboard.press("ArrowLeft");
  await expect.poll(getScrollTop).toBeGreaterThan(1000);
  const before = await getScrollTop();
  await page.getByRole("tab", { name: "Input 2" }).click();
  await page.getByText("1 match", { exact: true }).waitFor();
  // The second text was never edited, so undoing must change nothing, least of all bring in a step
  // of the first tab.
  await page.keyboard.press("Control+z");
  expect(await read()).toBe("second b");
  await page.getByRole("tab", { name: "Input 1" }).click();
  expect(await read()).toBe(`${long}!?`);
  await expect.poll(getScrollTop).toBe(before);
  await page.keyboard.type("x");
  expect(await read()).toBe(`${long}!x?`);
  // Three characters were typed, so three steps suffice however the editor groups them. Any step
  // left over must not go back beyond the first text.
  for (let times = 0; times < 3; times++) await page.keyboard.press("Control+z");
  expect(await read()).toBe(long);
});

test("neither undoing nor a kind of line break leads from one tab into another", async () => {
  const opened = await open({ regex: "b", texts: ["one\r\ntwo\r\n"] });
  const readTexts = () =>
    page.evaluate(
      ({ store }) => store.getState().regexEditor.testStrings.map(({ value }) => value),
      opened,
    );
  const tabs = page.getByRole("tab");
  await page.click(".cm-content");
  await page.keyboard.press("Control+End");
  await page.keyboard.type("!");
  await page.keyboard.press("Control+a");
  // The first tab is now as empty as a new one, so the text alone does not tell that another tab
  // was opened.
  await page.keyboard.press("Delete");
  await page.getByRole("button", { name: "Add test string" }).click();
  await page.keyboard.type("a\nb");
  await tabs.first().click();
  await page.getByRole("button", { name: "Add test string" }).click();
  await page.keyboard.press("Control+z");
  await page.keyboard.type("c\nd");
  await tabs.first().click();
  // Only the deletion is undone here: the "!" typed before it is still there, and so are the
  // breaks of two characters.
  await page.keyboard.press("Control+z");
  await expect.poll(readTexts).toEqual(["one\r\ntwo\r\n!", "a\nb", "c\nd"]);

  // The line breaks that come back are not those that the tab was left with.
  await tabs.nth(1).click();
  // The setting changes while the second tab is open. The first was left with "\r\n", and after
  // one more character it has to be stored with "\n" throughout.
  await page.evaluate(async ({ store }) => {
    const { settingsUpdated } = await import("/apps/web/store/index.ts");
    store.dispatch(settingsUpdated({ lineEnding: "LF" }));
  }, opened);
  await tabs.first().click();
  await page.keyboard.press("Control+End");
  await page.keyboard.type("?");
  await expect.poll(readTexts).toEqual(["one\ntwo\n!?", "a\nb", "c\nd"]);
  expect(page.errors).toEqual([]);
});

describe("the list of matches", () => {
  test("shows what fits, though nothing can be scrolled", async () => {
    // In a window this high all 30 rows fit, so no scroll event can prompt the list to draw the
    // rest.
    await page.setViewportSize({ width: 1200, height: 1200 });
    await open({ regex: "x", texts: ["x ".repeat(30)] });
    await page.getByText("Match 30", { exact: true }).waitFor();
    await page.setViewportSize({ width: 1200, height: 800 });
  });

  test("goes on as one scrolls, and keeps to the first matches until then", async () => {
    await open({ regex: "x", texts: ["x ".repeat(1000)] });
    const rows = page.getByRole("button", { name: /^Match \d/ });
    await rows.first().waitFor();
    expect(await rows.count()).toBeLessThan(100);
    const before = await rows.count();
    // The wheel turns whatever lies under the pointer, so the pointer has to be over the list.
    await rows.first().hover();
    await page.mouse.wheel(0, 10_000);
    // Indices start at 0, so a row with the index `before` exists only once there are more rows
    // than at first.
    await rows.nth(before).waitFor();
  });

  test("leaves room for contents beside or beneath long names, opens long ones and copies all of them", async () => {
    await page.setViewportSize({ width: 600, height: 800 });
    await open({ regex: "(?<a_name_of_some_length>x+)", texts: ["x".repeat(2000)] });
    const contents = page.locator("code").getByText("xxx");
    await contents.last().waitFor();
    for (const content of await contents.all()) {
      expect((await content.boundingBox())?.width).toBeGreaterThan(60);
    }
    const content = contents.last();
    const getHeight = async () => (await content.boundingBox())?.height ?? 0;
    const folded = await getHeight();
    // `and` narrows the locator to the content that is itself a folded button. The same content
    // has to become an expanded one after the click.
    await content.and(page.getByRole("button", { expanded: false })).click();
    await content.and(page.getByRole("button", { expanded: true })).waitFor();
    expect(await getHeight()).toBeGreaterThan(2 * folded);
    await content.click();
    expect(await getHeight()).toBe(folded);
    await content.click({ clickCount: 3 });
    // This is not awaited yet, because it resolves only with the copy event that the key press
    // below sets off. On the window, the listener runs after those of the elements within and sees
    // the data they have set.
    const copied = page.evaluate(
      () =>
        new Promise((resolve) => {
          addEventListener("copy", ({ clipboardData }) => {
            resolve(clipboardData?.getData("text/plain").length);
          });
        }),
    );
    await page.keyboard.press("Control+c");
    expect(await copied).toBe(2000);
    await page.setViewportSize({ width: 1200, height: 800 });
  });
});

test("a run that takes too long is explained, and leaves the other test strings alone", async () => {
  await open({
    flavor: "javascript",
    regex: "(a+)+$",
    texts: [`${"a".repeat(32)}b`, "aa"],
    settings: { maxExecutionTime: 300 },
  });
  await page.getByText("It may have catastrophic backtracking").waitFor();
  await page.getByRole("button", { name: "Adjust timeout" }).waitFor();
  expect(await page.getByText("Timeout", { exact: true }).count()).toBe(1);
  await expect
    .poll(() => page.getByRole("tab").evaluateAll((tabs) => tabs.map((tab) => tab.dataset.status)))
    .toEqual(["error", "success"]);
  expect(page.errors).toEqual([]);
});

test("an engine that takes long to load is said to be loading", async () => {
  // The page may say so before it asks for the engine.
  let load = () => {};
  // The function given to a promise runs at once, so `load` is the real `resolve` before anything
  // can call it.
  const isAllowed = new Promise<void>((resolve) => {
    load = resolve;
  });
  await page.route(/re2\.wasm$/, async (route) => {
    await isAllowed;
    await route.continue();
  });
  // To await this here would never end: `open` waits for the first run, the run for the engine,
  // and the engine for `load` further down.
  const opened = open({ flavor: "golang", regex: "a", texts: ["a"] });
  await page.getByText("Loading the regex engine...").waitFor();
  load();
  await opened;
  await page.getByText("1 match", { exact: true }).waitFor();
  expect(await page.getByText("Loading the regex engine...").count()).toBe(0);
});
