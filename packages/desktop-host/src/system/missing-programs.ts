import { t } from "@sievelab/translations";
import { findBrowser, findProgram } from "./find-program.mjs";

/** The programs of the system that the host calls, by the packages of Debian that bring them. */
const programs = {
  chromium: findBrowser,
  zenity: () => findProgram("zenity"),
  "libsecret-tools": () => findProgram("secret-tool"),
};

/**
 * Says how to install a program that is needed now, and all others that this system lacks with it; "" when
 * it is there: then something else is wrong.
 */
export function explainMissingProgram(needed: keyof typeof programs): string {
  if (programs[needed]()) return "";
  const missing = Object.entries(programs)
    .filter(([, find]) => !find())
    .map(([name]) => name)
    .join(" ");
  const install = `apt install ${missing}`;
  const command = findProgram("sudo") ? `sudo ${install}` : `su - -c "${install}"`;
  return `${t("Install what is missing:")}\n\n${findProgram("apt") ? command : missing}`;
}
