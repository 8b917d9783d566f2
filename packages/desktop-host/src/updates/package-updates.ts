import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { renameSync } from "node:fs";
import { open, rm } from "node:fs/promises";
import type { UpdateClient } from "../desktop-host.ts";
import { Events } from "../shared/events.ts";
import { isOffer, isSigned, type Offer } from "./offer.ts";

export interface PackageUpdatesOptions {
  /** The one file that is the whole application, such as an AppImage; a newer one takes its place. */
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
    const { url, sha512 } = this.#offer;
    const answer = await fetch(url, { signal });
    if (!answer.ok || !answer.body)
      throw new Error(`The update's server answered ${answer.status}.`);
    const size = Number(answer.headers.get("content-length"));
    const digest = createHash("sha512");
    const file = await open(this.#downloaded, "w", 0o755);
    try {
      let received = 0;
      for await (const piece of answer.body) {
        digest.update(piece);
        await file.write(piece);
        received += piece.length;
        if (size) this.emit("progress", { percent: (received / size) * 100 });
      }
      await file.sync();
    } finally {
      await file.close();
    }
    if (digest.digest("base64") === sha512) return;
    await rm(this.#downloaded);
    throw new Error("The downloaded update is not the one that its maker has signed.");
  }

  quitAndInstall(): void {
    renameSync(this.#downloaded, this.#options.packageFile);
    this.#isInstalled = true;
    this.#options.quit();
  }

  /** Starts the new version; for the end of this process, when nothing of it is left that could meet it. */
  startInstalled(): void {
    if (!this.#isInstalled) return;
    spawn(this.#options.packageFile, { detached: true, stdio: "ignore" }).unref();
  }

  /** Beside the file that it will replace, so that it can simply be renamed. */
  get #downloaded(): string {
    return `${this.#options.packageFile}.update`;
  }
}

function isNewer(version: string, present: string): boolean {
  return version.localeCompare(present, "en", { numeric: true }) > 0;
}
