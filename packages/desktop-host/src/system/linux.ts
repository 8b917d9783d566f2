import { resolve } from "node:path";
import type { OperatingSystem } from "../desktop-host.ts";
import { runProgram } from "./run-program.ts";

/** Opening is left to the desktop; some programs keep `xdg-open` waiting until they close. */
const OPENING_LIMIT = 5000;

async function open(target: string): Promise<string> {
  const opening = runProgram("xdg-open", [target]).then(({ code, errors }) => {
    if (code === 0) return "";
    console.error(`xdg-open ended with code ${code}.`, errors);
    return `No program was found that opens ${target}.`;
  });
  const started = new Promise<string>((resolve) => setTimeout(resolve, OPENING_LIMIT, "").unref());
  return Promise.race([opening, started]);
}

export const linux: OperatingSystem = {
  async openAddress(address) {
    // The parsed form cannot be taken for an option of the program.
    const error = await open(new URL(address).href);
    if (error) throw new Error(error);
  },
  openFile: (path) => open(resolve(path)),
};
