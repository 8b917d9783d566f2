import { Events } from "../shared/events.ts";

/** How long to wait before what could not be written is written anew, in milliseconds. */
const PAUSE = 5000;

interface UnwrittenFilesEvents {
  /** An owner's write has failed, after the one before went well. */
  failed: { error: unknown };
  /** All of it is written. */
  written: undefined;
}

/**
 * What the disk has not taken, by its owner. It is written again and again until that succeeds; as each
 * owner writes what is newest by then, nothing older ever comes after it.
 */
export class UnwrittenFiles extends Events<UnwrittenFilesEvents> {
  readonly #waiting = new Map<object, { error: unknown; again: () => void | Promise<void> }>();
  #timer: NodeJS.Timeout | null = null;

  /** Why something is not on the disk; null when everything is. */
  get error(): unknown {
    const [first] = this.#waiting.values();
    return first?.error ?? null;
  }

  /** Writes now, and later whenever that fails. */
  write(owner: object, write: () => void): void {
    try {
      write();
      this.finish(owner);
    } catch (error) {
      this.add(owner, error, () => this.write(owner, write));
    }
  }

  has(owner: object): boolean {
    return this.#waiting.has(owner);
  }

  /** Notes a write that failed. `again` repeats it. */
  add(owner: object, error: unknown, again: () => void | Promise<void>): void {
    const isKnown = this.#waiting.has(owner);
    this.#waiting.set(owner, { error, again });
    this.#timer ??= setInterval(() => void this.repeat(), PAUSE).unref();
    if (isKnown) return;
    console.warn("Something cannot be saved and is tried again.", error);
    this.emit("failed", { error });
  }

  /** Writes all of it once more, and resolves when that has ended, well or not. */
  async repeat(): Promise<void> {
    await Promise.all([...this.#waiting.values()].map(({ again }) => again()));
  }

  /** It is written. */
  finish(owner: object): void {
    if (this.drop(owner) && !this.#waiting.size) this.emit("written", undefined);
  }

  /** Nobody wants it any more; false when nothing was waiting. */
  drop(owner: object): boolean {
    const wasWaiting = this.#waiting.delete(owner);
    if (!this.#waiting.size && this.#timer) {
      clearInterval(this.#timer);
      this.#timer = null;
    }
    return wasWaiting;
  }
}
