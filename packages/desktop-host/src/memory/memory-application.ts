import type { ApplicationEvents, ApplicationFolders, HostApplication } from "../desktop-host.ts";
import { Events, wasCancelled } from "../shared/events.ts";

/** The process's life as a test tells it. */
export class MemoryApplication extends Events<ApplicationEvents> implements HostApplication {
  arguments: readonly string[] = ["node", "main.ts"];
  workingFolder = "/home/user";
  startedByDefaultApplication = true;
  isPackaged = false;
  version = "1.0.0";
  platform = "linux";
  systemVersion = "6.1.0";
  preferredLanguages: readonly string[] = ["en-GB", "en"];
  readonly dock = null;
  readonly jumpList = null;
  folders: ApplicationFolders = {
    userData: "/home/user/.config/application",
    application: "/opt/application",
    resources: "/opt/application/resources",
    executable: "/usr/bin",
  };
  exitCode = 0;
  /** What a start finds when it asks whether it is the first. */
  instance: "first" | "handed-over" | "unanswered" = "first";
  hasQuit = false;
  linkScheme: string | null = null;
  #isQuitting = false;
  readonly #closeWindows: () => void;

  constructor(closeWindows: () => void) {
    super();
    this.#closeWindows = closeWindows;
  }

  async requestSingleInstance(): Promise<"first" | "handed-over" | "unanswered"> {
    return this.instance;
  }

  async whenReady(): Promise<void> {}

  quit(isUnattended = false): void {
    const isHeldBack = () =>
      wasCancelled(({ cancel }) => this.emit("beforeQuit", { cancel, isUnattended }));
    if (this.#isQuitting || isHeldBack()) return;
    this.#isQuitting = true;
    this.#closeWindows();
    this.emit("willQuit", undefined);
    this.hasQuit = true;
  }

  registerLinkScheme(scheme: string): void {
    this.linkScheme = scheme;
  }

  setApplicationId(): void {}

  /** The user starts the program once more; false when that start is to wait for the end of this one. */
  startAgain(parameters: readonly string[] = [], workingFolder = this.workingFolder): boolean {
    const start = { arguments: ["node", "main.ts", ...parameters], workingFolder };
    return !wasCancelled(({ cancel }) => this.emit("secondInstance", { ...start, cancel }));
  }

  /** The last window is gone. */
  reportAllWindowsClosed(): void {
    if (!this.#isQuitting) this.emit("allWindowsClosed", undefined);
  }
}
