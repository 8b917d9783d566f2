/*
 * Measures how long the application takes to answer a key press, as a ratio to a bare editor in a
 * second tab. It first compares processor time on a short text, then the delay until painting for
 * three sizes of text and two flavors, and last with the find panel and the replacement in use.
 * Keys go to the window, not to a given frame, so before each measurement the right tab must be in
 * front and the right field focused. The recorder script keeps the delays in each page's own
 * window.keyPresses.
 */
import { fileURLToPath } from "node:url";
import type { Frame, Locator } from "playwright-core";
import { build } from "vite";
import {
  type Application,
  createProfile,
  startApplication,
} from "../../../../tests/support/application.ts";
import { measureKeyWork } from "../../../../tests/support/key-work.ts";
import type { KeyPress } from "./key-press-recorder.fixture.ts";

/** Every line has ten words with a digit. */
const LINE = "06:41 gull3 GET /tiles/12 x200 18ms a1 b2 c3 d4 e5 and some words without\n";
/**
 * Five characters in, the caret stands between "z" and "]". A typed 7 gives ([a-z7]*)\d+, so the
 * pattern stays valid after each key.
 */
const PATTERN = "([a-z]*)\\d+";
/** How far its class lies from the start, into which is typed. */
const CLASS_PLACE = 5;
/**
 * An odd number, so that the median is one of the measured delays.
 */
const KEYSTROKES = 15;
/** Characters of a text that is quickly searched. */
const SHORT = 10_000;
/** Between two key presses, in milliseconds. */
const PAUSE = 100;

/**
 * Compares a key press in the application with one in a bare text editor, which has no matches to
 * find. Both are tabs of the same window, so that they share whatever else the machine has to do.
 */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  try {
    const recorder = await buildScript("key-press-recorder.fixture.ts");
    const editor = await application.getEditor();
    const pattern = editor.getByRole("textbox", { name: "Regular expression" });
    await pattern.fill(PATTERN);
    await editor.evaluate(recorder);
    await application.shell.getByRole("button", { name: "New tab" }).click();
    // The new tab is in front once the shown frame is no longer the first one.
    const plain = await waitForEditor(application, (shown) => shown !== editor);
    await plain.evaluate(await buildScript("plain-editor.fixture.ts"));
    await plain.evaluate(recorder);

    const results = await compareKeyWork(application, { editor, plain });
    // The functions below read this when they are called, so it must be measured before the ratios
    // of each size. After the loop it still holds the value for 1 MB, which the last two
    // comparisons use.
    let bare = Number.NaN;
    const compare = async (name: string) => {
      const keyPresses = await type(application, editor, "matches");
      const time = getMedian(keyPresses, "matches");
      const own = getMedian(keyPresses, "text");
      // Equal frame times mean that the letter and its matches appeared together, without a moment
      // of outdated matches in between.
      const together = keyPresses.filter(({ text, matches }) => matches?.frame === text?.frame);
      const note = [
        `${time.toFixed(0)} ms, in the frame of the letter ${together.length} of ${KEYSTROKES} times`,
        `the letter ${own.toFixed(0)} ms, in a bare editor ${bare.toFixed(0)} ms`,
      ].join("; ");
      results.push({ name, ratio: time / bare, note });
    };
    for (const [size, length] of [
      ["10 KB", SHORT],
      ["100 KB", 100_000],
      ["1 MB", 999_999],
    ] as const) {
      // A fractional count is cut off by repeat. A line has 74 characters, so 10,000 gives 135
      // lines or 9,990 characters, and no line is broken.
      const text = LINE.repeat(length / LINE.length);
      await openPlainEditor(application, plain, text);
      bare = getMedian(await type(application, plain, "text"), "text");
      await openEditor(application, editor, text);
      for (const flavor of ["JavaScript", "PCRE2 (PHP)"]) {
        await editor.getByRole("button", { name: /^Flavor/ }).click();
        await editor.getByRole("menuitemradio", { name: flavor, exact: true }).click();
        await editor.getByRole("textbox", { name: "Test String" }).press("Control+Home");
        await compare(`matches after a letter in ${size} of text, ${flavor}`);
        await enterClass(pattern);
        await compare(`matches in ${size} after a letter in the pattern, ${flavor}`);
        // Takes the typed sevens out of the class, so that the next flavor starts from the same
        // pattern. Those typed into the text stay until the next size replaces it.
        await pattern.fill(PATTERN);
      }
    }
    await editor.getByRole("textbox", { name: "Test String" }).press("Control+f");
    await editor.getByRole("textbox", { name: "Find in text" }).waitFor();
    const compareLetter = async (name: string) => {
      const time = getMedian(await type(application, editor, "text"), "text");
      const note = `${time.toFixed(0)} ms, in a bare editor ${bare.toFixed(0)} ms`;
      results.push({ name, ratio: time / bare, note });
    };
    await compareLetter("a letter in the find panel of 1 MB");
    await editor.getByRole("link", { name: "Substitution" }).click();
    // The space ends the reference to the group. Without it the first typed 7 would make $17. The
    // focus stays in this field for the measurement.
    await editor.getByRole("textbox", { name: "Replacement" }).pressSequentially("$1 ");
    await editor
      .getByText(/^[\d,]+ replacements$/)
      .first()
      .waitFor();
    await compareLetter("a letter in the replacement for 1 MB");
    return results;
  } finally {
    await application.kill();
    await profile.remove();
  }
}

