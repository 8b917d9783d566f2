/*
 * Starts the application on a profile of its own, opens the reference search and types a question
 * into it letter by letter. The median time of a letter becomes a share of one frame, and the note
 * also gives the slowest letter.
 */
import { createProfile, startApplication } from "../../../tests/support/application.ts";

const QUESTION = "digit whole word not followed by";
/** How long a screen shows a picture, in milliseconds. */
const FRAME = 1000 / 60;

/** Compares what a letter in the search costs, the list's layout included, with a frame. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  try {
    const editor = await application.getEditor();
    await editor.getByRole("button", { name: "Search reference" }).click();
    const field = editor.getByRole("textbox", { name: "Search reference" });
    const times = await field.evaluate((input, question) => {
      return Array.from(question, (letter) => {
        const start = performance.now();
        document.execCommand("insertText", false, letter);
        // Asking for the box forces the pending layout now, so its cost falls within the measured
        // time.
        input.getBoundingClientRect();
        return performance.now() - start;
      });
    }, QUESTION);
    const sorted = times.toSorted((a, b) => a - b);
    // The 32 letters give index 16, the upper of the two middle times.
    const median = sorted[sorted.length >> 1]!;
    const note = `${median.toFixed(1)} ms, at most ${sorted.at(-1)!.toFixed(1)} ms`;
    // A ratio of 1 is a whole frame: a median of 5 ms gives 0.3.
    return [{ name: "a letter in the search of the reference", ratio: median / FRAME, note }];
  } finally {
    // The application ends before its profile is removed, since it runs on that folder.
    await application.kill();
    await profile.remove();
  }
}
