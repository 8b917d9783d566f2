import type { EventSource } from "./events.ts";

/** Finds and installs newer versions. */
export interface UpdateClient extends EventSource<{ progress: { percent: number }; error: Error }> {
  /** Resolves with the version on offer, or null when this one is the newest. */
  check(): Promise<string | null>;
  /** Downloads the offered version and checks who made it; rejects when cancelled. */
  download(signal: AbortSignal): Promise<void>;
  /** Puts the downloaded version in place of this one, ends the process and starts it again. */
  quitAndInstall(): void;
}
