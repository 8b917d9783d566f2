import { mkdir, writeFile } from "node:fs/promises";
import { homedir } from "node:os";
import { join } from "node:path";
import { runProgram } from "./run-program.ts";

/** Tells the desktop to start this program, as it runs now, for links of a scheme. */
export async function registerLinkHandler(applicationName: string, scheme: string): Promise<void> {
  const folder = join(process.env.XDG_DATA_HOME || join(homedir(), ".local/share"), "applications");
  const file = `${scheme}-links.desktop`;
  const program = [process.execPath, ...process.execArgv, process.argv[1] ?? ""];
  const { XDG_CONFIG_HOME: settings } = process.env;
  // A link must reach this very program, which whoever opens it may look for in another folder.
  const command = (settings ? ["env", `XDG_CONFIG_HOME=${settings}`, ...program] : program).map(
    quote,
  );
  const entry = [
    "[Desktop Entry]",
    "Type=Application",
    `Name=${applicationName}`,
    `Exec=${command.join(" ")} %u`,
    "NoDisplay=true",
    `MimeType=x-scheme-handler/${scheme};`,
  ];
  await mkdir(folder, { recursive: true });
  await writeFile(join(folder, file), `${entry.join("\n")}\n`);
  await runProgram("xdg-mime", ["default", file, `x-scheme-handler/${scheme}`]);
}

/** As the format of these files asks for; where no desktop runs, links open only with plain paths. */
function quote(part: string): string {
  if (/^[\w./:=@+-]+$/.test(part)) return part;
  return `"${part
    .replace(/[\\"`$]/g, "\\$&")
    .replaceAll("\\", "\\\\")
    .replaceAll("%", "%%")}"`;
}
