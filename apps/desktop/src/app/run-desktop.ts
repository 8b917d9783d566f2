import type { DesktopHost } from "@sievelab/desktop-host";
import { t } from "@sievelab/translations";
import { crashReports } from "../crash-reports/crash-reports.ts";
import { reportError } from "../crash-reports/report-error.ts";
import { explainClosedStorage } from "../session/restore-session.ts";
import { restoreTheme } from "../window/remembered-theme.ts";
import { LaunchQueue } from "./launch-queue.ts";
import { getLaunchArguments, parseDesktopUrl } from "./launches.ts";
import { startDesktop } from "./start-desktop.ts";

/** How long crash reports may hold up the end of a failed start. */
const REPORT_LIMIT_MS = 2000;

/** The life of the process: starts once per user and hears what the system wants of it. */
export async function runDesktop(host: DesktopHost, pagesFolder: string): Promise<void> {
  const { application } = host;
  try {
    const instance = await application.requestSingleInstance();
    if (instance === "handed-over") return application.quit();
    if (instance === "unanswered") return await failToStart(host, new Error(explainHangingStart()));
  } catch (cause) {
    const folder = application.folders.userData;
    await failToStart(host, new Error(explainClosedStorage(folder), { cause }));
    return;
  }
  const launches = new LaunchQueue(host);
  const report = (error: unknown) => reportError(host, error);
  const dispatchArguments = (parameters: readonly string[], workingFolder: string) => {
    const skipApplication = application.startedByDefaultApplication;
    for (const launch of getLaunchArguments(parameters, workingFolder, skipApplication)) {
      launches.dispatch(launch);
    }
  };

  application.on("openUrl", (event) => {
    event.cancel();
    const launch = parseDesktopUrl(event.url);
    if (launch) launches.dispatch(launch);
  });
  application.on("openFile", (event) => {
    event.cancel();
    launches.dispatch({ type: "file", path: event.path });
  });
  application.on("secondInstance", (start) => {
    if (launches.services?.workspace.closing.isClosing) return start.cancel();
    dispatchArguments(start.arguments, start.workingFolder);
    launches.services?.workspace.present().catch(report);
  });
  application.on("activated", () => {
    launches.services?.workspace.open().catch(report);
  });
  application.on("allWindowsClosed", () => {
    if (application.platform !== "darwin") application.quit();
  });
  application.on("hostLost", ({ reason }) => {
    console.error(reason);
    const advice = t("Start it again to restore your tabs and your last local drafts.");
    report(new Error(`${t("The application stopped unexpectedly.")}\n\n${advice}`));
  });

  try {
    restoreTheme(host);
    await application.whenReady();
    dispatchArguments(application.arguments, application.workingFolder);
    await startDesktop(host, launches, pagesFolder);
  } catch (error) {
    await failToStart(host, error);
  }
}

function explainHangingStart(): string {
  return t(
    "SieveLab is already running, but it does not answer. Wait a moment and try again, or end it first.",
  );
}

async function failToStart(host: DesktopHost, error: unknown): Promise<void> {
  host.application.exitCode = 1;
  reportError(host, error, t("Unable to start SieveLab"));
  await crashReports?.flush(REPORT_LIMIT_MS);
  host.application.quit();
}
