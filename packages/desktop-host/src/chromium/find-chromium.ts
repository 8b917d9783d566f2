import { findBrowser } from "../system/find-program.mjs";
import { explainMissingProgram } from "../system/missing-programs.ts";

/** Gives the browser that fills the window, or says how to install one. */
export function findChromium(): string {
  const program = findBrowser();
  if (program) return program;
  const reason = "The window needs Chromium or Google Chrome, and neither was found.";
  throw new Error(`${reason} ${explainMissingProgram("chromium")}`);
}
