import type { DesktopHost } from "@sievelab/desktop-host";
import { reportError } from "../crash-reports/report-error.ts";
import { type DesktopLaunch, type DesktopServices, openDesktopLaunch } from "./launches.ts";

/** Keeps launches until the window can take them; it lives as long as the process. */
export class LaunchQueue {
  /** Null until the shell has started. */
  services: DesktopServices | null = null;
  readonly #host: DesktopHost;
  #pending: DesktopLaunch[] = [];

  constructor(host: DesktopHost) {
    this.#host = host;
  }

  get isEmpty(): boolean {
    return this.#pending.length === 0;
  }

  dispatch(launch: DesktopLaunch): void {
    this.#pending.push(launch);
    this.openPending();
  }

  /** Starts what can open now. The answer to a sign-in never waits: others may wait for it. */
  openPending(): void {
    const { services } = this;
    if (!services || !this.#pending.length || !services.workspace.acceptsLaunches) return;
    const { workspace, accounts } = services;
    const report = (error: unknown) => reportError(this.#host, error);
    if (!workspace.views) void workspace.present().catch(report);
    const canOpen = workspace.views?.acceptsLaunches && accounts.signInPhase === null;
    const launches = this.#pending;
    this.#pending = launches.filter((launch) => !canOpen && launch.type !== "sign-in");
    for (const launch of launches) {
      if (this.#pending.includes(launch)) continue;
      openDesktopLaunch(launch, services).catch(report);
    }
  }
}