interface Pages {
  editor: Frame;
  plain: Frame;
}

/** What the page computes for a letter until it is painted, with what stands around the text. */
async function compareKeyWork(application: Application, { editor, plain }: Pages) {
  const text = LINE.repeat(SHORT / LINE.length);
  const measure = async () => {
    // The first ones still warm up.
    await measureKeyWork(application.window, "7", KEYSTROKES);
    return measureKeyWork(application.window, "7", KEYSTROKES);
  };
  await openPlainEditor(application, plain, text);
  const bare = await measure();
  await openEditor(application, editor, text);
  const results: { name: string; ratio: number; note: string }[] = [];
  const pattern = editor.getByRole("textbox", { name: "Regular expression" });
  // Match comes last, which leaves the page in that mode for the measurements that bench makes
  // next.
  for (const mode of ["Substitution", "Match"]) {
    await editor.getByRole("link", { name: mode, exact: true }).click();
    for (const field of ["text", "pattern"]) {
      if (field === "text") {
        // Either branch also moves the focus, which decides where the measured keys land.
        await editor.getByRole("textbox", { name: "Test String" }).press("Control+Home");
      } else await enterClass(pattern);
      const time = await measure();
      results.push({
        name: `the page's work for a letter in the ${field}, ${mode}`,
        ratio: time / bare,
        note: `${time.toFixed(1)} ms of processor time, in a bare editor ${bare.toFixed(1)} ms`,
      });
    }
    await pattern.fill(PATTERN);
  }
  return results;
}

async function openPlainEditor(application: Application, plain: Frame, text: string) {
  await application.shell.getByRole("tab").last().click();
  // Waiting matters as much as the click: keys pressed too early would go to the other tab.
  await waitForEditor(application, (shown) => shown === plain);
  await plain.evaluate((text) => window.openPlainEditor?.(text), text);
}

async function openEditor(application: Application, editor: Frame, text: string) {
  await application.shell.getByRole("tab").first().click();
  await waitForEditor(application, (shown) => shown === editor);
  await replaceText(editor, text);
}

async function enterClass(pattern: Locator): Promise<void> {
  await pattern.press("Home");
  for (let place = 0; place < CLASS_PLACE; place++) await pattern.press("ArrowRight");
}

/** A script for a page, which does what the module does when it is loaded. */
async function buildScript(name: string): Promise<string> {
  const entry = fileURLToPath(new URL(name, import.meta.url));
  // One self-contained script is built in memory, since a page can't resolve the module's imports
  // when the code is evaluated in it.
  const built = await build({
    configFile: false,
    logLevel: "error",
    build: { write: false, lib: { entry, formats: ["iife"], name: "script" } },
  });
  // Vite gives one result or a list of them, and a watcher in watch mode. Flattening covers the
  // first two, and the check for "output" rules out the last.
  const [bundle] = [built].flat();
  if (!bundle || !("output" in bundle)) throw new Error(`${name} was not built.`);
  return bundle.output[0].code;
}

/** A tab takes a moment to come to the front. */
async function waitForEditor(
  application: Application,
  isExpected: (shown: Frame) => boolean,
): Promise<Frame> {
  let shown = await application.getEditor();
  // There is no limit on the number of tries here, so a tab that never comes to the front keeps
  // this waiting.
  while (!isExpected(shown)) {
    await application.window.waitForTimeout(PAUSE);
    shown = await application.getEditor();
  }
  return shown;
}

async function replaceText(editor: Frame, text: string): Promise<void> {
  const textbox = editor.getByRole("textbox", { name: "Test String" });
  await textbox.press("Control+a");
  // A paste event brings the whole text in at once, where typing a megabyte would take far too
  // long. Everything was selected before, so the old text is replaced.
  await textbox.evaluate((element, text) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/plain", text);
    element.dispatchEvent(
      new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }),
    );
  }, text);
  await textbox.press("Control+Home");
  // Soon a screen reader is told the same.
  await editor
    .getByText(/^[\d,]+ matches$/)
    .first()
    .waitFor();
}

/** Presses a key again and again; `last` is what has to be painted before the next time. */
async function type(
  application: Application,
  page: Frame,
  last: keyof KeyPress,
): Promise<KeyPress[]> {
  // The first ones still warm up.
  for (let pressed = 0; pressed < 2 * KEYSTROKES; pressed++) {
    await application.window.keyboard.press("7");
    // Waits at least one pause, then on until the newest key press has its painting, so that key
    // presses never overlap.
    do await page.waitForTimeout(PAUSE);
    while (!(await page.evaluate((last) => window.keyPresses.at(-1)?.[last], last)));
  }
  // The list also holds the warm-up and keys such as Home and the arrows from earlier steps. Only
  // the last 15 entries belong to the measurement.
  return (await page.evaluate(() => window.keyPresses)).slice(-KEYSTROKES);
}

function getMedian(keyPresses: readonly KeyPress[], last: keyof KeyPress): number {
  const delays = keyPresses.map((keyPress) => keyPress[last]?.delay ?? Number.NaN);
  // Of 15 sorted delays this takes index 7, the eighth. An empty list gives NaN.
  return delays.toSorted((a, b) => a - b)[Math.floor(delays.length / 2)] ?? Number.NaN;
}
