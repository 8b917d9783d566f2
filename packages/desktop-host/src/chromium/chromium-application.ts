import { release } from "node:os";
import { dirname, join } from "node:path";
import type { ApplicationEvents, ApplicationFolders, HostApplication } from "../desktop-host.ts";
import { Events, wasCancelled } from "../shared/events.ts";
import { registerProgram } from "../system/desktop-entry.ts";
import { becomeSingleInstance, type SingleInstance } from "../system/single-instance.ts";
import { WAYLAND_APP_ID } from "./addresses.ts";

export interface ApplicationOptions {
  name: string;
  version: string;
  /** The one file that is the whole application; left out in a start from its sources. */
  packageFile?: string;
  userDataFolder: string;
  applicationFolder: string;
}

/** What the application asks of the host when its life turns. */
export interface ApplicationServices {
  start(): Promise<void>;
  /** Closes all windows and saves what is still to be saved. */
  stop(): Promise<void>;
  /** Resolves when the user has read what went wrong. */
  waitForErrors(): Promise<void>;
  exit(code: number): void;
}

/** This Node process as the desktop application. */
export class ChromiumApplication extends Events<ApplicationEvents> implements HostApplication {
  readonly arguments = process.argv;
  readonly workingFolder = process.cwd();
  readonly startedByDefaultApplication = true;
  readonly platform = process.platform;
  readonly systemVersion = release();
  readonly dock = null;
  readonly jumpList = null;
  readonly isPackaged: boolean;
  readonly version: string;
  readonly folders: ApplicationFolders;
  exitCode = 0;
  readonly #options: ApplicationOptions;
  readonly #services: ApplicationServices;
  #instance: SingleInstance | null = null;
  #ready: Promise<void> | null = null;
  #isQuitting = false;

  constructor(options: ApplicationOptions, services: ApplicationServices) {
    super();
    const { applicationFolder } = options;
    this.#options = options;
    this.#services = services;
    this.isPackaged = options.packageFile !== undefined;
    this.version = options.version;
    this.folders = {
      userData: options.userDataFolder,
      application: applicationFolder,
      resources: applicationFolder,
      executable: dirname(process.execPath),
    };
  }

  get preferredLanguages(): readonly string[] {
    return readLanguages(process.env);
  }

  async requestSingleInstance(): Promise<"first" | "handed-over" | "unanswered"> {
    const { workingFolder } = this;
    const start = { arguments: this.arguments, workingFolder };
    const result = await becomeSingleInstance(
      this.folders.userData,
      start,
      (second) =>
        !this.#isQuitting &&
        !wasCancelled(({ cancel }) => this.emit("secondInstance", { ...second, cancel })),
    );
    if (typeof result === "string") return result;
    this.#instance = result;
    return "first";
  }

  whenReady(): Promise<void> {
    this.#ready ??= this.#services.start();
    return this.#ready;
  }

  quit(isUnattended = false): void {
    const isHeldBack = () =>
      wasCancelled(({ cancel }) => this.emit("beforeQuit", { cancel, isUnattended }));
    if (this.#isQuitting || isHeldBack()) return;
    void this.#end();
  }

  /** The browser ended by itself, and every window with it. */
  reportLost(reason: string): void {
    if (this.#isQuitting) return;
    this.exitCode = 1;
    this.emit("hostLost", { reason });
    this.quit();
  }

  reportAllWindowsClosed(): void {
    if (!this.#isQuitting) this.emit("allWindowsClosed", undefined);
  }

  registerLinkScheme(scheme: string): void {
    const { name, packageFile } = this.#options;
    const icon = join(this.folders.application, "icon.png");
    void registerProgram({ name, scheme, packageFile, icon, windowClass: WAYLAND_APP_ID });
  }

  setApplicationId(): void {}

  async #end(): Promise<void> {
    this.#isQuitting = true;
    this.emit("willQuit", undefined);
    await this.#services.stop();
    // Whoever starts the application again need not dismiss the message first.
    this.#instance?.release();
    await this.#services.waitForErrors();
    this.#services.exit(this.exitCode);
  }
}

/** Reads the languages as Linux programs get them, such as "de_CH.UTF-8:en". */
function readLanguages(environment: NodeJS.ProcessEnv): string[] {
  const { LANGUAGE, LC_ALL, LC_MESSAGES, LANG } = environment;
  const names = (LANGUAGE || LC_ALL || LC_MESSAGES || LANG || "").split(":");
  const languages = names.map((name) => name.replace(/[.@].*/, "").replace("_", "-"));
  const known = languages.filter((language) => /^[a-z]{2,3}(-[A-Z]{2})?$/.test(language));
  return known.length ? known : ["en"];
}
