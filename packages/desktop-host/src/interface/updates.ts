import type { EventSource } from "./events.ts";

/** Finds and installs newer versions. */
export interface UpdateClient
  extends EventSource<{ progress: { percent: number }; error: Error; downloaded: undefined }> {
  /** Resolves with the version on offer, or null when this one is the newest. */
  check(): Promise<string | null>;
  /** Downloads and verifies the offered version; rejects with an AbortError when cancelled. */
  download(signal: AbortSignal): Promise<void>;
  quitAndInstall(options: { silent: boolean; startAgain: boolean }): void;
}
