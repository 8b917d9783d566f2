/*
 * Tries hovering in a real browser, with an editor whose tooltip prints the hovered text as JSON.
 * Each test opens its own editor in one shared page, moves the mouse and reads the tooltip, with a
 * few frames between the steps for measuring and drawing. After each test the editor is closed,
 * and errors gathered by the page make the test fail.
 */
import type { JSHandle, Page } from "playwright-core";
import { afterEach, beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../../../tests/support/browser.ts";
import type { EditorPage } from "../text-editor.fixture.tsx";

const text =
  "one two three four five six seven eight nine ten eleven twelve thirteen\r\nlast\u0007";

let page: Page & { errors: string[] };
let editor: JSHandle<EditorPage>;

async function open(wrapLines: boolean) {
  // The function runs inside the page, so it sees nothing of this module but the arguments handed
  // over.
  editor = await page.evaluateHandle(
    async ([given, isWrapped]) => {
      const { openHoverPage } = await import(
        "/apps/web/editor/text-editor/hover/word-hover.fixture.tsx"
      );
      return openHoverPage(given, isWrapped);
    },
    [text, wrapLines] as const,
  );
  await settle();
}

/** Lets the editor measure and dispatch, and React draw. */
async function settle() {
  await page.evaluate(async () => {
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
  });
}

/** Moves the pointer over a character, at a part of its width; gives what the tooltip then says. */
async function hover(pos: number, part = 0.5) {
  const { x, y } = await editor.evaluate(
    ({ view }, [at, share]) => {
      // Brings the character to about 200 pixels from the left of the window, as a long unwrapped
      // line may reach out of view. Its place is read again afterwards because the scrolling moved
      // it.
      view.scrollDOM.scrollLeft += view.coordsAtPos(at, 1)!.left - 200;
      const { left, top, bottom } = view.coordsAtPos(at, 1)!;
      return { x: left + view.defaultCharacterWidth * share, y: (top + bottom) / 2 };
    },
    [pos, part] as const,
  );
  // Scrolling ends a hover, and is told of a frame later.
  await settle();
  await page.mouse.move(x, y);
  return readTooltip();
}

async function readTooltip(): Promise<string | null> {
  await settle();
  const tooltip = page.getByRole("tooltip");
  return (await tooltip.count()) ? JSON.parse((await tooltip.textContent()) ?? "null") : null;
}

beforeAll(async () => {
  page = await openModulePage({ viewport: { width: 800, height: 500 } });
});

afterEach(async () => {
  await editor.evaluate(({ close }) => close());
  expect(page.errors).toEqual([]);
});

test.each([true, false])("each word is found from end to end (wrapped: %s)", async (wrapLines) => {
  await open(wrapLines);
  const words = ["one", "seven", "eight", "ten", "eleven", "thirteen", "last"];
  for (const word of words) {
    const from = text.indexOf(word);
    const last = from + word.length - 1;
    // For "one" these are a fifth into the "o", four fifths into the "e", and half a character
    // past the "e", which is on the space.
    const hovered = [await hover(from, 0.2), await hover(last, 0.8), await hover(last, 1.5)];
    expect(hovered.slice(0, 2), word).toEqual([word, word]);
    // Only the word itself is ruled out, since a sign may follow it, as the bell does after
    // "last".
    expect(hovered[2], `after ${word}`).not.toBe(word);
  }
});

test("signs stand for their characters, and beside the text there is nothing", async () => {
  await open(true);
  const at = async (selector: string) => {
    await page.locator(selector).first().hover();
    return readTooltip();
  };
  const bell = "[data-role='special-char'][aria-label*='bell']";
  expect([await at("[data-role='eol-widget']"), await at(bell)]).toEqual(["\n", "\u0007"]);
  const last = text.indexOf("last");
  // Twenty character widths to the right of the "l" is far beyond the end of the line.
  expect([await hover(last), await hover(last, 20)]).toEqual(["last", null]);
});

test("a hover ends with what it was about", async () => {
  await open(true);
  const tooltip = page.getByRole("tooltip");
  const from = text.indexOf("three");
  expect(await hover(from)).toBe("three");
  await page.mouse.down();
  // The button is still held, so this move counts as selecting and clears the hover, though the
  // pointer is on the same word.
  expect(await hover(from + 2)).toBe(null);
  await page.mouse.up();
  expect(await hover(from + 3)).toBe("three");
  await page.keyboard.type("x");
  expect(await readTooltip()).toBe(null);
  // Typing has changed the text, so the position may now belong to another word; it matters only
  // that hovering works again.
  expect(await hover(from + 5)).not.toBe(null);
  await page.mouse.move(700, 450);
  await tooltip.waitFor({ state: "detached" });
});
