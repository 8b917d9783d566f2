import type { FileDialog } from "../desktop-host.ts";
import { runProgram } from "./run-program.ts";

/** Lets the user choose a file in a window of the system's; null when none was chosen. */
export async function chooseFile(
  kind: "open" | "save",
  title: string,
  { filters = [], suggestedPath }: FileDialog,
): Promise<string | null> {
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
  const { code, output, errors } = await runProgram("zenity", parameters);
  if (code === 0) return output.replace(/\n$/, "");
  // It answers 1 when the user cancels, but also when it has no screen.
  if (code === 1 && !errors.includes("cannot open display")) return null;
  throw new Error(`The file dialog could not be shown. ${errors}`.trim());
}
