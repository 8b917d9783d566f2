/*
 * Runs an editor in a real browser page with lines that mix Hebrew or Arabic with Latin letters
 * and digits, and checks the keys Home and End and the place of the selection marks. One page
 * serves all tests; open puts a new editor in it and stores the handle in a shared variable,
 * through which the test reads the state and afterEach closes the editor. So open has to come
 * first in each test.
 */
import type { JSHandle, Page } from "playwright-core";
import { afterEach, beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../../../tests/support/browser.ts";
import type { EditorPage } from "../text-editor.fixture.tsx";

let page: Page & { errors: string[] };
let editor: JSHandle<EditorPage>;

async function open(text: string) {
  editor = await page.evaluateHandle(async (given) => {
    const { openEditorPage } = await import("/apps/web/editor/text-editor/text-editor.fixture.tsx");
    return openEditorPage({ text: given });
  }, text);
  await page.click(".cm-content");
  // No key is pressed before the editor carries a class with "mixed" in its name.
  await page.waitForSelector(".cm-editor[class*=mixed]");
}

beforeAll(async () => {
  page = await openModulePage({ viewport: { width: 800, height: 500 } });
});

afterEach(async () => {
  await editor.evaluate(({ close }) => close());
  expect(page.errors).toEqual([]);
});

const lines = [
  "שלום עולם",
  "שלום test שלום",
  "hello שלום 42 עולם",
  "שגיאה 500 (id=55)",
  "خطأ: الملف data.txt",
];

test.each(lines)("Home and End go to the ends of the text: %s", async (line) => {
  await open(line);
  await page.keyboard.press("Home");
  await page.keyboard.type("1");
  await page.keyboard.press("End");
  await page.keyboard.type("2");
  expect(await editor.evaluate(({ getText }) => getText())).toBe(`1${line}2`);
});

test("in a wrapped line, Home and End go to the ends of the row", async () => {
  const line = "הקובץ data.txt לא נמצא בתיקייה (code 404) ולכן הפעולה בוטלה ";
  await open(line.repeat(3).trim());
  // Each round selects one row from Home to End and keeps its text, so the joined rows must be a
  // prefix of the whole text, without gap or overlap.
  const rows: string[] = [];
  await page.keyboard.press("Control+Home");
  for (let row = 0; row < 3; row++) {
    if (row > 0) await page.keyboard.press("ArrowDown");
    await page.keyboard.press("Home");
    await page.keyboard.press("Shift+End");
    rows.push(
      await editor.evaluate(({ view: { state } }) => {
        const { from, to } = state.selection.main;
        return state.sliceDoc(from, to);
      }),
    );
    // Drops the selection and leaves the cursor at the start of the row, from where the next
    // ArrowDown sets out.
    await page.keyboard.press("End");
    await page.keyboard.press("Home");
  }
  expect(line.repeat(3).startsWith(rows.join(""))).toBe(true);
  // Empty or very short rows would pass the prefix check as well.
  expect(Math.min(...rows.map(({ length }) => length))).toBeGreaterThan(20);
});

test.each(lines)("every selected letter is seen as such, and no other: %s", async (line) => {
  await open(line);
  const wrong = await editor.evaluate(async ({ view }) => {
    const { length } = view.state.doc;
    const found: string[] = [];
    // The ranges overlap: nine characters give 0-5, 2-7, 4-9, 6-9 and 8-9, so edges fall inside
    // words and at changes of direction.
    for (let from = 0; from < length; from += 2) {
      const to = Math.min(from + 5, length);
      view.dispatch({ selection: { anchor: from, head: to } });
      for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
      const boxes = [
        ...view.dom.querySelectorAll(".cm-layer:not(.cm-selectionLayer) > [class*=box]"),
      ];
      const rects = boxes.map((box) => box.getBoundingClientRect());
      for (let pos = 0; pos < length; pos++) {
        const { left, right } = view.coordsForChar(pos) ?? { left: 0, right: 0 };
        // The middle is compared because the edge of a marked letter is also the edge of its
        // neighbour.
        const middle = (left + right) / 2;
        const isMarked = rects.some((rect) => rect.left < middle && middle < rect.right);
        if (isMarked !== (pos >= from && pos < to)) found.push(`${pos} in ${from}-${to}`);
      }
    }
    return found;
  });
  expect(wrong).toEqual([]);
});
