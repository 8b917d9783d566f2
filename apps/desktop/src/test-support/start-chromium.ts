// Starts the shell in the real host, with the pages of a folder and a profile of its own.
import { fileURLToPath } from "node:url";
import { createChromiumHost } from "@sievelab/desktop-host";
import { buildPageFiles } from "@sievelab/desktop-host/build";
import { runDesktop } from "../app/run-desktop.ts";

const resolve = (path: string) => fileURLToPath(new URL(path, import.meta.url));

const userDataFolder = process.env.TEST_PROFILE!;
const pageFiles = `${userDataFolder}/host-pages`;
await buildPageFiles(pageFiles, resolve("../preload/preload.ts"));
const host = createChromiumHost({
  name: "SieveLab Test",
  version: "0.0.0",
  userDataFolder,
  pageFiles,
  applicationFolder: resolve("../../public"),
  opensPort: true,
});
await runDesktop(host, resolve("pages"));
