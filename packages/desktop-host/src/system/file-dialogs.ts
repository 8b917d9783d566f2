import { existsSync } from "node:fs";
import { homedir } from "node:os";
import { basename, extname } from "node:path";
import { t } from "@sievelab/translations";
import type { FileDialog } from "../desktop-host.ts";
import { findDocumentsFolder } from "./documents-folder.ts";
import { explainMissingProgram } from "./missing-programs.ts";
import { runProgram } from "./run-program.ts";

/**
 * Lets the user choose a file in a window of the system's; null when none was chosen. The signal
 * cancels in the user's place.
 */
export async function chooseFile(
  kind: "open" | "save",
  title: string,
  options: FileDialog,
  signal: AbortSignal,
): Promise<string | null> {
  const { filters = [], suggestedPath } = options;
  const parameters = ["--file-selection", `--title=${title}`];
  if (kind === "save") parameters.push("--save", "--confirm-overwrite");
  if (suggestedPath) parameters.push(`--filename=${suggestedPath}`);
  for (const { name, extensions } of filters) {
    const patterns = extensions.flatMap((extension) => [
      `*.${extension}`,
      `*.${extension.toUpperCase()}`,
    ]);
    parameters.push(`--file-filter=${name} | ${patterns.join(" ")}`);
  }
  const answer = await askZenity(parameters, signal);
  const chosen = answer?.replace(/\n$/, "") ?? null;
  const [extension] = filters.flatMap(({ extensions }) => extensions);
  if (kind === "open" || chosen === null || !extension || extname(chosen)) return chosen;
  // As elsewhere, a name typed without an extension gets that of the chosen type.
  const path = `${chosen}.${extension}`;
  return !existsSync(path) || (await confirmOverwriting(path, title, signal)) ? path : null;
}

/** Lets the user choose files to read; none when he cancels. */
export async function chooseFiles(
  title: string,
  isMultiple: boolean,
  signal: AbortSignal,
): Promise<string[]> {
  const parameters = ["--file-selection", `--title=${title}`];
  if (isMultiple) parameters.push("--multiple", "--separator=\n");
  const answer = await askZenity(parameters, signal);
  return answer?.split("\n").filter((path) => path !== "") ?? [];
}

async function confirmOverwriting(
  path: string,
  title: string,
  signal: AbortSignal,
): Promise<boolean> {
  const text = t("A file named “{1}” already exists. Do you want to overwrite it?", basename(path));
  const parameters = ["--question", "--no-markup", `--title=${title}`, `--text=${text}`];
  const labels = [`--ok-label=${t("Overwrite")}`, `--cancel-label=${t("Cancel")}`];
  return (await askZenity([...parameters, ...labels], signal)) !== null;
}

/** Gives what the dialog printed, or null when the user cancelled. */
async function askZenity(
  parameters: readonly string[],
  signal: AbortSignal,
): Promise<string | null> {
  // A name without a folder, and a dialog without a name, begin where the program runs.
  const folder = [findDocumentsFolder(), homedir()].find(existsSync);
  // Without a language that is set up, it would refuse all letters beyond ASCII.
  const command = ["CHARSET=UTF-8", "zenity", ...parameters];
  const { code, output, errors } = await runProgram("env", command, { signal, folder });
  if (signal.aborted) return null;
  if (code === 0) return output;
  // It answers 1 when the user cancels, but also when it has no screen.
  if (code === 1 && !errors.includes("cannot open display")) return null;
  console.error(`zenity ended with code ${code}.`, errors);
  const advice = explainMissingProgram("zenity");
  throw new Error(`${t("The file dialog could not be shown.")} ${advice}`.trim());
}
