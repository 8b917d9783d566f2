import { explainMissingPrograms, findBrowser } from "../system/missing-programs.ts";

/** The program named by the setting SIEVELAB_CHROMIUM, else the one on PATH. */
export function findChromium(): string {
  const program = process.env.SIEVELAB_CHROMIUM ?? findBrowser();
  if (program) return program;
  const reason = "The window needs Chromium or Google Chrome, and neither was found.";
  throw new Error(`${reason} ${explainMissingPrograms()}`);
}
