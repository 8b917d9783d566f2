import { homedir } from "node:os";
import { join } from "node:path";
import { replaceFile } from "./replace-file.ts";
import { runProgram } from "./run-program.ts";

export interface ProgramEntry {
  name: string;
  /** That of the links which open the program. */
  scheme: string;
  /** The one file that is the whole program; without it, it is started as it runs now. */
  packageFile?: string;
  /** The path of the picture that stands for the program. */
  icon: string;
  /** By which the desktop knows whose windows they are: under Wayland they bring no icon along. */
  windowClass: string;
}

/**
 * Tells the desktop of this program: how it is started, what it looks like, and that it opens the links
 * of its scheme. Only a packaged one joins the user's menu.
 */
export async function registerProgram(program: ProgramEntry): Promise<void> {
  const { name, scheme, packageFile, icon, windowClass } = program;
  const folder = join(process.env.XDG_DATA_HOME || join(homedir(), ".local/share"), "applications");
  const file = `${scheme}.desktop`;
  const command = packageFile
    ? [packageFile]
    : [process.execPath, ...process.execArgv, process.argv[1] ?? ""];
  const { XDG_CONFIG_HOME: settings } = process.env;
  // A link must reach this very program, which whoever opens it may look for in another folder.
  if (settings) command.unshift("env", `XDG_CONFIG_HOME=${settings}`);
  const entry = [
    "[Desktop Entry]",
    "Type=Application",
    `Name=${name}`,
    `Exec=${command.map(quote).join(" ")} %U`,
    // Once the file is gone, so is the entry in the menu.
    packageFile ? `TryExec=${escapeText(packageFile)}` : "NoDisplay=true",
    `Icon=${escapeText(icon)}`,
    "Categories=Development;",
    `StartupWMClass=${windowClass}`,
    `MimeType=x-scheme-handler/${scheme};`,
  ];
  try {
    await replaceFile(join(folder, file), `${entry.join("\n")}\n`);
  } catch (error) {
    // The window works all the same.
    console.warn("The desktop cannot be told of this program.", error);
    return;
  }
  await runProgram("xdg-mime", ["default", file, `x-scheme-handler/${scheme}`]);
}

/** As the format of these files asks for; where no desktop runs, links open only with plain paths. */
function quote(part: string): string {
  if (/^[\w./:=@+-]+$/.test(part)) return part;
  return `"${escapeText(part.replace(/[\\"`$]/g, "\\$&")).replaceAll("%", "%%")}"`;
}

const escapeText = (text: string) => text.replaceAll("\\", "\\\\");
