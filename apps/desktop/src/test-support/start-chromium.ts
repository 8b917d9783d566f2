// Starts the shell in the real host, with the pages of a folder and a profile of its own.
import { fileURLToPath } from "node:url";
import { createChromiumHost } from "@sievelab/desktop-host";
import { runDesktop } from "../app/run-desktop.ts";

const resolve = (path: string) => fileURLToPath(new URL(path, import.meta.url));

const host = createChromiumHost({
  name: "SieveLab Test",
  version: "0.0.0",
  isPackaged: false,
  userDataFolder: process.env.TEST_PROFILE!,
  applicationFolder: resolve("../../public"),
  opensPort: true,
});
await runDesktop(host, {
  pagesFolder: resolve("pages"),
  bridgeScript: resolve("../preload/preload.ts"),
});
