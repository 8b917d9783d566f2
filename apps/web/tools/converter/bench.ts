/*
 * Starts the application with a fresh profile, fills in a pattern and a text, and times how long
 * the converter's table takes to finish. The first run includes loading the engines; the median of
 * six later runs is set against the goal.
 */
import type { Frame } from "playwright-core";
import type { Comparison } from "../../../../engines/bench/comparison.ts";
import { createProfile, startApplication } from "../../../../tests/support/application.ts";
import { getMedian } from "../../../../tests/support/key-times.ts";

const PATTERN = "^(?<user>[\\w.+-]+)@(?<host>(?:[a-z\\d-]+\\.)+[a-z]{2,})$";
/**
 * Two of the three lines match, so 100 copies give the 200 matches that are waited for below.
 */
const TEXT = "ada@example.org\ngrace at home\nmail.me+now@mail.example.com\n".repeat(100);
/** In milliseconds, for all ten flavours. */
const GOAL = 1000;

/** Compares an everyday pattern in every flavour, with engines that are to be loaded and that are there. */
export async function bench(): Promise<Comparison[]> {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  try {
    const editor = await application.getEditor();
    await editor.getByRole("textbox", { name: "Test String" }).fill(TEXT);
    await editor.getByRole("textbox", { name: "Regular expression" }).fill(PATTERN);
    await editor.getByText("200 matches").waitFor();
    const first = await timeComparison(editor, "Converter");
    const times: number[] = [];
    // The two modes take turns, so that each press asks for another conversion.
    for (let round = 0; round < 3; round++) {
      times.push(await timeComparison(editor, "Closer matching"));
      times.push(await timeComparison(editor, "Shorter pattern"));
    }
    const again = getMedian(times);
    return [
      {
        name: "comparing a pattern in all ten flavours",
        ratio: again / GOAL,
        note: `${again.toFixed(0)} ms by the goal of a second; ${first.toFixed(0)} ms with loading`,
      },
    ];
  } finally {
    // The application is stopped before the folder it works in is removed.
    await application.kill();
    await profile.remove();
  }
}

/** From the press on a button until no row is under way, in milliseconds. */
function timeComparison(editor: Frame, button: string): Promise<number> {
  // This function runs in the page and sees nothing of this module, so the button's name is handed
  // over as an argument.
  return editor.evaluate(async (name) => {
    const start = performance.now();
    [...document.querySelectorAll("button")].find((found) => found.textContent === name)!.click();
    // Waiting for the busy state first keeps a finished table of the previous run from ending the
    // measurement at once.
    for (const isComparing of [true, false]) {
      while (document.querySelector("table")?.textContent.includes("Converting…") !== isComparing) {
        await new Promise((resolve) => setTimeout(resolve));
      }
    }
    return performance.now() - start;
  }, button);
}
