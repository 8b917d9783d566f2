import type { Frame } from "playwright-core";
import { createProfile, startApplication } from "../../../../tests/support/application.ts";

/** Every line has ten words with a digit. */
const LINE = "06:41 gull3 GET /tiles/12 x200 18ms a1 b2 c3 d4 e5 and some words without\n";
const PATTERN = "([a-z]*)\\d+";
const KEYSTROKES = 15;

/** In milliseconds: what each key press took from the key to the painted match, and in the engine. */
interface Recording {
  painted: number[];
  engine: number[];
}

declare global {
  interface Window {
    matchRecording?: Recording;
  }
}

/** Compares the time from a key press to the painted matches with what the engine needs of it. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  try {
    const editor = await application.getEditor();
    await editor.getByRole("textbox", { name: "Regular expression" }).fill(PATTERN);
    await editor.evaluate(record);
    const results = [];
    for (const [size, length] of [
      ["10 KB", 10_000],
      ["1 MB", 999_999],
    ] as const) {
      await replaceText(editor, LINE.repeat(length / LINE.length));
      const { painted, engine } = await type(editor);
      const [paintedTime, engineTime] = [getMedian(painted), getMedian(engine)];
      results.push({
        name: `a key press in ${size} of text, until its matches are painted`,
        ratio: paintedTime / engineTime,
        note: `${paintedTime.toFixed(1)} ms, of which the engine ${engineTime.toFixed(1)} ms`,
      });
    }
    return results;
  } finally {
    await application.kill();
    await profile.remove();
  }
}

/** Notes in the page when keys are pressed, engines answer and matches are painted. */
function record(): void {
  const recording: Recording = { painted: [], engine: [] };
  window.matchRecording = recording;
  let pressedAt: number | null = null;
  document.addEventListener(
    "keydown",
    () => {
      pressedAt = performance.now();
    },
    true,
  );

  const { postMessage } = Worker.prototype;
  Worker.prototype.postMessage = function (message: unknown) {
    this.addEventListener(
      "message",
      ({ data }) => {
        recording.engine.push(data.payload.time);
      },
      { once: true },
    );
    postMessage.call(this, message);
  };

  const { clearRect } = CanvasRenderingContext2D.prototype;
  CanvasRenderingContext2D.prototype.clearRect = function (...area) {
    clearRect.apply(this, area);
    if (pressedAt === null) return;
    const start = pressedAt;
    pressedAt = null;
    // Once the painting that begins here is done.
    queueMicrotask(() => recording.painted.push(performance.now() - start));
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
  await waitForRest(editor);
}

async function type(editor: Frame): Promise<Recording> {
  const textbox = editor.getByRole("textbox", { name: "Test String" });
  // The first ones still warm up.
  for (let count = 0; count < 2 * KEYSTROKES; count++) {
    await textbox.press("7");
    await waitForRest(editor);
  }
  return editor.evaluate((count) => {
    const { painted = [], engine = [] } = window.matchRecording ?? {};
    return { painted: painted.slice(-count), engine: engine.slice(-count) };
  }, KEYSTROKES);
}

/** Waits until no test string is being run any more. */
async function waitForRest(editor: Frame): Promise<void> {
  await editor.waitForFunction(() => !document.querySelector("[role=tab][aria-busy=true]"));
  await editor.waitForTimeout(50);
}

function getMedian(times: number[]): number {
  return times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)] ?? Number.NaN;
}
