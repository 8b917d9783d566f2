import { t } from "@sievelab/translations";
import { findBrowser, findProgram } from "./find-program.mjs";

/** The programs of the system that the host calls, by the packages of Debian that bring them. */
const programs = {
  chromium: findBrowser,
  zenity: () => findProgram("zenity"),
  "libsecret-tools": () => findProgram("secret-tool"),
};

/** Says how to install what the host calls and this system lacks; "" when all is there. */
export function explainMissingPrograms(): string {
  const missing = Object.entries(programs)
    .filter(([, find]) => !find())
    .map(([name]) => name)
    .join(" ");
  if (!missing) return "";
  const install = `apt install ${missing}`;
  const command = findProgram("sudo") ? `sudo ${install}` : `su - -c "${install}"`;
  return `${t("Install what is missing:")}\n\n${findProgram("apt") ? command : missing}`;
}
