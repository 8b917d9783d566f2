import type { DesktopHost, UpdateClient } from "@sievelab/desktop-host";
import { type DesktopUpdateState, IDLE_UPDATE } from "@sievelab/schemas";
import { isRecord } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { edition } from "../app/edition.ts";
import type { DesktopShutdown } from "../app/shutdown.ts";
import { explainSystemError } from "../files/file-errors.ts";

/** How often to look for a newer version, in milliseconds. */
const POLLING_INTERVAL = 6 * 3600_000;

/**
 * Brings newer versions: looks for them by itself, but downloads and installs only what the user asked
 * for. Without a client, as in a start from the sources, there is never anything new.
 */
export class DesktopUpdates {
  readonly #host: DesktopHost;
  readonly #client: UpdateClient | null;
  readonly #publish: (state: DesktopUpdateState) => void;
  readonly #shutdown: DesktopShutdown;
  #state: DesktopUpdateState = IDLE_UPDATE;
  #checking: Promise<void> | null = null;
  #polling: NodeJS.Timeout | null = null;
  #download: AbortController | null = null;

  constructor(
    host: DesktopHost,
    shutdown: DesktopShutdown,
    publish: (state: DesktopUpdateState) => void,
  ) {
    this.#host = host;
    this.#client = host.updates;
    this.#shutdown = shutdown;
    this.#publish = publish;
    host.application.on("willQuit", () => this.#download?.abort());
    this.#client?.on("progress", ({ percent }) => {
      if (this.#state.status === "downloading") this.#set({ ...this.#state, percent });
    });
    this.#client?.on("error", (error) => this.#handleClientError(error));
  }

  get state(): DesktopUpdateState {
    return this.#state;
  }

  /** Looks for newer versions now and again, or stops doing so. */
  setPolling(enabled: boolean): void {
    if (!enabled) {
      if (this.#polling) clearInterval(this.#polling);
      this.#polling = null;
    } else if (this.#client && !this.#polling) {
      const poll = () => {
        // The user has still to decide about what failed.
        if (this.#state.error === null) this.check().catch(() => {});
      };
      this.#polling = setInterval(poll, POLLING_INTERVAL).unref();
      poll();
    }
  }

  /** Looks for a newer version; those who ask at the same time share one answer. */
  check(): Promise<void> {
    this.#checking ??= this.#check().finally(() => {
      this.#checking = null;
    });
    return this.#checking;
  }

  /** Takes the next step of the update that somebody saw; nothing when that is outdated. */
  async apply(shown: unknown): Promise<void> {
    const { status, version } = this.#state;
    if (!isRecord(shown) || shown.status !== status || shown.version !== version) return;
    if (status === "available") await this.#startDownload();
    else if (status === "downloaded") await this.#restart();
  }

  async #check(): Promise<void> {
    const previous = this.#state;
    if (!this.#client || !["idle", "available"].includes(previous.status)) return;
    this.#set({ ...IDLE_UPDATE, status: "checking" });
    try {
      const version = await this.#client.check();
      // The same version would fail to download for the same reason.
      const error = version === previous.version ? previous.error : null;
      this.#set(version ? { ...IDLE_UPDATE, status: "available", version, error } : IDLE_UPDATE);
    } catch (error) {
      this.#set(previous);
      throw error;
    }
  }

  async #startDownload(): Promise<void> {
    const download = new AbortController();
    this.#download = download;
    const { version } = this.#state;
    this.#set({ ...IDLE_UPDATE, status: "downloading", version, percent: 0 });
    try {
      await this.#client?.download(download.signal);
      if (this.#state.status === "downloading" && !this.#shutdown.quitting) {
        this.#set({ ...this.#state, status: "downloaded", percent: 100 });
      }
    } catch (error) {
      if (!download.signal.aborted && this.#state.error === null) this.#fail("available", error);
    } finally {
      this.#download = null;
    }
  }

  async #restart(): Promise<void> {
    const installing = { ...this.#state, status: "installing", percent: 100, error: null } as const;
    this.#set(installing);
    /** Where a failure leads back to; an installation that has begun needs a new download. */
    let retry: DesktopUpdateState["status"] = "downloaded";
    const install = () => {
      retry = "available";
      this.#client?.quitAndInstall();
    };
    try {
      await this.#shutdown.quit(install, () => this.#state === installing);
      if (!this.#shutdown.quitting && this.#state === installing) {
        this.#set({ ...installing, status: "downloaded" });
      }
    } catch (error) {
      if (this.#state === installing) this.#fail(retry, error);
    }
  }

  #handleClientError(error: Error): void {
    const { status } = this.#state;
    if (status === "installing") {
      this.#shutdown.cancelQuit();
      this.#fail("available", error);
    } else if (status === "downloading" && !this.#shutdown.quitting) {
      this.#fail("available", error);
    }
  }

  #fail(status: DesktopUpdateState["status"], cause: unknown): void {
    const error = t("{1} update failed", edition.product.name);
    console.warn("Desktop update failed.", cause);
    this.#set({ ...this.#state, status, percent: null, error });
    const reason = explainSystemError(cause) ?? t("Please try again in a moment.");
    this.#host.dialogs.showError(error, reason);
  }

  #set(state: DesktopUpdateState): void {
    this.#state = state;
    this.#publish(state);
  }
}
