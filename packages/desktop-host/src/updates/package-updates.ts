import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { renameSync, rmSync } from "node:fs";
import { access, open, rm } from "node:fs/promises";
import type { UpdateClient } from "../desktop-host.ts";
import { Events } from "../shared/events.ts";
import { runProgram } from "../system/run-program.ts";
import { isOffer, isSigned, type Offer } from "./offer.ts";

export interface PackageUpdatesOptions {
  /**
   * The one file that is the whole application; a newer one takes its place. With `--unpack` it only gets
   * ready to start, and fails when it could not.
   */
  packageFile: string;
  /** The version of that file, as three numbers with dots. */
  version: string;
  /** The address of a record that names the newest version. */
  feed: string;
  /** The maker's Ed25519 key, as base64 of its SPKI form. */
  publicKey: string;
  quit: () => void;
}

/** Replaces the application's own file with newer ones that its maker has signed. */
export class PackageUpdates
  extends Events<{ progress: { percent: number }; error: Error }>
  implements UpdateClient
{
  readonly #options: PackageUpdatesOptions;
  #offer: Offer | null = null;
  /** Whether a newer version, or a part of it, lies beside the application. */
  #hasDownload = false;
  #isInstalled = false;

  constructor(options: PackageUpdatesOptions) {
    super();
    this.#options = options;
  }

  async check(): Promise<string | null> {
    const { feed, version, publicKey } = this.#options;
    const answer = await fetch(feed);
    if (!answer.ok) throw new Error(`The update feed answered ${answer.status}.`);
    const offer: unknown = await answer.json();
    if (!isOffer(offer)) throw new Error("The update feed cannot be read.");
    if (!isSigned(offer, publicKey)) throw new Error("The update was not signed by its maker.");
    this.#offer = isNewer(offer.version, version) ? offer : null;
    return this.#offer?.version ?? null;
  }

  async download(signal: AbortSignal): Promise<void> {
    if (!this.#offer) throw new Error("There is no update to download.");
    // The user may have moved the file since it was started.
    await access(this.#options.packageFile);
    this.#hasDownload = true;
    try {
      await this.#save(this.#offer, signal);
      // What cannot run here must not take the place of what does.
      const { code, errors } = await runProgram(this.#downloaded, ["--unpack"], { signal });
      if (code !== 0) throw new Error(`The update does not run on this system. ${errors}`);
    } catch (error) {
      await rm(this.#downloaded, { force: true });
      throw error;
    }
  }

  quitAndInstall(): void {
    renameSync(this.#downloaded, this.#options.packageFile);
    this.#hasDownload = false;
    this.#isInstalled = true;
    this.#options.quit();
  }

  /**
   * For the end of this process, when nothing of it is left that could meet the new version: starts that,
   * or removes what the user did not install or wait for.
   */
  finish(): void {
    if (this.#hasDownload) rmSync(this.#downloaded, { force: true });
    if (!this.#isInstalled) return;
    spawn(this.#options.packageFile, { detached: true, stdio: "ignore" }).unref();
  }

  async #save({ url, sha512 }: Offer, signal: AbortSignal): Promise<void> {
    const answer = await fetch(new URL(url, this.#options.feed), { signal });
    if (!answer.ok || !answer.body)
      throw new Error(`The update's server answered ${answer.status}.`);
    const size = Number(answer.headers.get("content-length"));
    const digest = createHash("sha512");
    await rm(this.#downloaded, { force: true });
    // Nobody else may have made the file, and hold it open.
    const file = await open(this.#downloaded, "wx", 0o755);
    try {
      let received = 0;
      for await (const piece of answer.body) {
        digest.update(piece);
        await file.appendFile(piece);
        received += piece.length;
        if (size) this.emit("progress", { percent: (received / size) * 100 });
      }
      await file.sync();
    } finally {
      await file.close();
    }
    if (digest.digest("base64") !== sha512) {
      throw new Error("The downloaded update is not the one that its maker has signed.");
    }
  }

  /** Beside the file that it will replace, so that it can simply be renamed. */
  get #downloaded(): string {
    return `${this.#options.packageFile}.update`;
  }
}

function isNewer(version: string, present: string): boolean {
  return version.localeCompare(present, "en", { numeric: true }) > 0;
}
