import { fileURLToPath } from "node:url";
import type { Frame } from "playwright-core";
import { build } from "vite";
import {
  type Application,
  createProfile,
  startApplication,
} from "../../../../tests/support/application.ts";

/** Every line has ten words with a digit. */
const LINE = "06:41 gull3 GET /tiles/12 x200 18ms a1 b2 c3 d4 e5 and some words without\n";
const PATTERN = "([a-z]*)\\d+";
const KEYSTROKES = 15;
/** Between two key presses, in milliseconds. */
const PAUSE = 100;

/** What key presses took, in milliseconds, until the text was painted and until its matches were. */
interface Recording {
  text: number[];
  matches: number[];
}

declare global {
  interface Window {
    recording?: Recording;
  }
}

/**
 * Compares a key press in the application with one in a bare text editor, which has no matches to
 * find. Both are tabs of the same window, so that they share whatever else the machine has to do.
 */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  try {
    const editor = await application.getEditor();
    await editor.getByRole("textbox", { name: "Regular expression" }).fill(PATTERN);
    await editor.evaluate(record);
    await application.shell.getByRole("button", { name: "New tab" }).click();
    const plain = await waitForEditor(application, (shown) => shown !== editor);
    await plain.evaluate(await buildPlainEditor());
    await plain.evaluate(record);

    const results: { name: string; ratio: number; note: string }[] = [];
    let bare = { text: Number.NaN, matches: Number.NaN };
    const compare = (name: string, time: number) => {
      const note = `${time.toFixed(0)} ms against ${bare.text.toFixed(0)} ms in a bare editor`;
      results.push({ name, ratio: time / bare.text, note });
    };
    for (const [size, length] of [
      ["10 KB", 10_000],
      ["1 MB", 999_999],
    ] as const) {
      const text = LINE.repeat(length / LINE.length);
      await application.shell.getByRole("tab").last().click();
      await waitForEditor(application, (shown) => shown === plain);
      await plain.evaluate((text) => window.openPlainEditor?.(text), text);
      bare = await type(application, plain, "text");
      await application.shell.getByRole("tab").first().click();
      await waitForEditor(application, (shown) => shown === editor);
      await replaceText(editor, text);
      const own = await type(application, editor, "matches");
      compare(`a key press in ${size} of text, until it is painted`, own.text);
      compare(`a key press in ${size} of text, until its matches are painted`, own.matches);
    }
    await application.window.keyboard.press("Control+f");
    await editor.getByRole("textbox", { name: "Find in text" }).waitFor();
    const found = await type(application, editor, "text");
    compare("a key press in the find panel of 1 MB of text, until it is painted", found.text);
    return results;
  } finally {
    await application.kill();
    await profile.remove();
  }
}

async function buildPlainEditor(): Promise<string> {
  const entry = fileURLToPath(new URL("plain-editor.fixture.ts", import.meta.url));
  const built = await build({
    configFile: false,
    logLevel: "error",
    build: { write: false, lib: { entry, formats: ["iife"], name: "plainEditor" } },
  });
  const [bundle] = [built].flat();
  if (!bundle || !("output" in bundle)) throw new Error("The plain editor was not built.");
  return bundle.output[0].code;
}

/** A tab takes a moment to come to the front. */
async function waitForEditor(
  application: Application,
  isExpected: (shown: Frame) => boolean,
): Promise<Frame> {
  let shown = await application.getEditor();
  while (!isExpected(shown)) {
    await application.window.waitForTimeout(PAUSE);
    shown = await application.getEditor();
  }
  return shown;
}

/** Notes in a page when keys are pressed, and when their text and its matches are painted. */
function record(): void {
  const recording: Recording = { text: [], matches: [] };
  window.recording = recording;
  let pressedAt: number | null = null;
  document.addEventListener(
    "keydown",
    () => {
      const start = performance.now();
      pressedAt = start;
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => recording.text.push(performance.now() - start);
      // The message arrives once the frame that begins here is drawn.
      requestAnimationFrame(() => port2.postMessage(null));
    },
    true,
  );

  const { clearRect } = CanvasRenderingContext2D.prototype;
  CanvasRenderingContext2D.prototype.clearRect = function (...area) {
    clearRect.apply(this, area);
    if (pressedAt === null) return;
    const start = pressedAt;
    pressedAt = null;
    // Once the painting that begins here is done.
    queueMicrotask(() => recording.matches.push(performance.now() - start));
  };
}

async function replaceText(editor: Frame, text: string): Promise<void> {
  const textbox = editor.getByRole("textbox", { name: "Test String" });
  await textbox.press("Control+a");
  await textbox.evaluate((element, text) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/plain", text);
    element.dispatchEvent(
      new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }),
    );
  }, text);
  await textbox.press("Control+Home");
  await editor.getByText(/^[\d,]+ matches$/).waitFor();
}

/** The median times of a key press; `last` is what has to be painted before the next one. */
async function type(
  application: Application,
  page: Frame,
  last: keyof Recording,
): Promise<Record<keyof Recording, number>> {
  const count = () => page.evaluate((last) => window.recording?.[last].length ?? 0, last);
  // The first ones still warm up.
  for (let pressed = 0; pressed < 2 * KEYSTROKES; pressed++) {
    const before = await count();
    await application.window.keyboard.press("7");
    do await page.waitForTimeout(PAUSE);
    while ((await count()) === before);
  }
  const { text = [], matches = [] } = (await page.evaluate(() => window.recording)) ?? {};
  return {
    text: getMedian(text.slice(-KEYSTROKES)),
    matches: getMedian(matches.slice(-KEYSTROKES)),
  };
}

function getMedian(times: number[]): number {
  return times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)] ?? Number.NaN;
}
