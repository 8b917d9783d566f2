import { createProfile, startApplication } from "../../../tests/support/application.ts";
import { getMedian, timeKeys } from "../../../tests/support/key-times.ts";
import { explainPattern } from "./pattern/explain-pattern.ts";

const everyday = "^(?<user>[\\w.+-]+)@(?<host>(?:[a-z\\d-]+\\.)+[a-z]{2,})$";
/** 9,800 tokens. */
const long = "(?:ab+|[c-e]{2})\\d".repeat(700);
const KEYSTROKES = 40;
/** Between two key presses, in milliseconds. */
const PAUSE = 100;

/** Tells what an explanation takes, and what a key press in a long pattern takes with it in view. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const short = timeExplanation(everyday);
  const [hidden, shown] = await timeKeystrokes();
  return [
    {
      name: "explaining an everyday pattern",
      ratio: short / 5,
      note: `${short.toFixed(2)} ms by the goal of 5 ms`,
    },
    {
      name: "a key press in a pattern of 9,800 tokens, until it is painted",
      ratio: shown / hidden,
      note: `${shown.toFixed(0)} ms with the explanation in view, ${hidden.toFixed(0)} ms without`,
    },
  ];
}

/** In milliseconds, the parse included: a fresh record of options keeps the parser from remembering. */
function timeExplanation(pattern: string): number {
  const times = Array.from({ length: 200 }, () => {
    const start = performance.now();
    explainPattern(pattern, { flavor: "pcre2", flags: "" });
    return performance.now() - start;
  });
  return getMedian(times);
}

async function timeKeystrokes(): Promise<[hidden: number, shown: number]> {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  try {
    const editor = await application.getEditor();
    const pattern = editor.getByRole("textbox", { name: "Regular expression" });
    await pattern.fill(long);
    await pattern.press("End");
    const type = () => timeKeys(editor, KEYSTROKES, PAUSE);
    // The first ones still warm up.
    await type();
    const shown = await type();
    await editor.getByRole("button", { name: "Minimize Explanation" }).click();
    await pattern.press("End");
    return [await type(), shown];
  } finally {
    await application.kill();
    await profile.remove();
  }
}
