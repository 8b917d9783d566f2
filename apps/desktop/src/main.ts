import { homedir } from "node:os";
import { join } from "node:path";
import { createChromiumHost } from "@sievelab/desktop-host";
import { version } from "../package.json";
import { UPDATE_FEED, UPDATE_KEY } from "./app/build-settings.ts";
import { edition } from "./app/edition.ts";
import { runDesktop } from "./app/run-desktop.ts";
import { reportError } from "./crash-reports/report-error.ts";
import { OwnServer } from "./network/own-server.ts";
import { showRecoveryNotice } from "./window/dialogs.ts";

/** The folder of this program once it is built. */
const programFolder = import.meta.dirname;

const { name } = edition.product;

// Every user of the computer can read how a program was started, and a link may hold texts.
process.title = name;

const isHeadless = process.argv.includes("--headless");
if (isHeadless) {
  // The host shows its windows wherever there is a display.
  delete process.env.DISPLAY;
  delete process.env.WAYLAND_DISPLAY;
} else if (process.platform === "linux" && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) {
  console.error(`${name} needs a display for its window; start it with --headless to run without.`);
  process.exit(1);
}

const userDataFolder = join(process.env.XDG_CONFIG_HOME || join(homedir(), ".config"), name);
const ownServer = new OwnServer(join(userDataFolder, "server"), (warning) =>
  showRecoveryNotice(host, null, [warning]),
);
/** The one file that a packaged application consists of, as its own start tells it. */
const packageFile = process.env.SIEVELAB_PACKAGE;
// A program that is started from here, such as a terminal, is not that file.
delete process.env.SIEVELAB_PACKAGE;
const host = createChromiumHost({
  name,
  version,
  packageFile,
  updates: UPDATE_FEED && UPDATE_KEY ? { feed: UPDATE_FEED, publicKey: UPDATE_KEY } : undefined,
  userDataFolder,
  applicationFolder: programFolder,
  pageFiles: join(programFolder, "host-pages"),
  send: ownServer.send,
  // Tests of the whole application steer its pages.
  opensPort: process.argv.includes("--open-test-port"),
});

// An error that nobody expected must not take the window and its newest changes with it.
process.on("uncaughtException", (error) => reportError(host, error));

for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) {
  process.on(signal, () => host.application.quit(true));
}

// Only a test has such a channel; when it is gone, nobody is left to end this process.
process.on("disconnect", () => process.exit());

host.application.on("willQuit", () => ownServer.close());

await runDesktop(host, join(programFolder, "../../web/dist"));
if (!isHeadless) {
  host.application.registerLinkScheme(edition.product.scheme);
  ownServer.listen();
}
